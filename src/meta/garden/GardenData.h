#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// A flowerpot, and what grows in it. Progress counts up to EventUTCTime; what has grown since then is worked out from
// the time and the bees, so nothing needs to be written while it grows.
struct PlantData {
    int ID{};       // the pot: 0, 1, 2 … as they were won
    int PlantID{};  // GardenHeroCfg; 0: the pot is empty
    int BeeCount{};
    int Period{};        // EPlantState
    int Quality{};       // of the harvest, from 1
    int SpeedUpTimes{};  // how often it was watered
    int Progress{};
    int EventUTCTime{};   // Unix seconds; 0: nobody knew the time
    int EventProgress{};  // at that time
    bool IsHasPlant() const { return PlantID > 0; }
};
FIELDS(PlantData, ID, PlantID, BeeCount, Period, Quality, SpeedUpTimes, Progress, EventUTCTime, EventProgress)

// The player's flowerpots and bees. A new player has one empty pot.
class GardenData : public DataBlock {
public:
    GardenData() : DataBlock("Garden_DB") {}

    Prop<eng::OrderedMap<int, PlantData>> Plants{this, "Plants", OnePot()};  // by pot
    Prop<int> AllBeeCount{this, "AllBeeCount"};                              // with work or without
    Prop<int> OldUser{this, "OldUser"};  // 1: has got the bees of the levels that he won before there were any

    int GetFreeBeeCount() const;

private:
    static eng::OrderedMap<int, PlantData> OnePot();
};

}
