#include "meta/hero/AttributeSet.h"

#include "data/TableManager.h"
#include "meta/common/GameConfig.h"
#include "meta/tables/SkillTables.h"

#include <cmath>

namespace ZavUroz {

// What the table says, as long as the game runs.
struct AttributeSet::Limits {
    struct Range {
        double least{}, most{2147483646};
    };
    std::array<Range, places> ranges;
    std::array<Value, places> initial;

    Limits() {
        for (const auto& row : TableManager::Ins().Rows<AttributeCfg>()) {
            const auto place = Place(AttrType(row.ID));
            if (row.range.size() == 2) ranges[place] = {double(row.range[0]), double(row.range[1])};
            const double value = Limit(place, row.DefaultNumb);
            initial[place] = {value, value};
        }
        ranges[0] = {0, 0};
        initial[0] = {};
    }
    double Limit(std::size_t place, double value) const {
        return std::min(std::max(value, ranges[place].least), ranges[place].most);
    }
};

AttributeSet::AttributeSet() : limits_(&eng::ins<Limits>()), values_(limits_->initial) {}

void AttributeSet::Reset() { values_ = limits_->initial; }

// Factors of tables are no more exact than this: 1.4 times 10 is 14, not 13.9999998, which would count as 13.
static double WithoutDust(double value) {
    constexpr double exact = 1e-7;
    const double whole = std::round(value);
    return std::abs(value - whole) < exact * std::abs(whole) ? whole : value;
}

void AttributeSet::SetValue(AttrType type, double value) {
    const auto place = Place(type);
    values_[place].current = limits_->Limit(place, WithoutDust(value));
}

void AttributeSet::SetBaseValue(AttrType type, double value) { values_[Place(type)].base = value; }

void AttributeSet::UpdateAllCur2BaseAttr() {
    for (auto& value : values_) value.base = value.current;
}

double AttributeSet::Amount(const KFValue& more) const {
    switch (more.flag) {
    case AttrParamFlag::Percent: return more.value / GameConfig::PERCENT_W * GetBaseValueF(more.key);
    case AttrParamFlag::CurPercent: return more.value / GameConfig::PERCENT_W * GetValueF(more.key);
    default: return more.value;
    }
}

void AttributeSet::AddValues(const IntRows& rows) {
    for (const auto& row : rows)
        if (row.size() >= 3) AddValue({AttrType(row[0]), AttrParamFlag(row[1]), double(row[2])});
}

}
