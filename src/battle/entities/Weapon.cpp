#include "battle/entities/Weapon.h"

#include "data/TableManager.h"

namespace DAded {

void Weapon::UpdateAttribute() {
    attributes.Reset();
    for (const auto& row : EquipConfig ? EquipConfig->Attribute : IntRows{})
        if (row.size() == 3) attributes.AddValue({AttrType(row[0]), AttrParamFlag(row[1]), double(row[2])});
}

Weapon::Crit Weapon::GetXEquipSpecialCrit() const {
    constexpr int ownCrit = 2;
    if (!EquipConfig || EquipConfig->Special.size() < 3 || EquipConfig->Special[0] != ownCrit) return {};
    return {EquipConfig->Special[1], float(EquipConfig->Special[2]) / 10000};
}

int Weapon::CritRate() const {
    return attributes.GetValue(AttrType::CritRate) + std::max(GetXEquipSpecialCrit().chance, 0);
}

void TakeUp(Fighter& hero, const XEquipCfg& row, const WeaponCfg* looks) {
    const auto weapon = std::make_shared<Weapon>(Weapon{hero.id, &row, looks});
    weapon->UpdateAttribute();
    hero.weapon = weapon;
}

const Weapon* WeaponOf(const Fighter& fighter, const Blow& blow) {
    return blow.isOfWeapon ? fighter.weapon.get() : nullptr;
}

void UpdateProps(BaseBattle& battle, Fighter& hero, int item, bool triggersNow) {
    const auto* row = item > 0 ? TableManager::Ins().Row<XEquipCfg>(item) : nullptr;
    for (int skill : row ? row->Skill : Ints{})
        AddSkill(battle, hero, skill, ESkillSourceType::Initiative, triggersNow);
}

}
