#pragma once

#include "battle/Define.h"

namespace DAded {
// What is picked up during a battle. A kind whose pests leave things behind holds one, and adds `drops` to its rewards.
struct Trophies {
    eng::OrderedMap<int, int> drops{};  // item or DropCfg, how many

    void AddReward(BaseBattle&, int id, int count);  // coins of the battle go into the purse
    // A pest has left this behind: experience for each kind of it that is worth some
    void AddExp(BaseBattle&, const eng::OrderedMap<int, int>& left, int exp) const;
    bool AddDrop(int id, float chance, int count);  // of 10,000
};
}
