#pragma once

#include "meta/hero/AttrType.h"
#include "meta/tables/Cells.h"

#include <array>

namespace ZavUroz {

// All attributes of one fighter, hero, monster or wall: a plain value that is copied into a battle and out of it. An
// attribute has a current value and a base value, of which bonuses are a share, and always stays within its range.
//
//   AttributeSet attributes;                                                    as the table says
//   attributes.AddValue({AttrType::BasicAtk, AttrParamFlag::Percent, 1000});    a tenth more
class AttributeSet {
public:
    AttributeSet();
    void Reset();  // everything is again what the table says

    double GetValueF(AttrType type) const { return values_[Place(type)].current; }
    double GetBaseValueF(AttrType type) const { return values_[Place(type)].base; }
    int GetValue(AttrType type) const { return eng::toInt(GetValueF(type)); }  // cut towards zero
    int GetBaseValue(AttrType type) const { return eng::toInt(GetBaseValueF(type)); }

    void SetValue(AttrType, double value);
    void SetBaseValue(AttrType, double value);
    void UpdateAllCur2BaseAttr();  // what comes after this is a bonus

    double Amount(const KFValue&) const;  // what it comes to for this fighter
    void AddValue(const KFValue& more) { SetValue(more.key, GetValueF(more.key) + Amount(more)); }
    void AddValues(const IntRows& rows);  // [attribute, flag, value]

private:
    struct Value {
        double current{}, base{};
    };
    struct Limits;

    // Attributes lie side by side by their numbers, and the few with great numbers after them. Place 0 is for those
    // that do not exist.
    static constexpr int dense = static_cast<int>(AttrType::AutoDeletePlant);
    static constexpr std::size_t places = dense + 8;
    static constexpr std::size_t Place(AttrType type) {
        switch (type) {
        case AttrType::RandomAttr: return dense + 1;
        case AttrType::BurningAdd: return dense + 2;
        case AttrType::FightShopPlantDiscount: return dense + 3;
        case AttrType::BurningResistance: return dense + 4;
        case AttrType::FightShopRefreshDiscount: return dense + 5;
        case AttrType::BuffResistance: return dense + 6;
        case AttrType::PoisoningResistance: return dense + 7;
        default: const int id = static_cast<int>(type); return id >= 0 && id <= dense ? id : 0;
        }
    }

    const Limits* limits_;
    std::array<Value, places> values_;
};

}
