#pragma once

#include "data/DataBlock.h"
#include "engine/app.h"
#include "meta/activities/Presents.h"
#include "meta/tables/ActivityTables.h"

namespace ZavUroz {

class WheelDrawData : public DataBlock {
public:
    WheelDrawData() : DataBlock("WheelDraw_DB") {}

    Prop<int> ActiveCenterId{this, "ActiveCenterId"};
    Prop<int> Loop{this, "Loop"};  // kept for older versions
    Prop<int> LuckyValue{this, "LuckyValue"};
    Prop<int> DrawCount{this, "DrawCount"};
    Prop<std::vector<int>> AlreadyGetRewards{this, "AlreadyGetRewards"};  // presents, by their place
    Prop<eng::OrderedMap<int, int>> ExchangeCount{this, "ExchangeCount"};
    Prop<std::int64_t> LastFreeDrawTime{this, "LastFreeDrawTime"};  // Unix seconds; 0: never
};

// What one turn has won, and where the wheel stops: mostly once.
struct WheelTurn {
    std::vector<int> Places{};  // none: the table has no such reward
    std::vector<RewardShow> Rewards{};
};

// The lucky wheel of the fair. Each turn makes luck grow, and full luck is the best reward for certain. All turns of a
// press are paid, drawn and saved before the wheel moves; it only shows them.
class LuckyWheel {
public:
    LuckyWheel();
    static LuckyWheel& Ins() { return eng::ins<LuckyWheel>(); }

    WheelDrawData& Data;
    static const ActiveSecretTreasureCfg* Round();  // the one that runs; null: none
    void Reset();

    static std::vector<RewardShow> GetPlaces();  // what is on the wheel, clockwise
    std::int64_t GetSecondsToFree() const;       // 0: one turn is free now
    IdAndCount GetPrice(int times) const;
    std::vector<WheelTurn> Turn(int times);  // none: too few tokens

    Presents GetPresents();  // for so many turns
    bool HasNews();

    // The ribbons that the wheel gives buy these.
    static std::vector<const ActiveSecretTreasureExchangeCfg*> GetPrizes();
    int GetLeft(const ActiveSecretTreasureExchangeCfg&) const;
    std::vector<RewardShow> Swap(const ActiveSecretTreasureExchangeCfg&);  // none: sold out, or too dear

private:
    WheelTurn TurnOnce(const ActiveSecretTreasureCfg&);
};

}
