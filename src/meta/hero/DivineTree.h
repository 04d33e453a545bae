#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// A tree and the fruits that hang on it, one at each of five positions. 0: nothing hangs there.
struct DivineTree {
    static constexpr int Positions = 5;

    int Cid{};                         // DivineTreeCfg
    eng::OrderedMap<int, int> Fruits;  // position, DivineTreeFruitCfg
    std::vector<int> UnLockSkillIdxs;  // those it has ever had, of DivineTreeCfg.SkillUnlock

    int PositionOf(int fruit) const;  // -1: nowhere
    int GetEmptyPos() const { return PositionOf(0); }
    bool IsFruitAttached(int fruit) const { return PositionOf(fruit) != -1; }
};
FIELDS(DivineTree, Cid, Fruits, UnLockSkillIdxs)

// How many of a fruit the player has, with the one that may hang on its tree.
struct Fruit {
    int Cid{};  // DivineTreeFruitCfg
    int Number{};
    bool New{};  // not looked at since it last came or went
};
FIELDS(Fruit, Cid, Number, New)

class DivineTreeSystemData : public DataBlock {
public:
    DivineTreeSystemData() : DataBlock("DivineTreeSystem_DB") {}

    Prop<eng::OrderedMap<int, DivineTree>> Trees{this, "Trees"};
    Prop<eng::OrderedMap<int, Fruit>> Fruits{this, "Fruits"};
};

enum class ERedDotType { Hide, Reddot, New };

// Fruits of one kind as a list shows them: those that do not hang on the tree.
struct FruitItem {
    int Cid{};
    bool IsAttach{};  // one more hangs on it
    int ShowNum{};
    ERedDotType RedDot{};
};

}
