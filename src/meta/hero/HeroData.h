#pragma once

#include "engine/fields.h"

namespace ZavUroz {
struct HeroCfg;

// Two numbers that must never be mixed up.
enum class HeroUid : int { None };  // which hero of the roster; given out once
enum class HeroCid : int { None };  // which form of which hero: HeroCfg.ID

// One hero that the player owns. Composing moves it to another row of the table Hero; it stays the same hero.
struct HeroData {
    HeroUid Uid{};
    HeroCid Cid{};
    int Lv{1};
    int DressedIndex{-1};             // location in the formation; -1: none
    std::vector<int> NewSkillIndexs;  // not looked at yet, of HeroCfg.FightSkillID
    int Attack{};                     // kept for older versions

    bool IsDressed() const { return DressedIndex != -1; }
    const HeroCfg* Config() const;        // null: no longer in the table, and left out of everything
    bool IsKindOf(const HeroCfg&) const;  // this hero, in whatever form
};
FIELDS(HeroData, Uid, Cid, Lv, DressedIndex, NewSkillIndexs, Attack)

}
