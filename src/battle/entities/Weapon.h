#pragma once

#include "battle/entities/Fighter.h"
#include "meta/tables/BackpackTables.h"

namespace DAded {
// A weapon of the battle's own shop in the hands of a hero. What it can do comes on top of what he can.
struct Weapon {
    FighterId holder{};
    const XEquipCfg* EquipConfig{};
    const WeaponCfg* WeaponConfig{};
    AttributeSet attributes{};

    void UpdateAttribute();  // as its row says
    struct Crit {
        int chance{};  // of 10,000
        float factor{};
    };
    Crit GetXEquipSpecialCrit() const;
    int CritRate() const;  // what its own luck adds to that of its holder, of 10,000
};
void TakeUp(Fighter& hero, const XEquipCfg&, const WeaponCfg* = {});  // in place of the one in his hand
const Weapon* WeaponOf(const Fighter&, const Blow&);                  // null: the skill came without one

void UpdateProps(BaseBattle&, Fighter& hero, int item, bool triggersNow);  // he gets the skills of a thing he bought
}
