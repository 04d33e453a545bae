#pragma once

#include "data/DataBlock.h"
#include "engine/app.h"
#include "meta/activities/Presents.h"
#include "meta/tables/ActivityTables.h"

namespace ZavUroz {

class ActiveFindTreasureData : public DataBlock {
public:
    ActiveFindTreasureData() : DataBlock("ActiveFindTreasure_DB") {}

    Prop<int> ActiveCenterId{this, "ActiveCenterId"};
    Prop<int> GameLoop{this, "GameLoop"};                              // lawns that are done
    Prop<int> TotalTimes{this, "TotalTimes"};                          // digs in all rounds
    Prop<eng::OrderedMap<int, int>> BlockReward{this, "BlockReward"};  // found on this lawn, by their row
    Prop<std::vector<int>> ProgressReward{this, "ProgressReward"};     // presents, by their place
};

// One sort of treasure in a row of the lawn: so many of them, some found already.
struct Treasure {
    const ActiveTemplate02_WaveRewardCfg* Config{};
    int Found{};
    bool IsKey{};  // brings everything that is left in its row, and opens the next one
    int Left() const { return std::max(0, Config->LimitNum - Found); }
};
using Lawn = std::vector<std::vector<Treasure>>;  // its rows, from the lowest up

// What one dig has found, and the lawn as it was before and after.
struct TreasureFind {
    Lawn Before{}, After{};
    int Loop{};
    int Row{}, Place{};
    std::vector<RewardShow> Rewards{};
};

// The treasure hunt of the fair: a lawn of presents, dug up row by row. All digs of a press are paid, drawn and saved
// before the first one is shown.
class TreasureHunt {
public:
    TreasureHunt();
    static TreasureHunt& Ins() { return eng::ins<TreasureHunt>(); }

    ActiveFindTreasureData& Data;
    static const ActiveTemplate02Cfg* Round();  // the one that runs; null: none
    void Reset();

    Lawn GetLawn() const;                      // as it lies there now
    static int GetOpenRow(const Lawn&);        // −1: nothing is left
    static float GetCurProgress(const Lawn&);  // the share of its treasures that is dug up wholly
    static IdAndCount GetPrice(int times);
    std::vector<TreasureFind> Dig(int times);  // none: too few tokens, or no lawn to dig in

    Presents GetPresents();  // for so many lawns

private:
    Lawn GetLawn(const ActiveTemplate02Cfg&, int loop) const;
    TreasureFind DigOnce(const ActiveTemplate02Cfg&);
};

}
