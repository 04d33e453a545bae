#pragma once

#include "engine/app.h"
#include "meta/common/Records.h"

// The flowerpots: how far a plant has grown, what it gives, and who shows it.
namespace ZavUroz {

enum class EPlantState { Seed, Seedling, MiniRipe, Ripe };  // PlantData.Period
NAMES(EPlantState, Seed, Seedling, MiniRipe, Ripe)

// How far a plant is, as players count.
struct Growth {
    float Part{};   // 1: it can be harvested
    int Seconds{};  // that are left, with the bees that it has
    bool HasPlant{};
};

// What a ripe plant has given.
struct Harvest {
    int Pot{};
    int Hero{};     // HeroCfg
    int Quality{};  // from 1
    std::vector<RewardShow> Basic, Extra;
};

// What the garden asks windows to show. They register here; without them the game goes on at once.
struct GardenDisplays {
    static GardenDisplays& Ins() { return eng::ins<GardenDisplays>(); }
    std::function<void(Harvest)> Gathered{};
    std::function<void()> Pots{};  // the list of them
};

}
