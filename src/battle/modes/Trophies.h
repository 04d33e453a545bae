#pragma once

#include "battle/Define.h"

namespace DAded {
struct Fighter;
// What the player takes home from those he has beaten, beside the rewards of the battle.
struct Trophies {
    eng::OrderedMap<int, int> drops{};  // thing, how many

    // As the column Drop of a pest says: what is for the city is the player's at once, coins and boxes of the battle
    // only when they are picked up
    void AddDrop(BaseBattle&, const Fighter& dead);

    void AddReward(BaseBattle&, int id, int count);  // coins of the battle go into the purse
    // A pest has left this behind: experience for each kind of it that is worth some
    void AddExp(BaseBattle&, const eng::OrderedMap<int, int>& left, int exp) const;
    bool AddDrop(int id, float chance, int count);  // of 10,000
};
}
