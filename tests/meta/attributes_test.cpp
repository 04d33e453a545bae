#include "data/TableManager.h"
#include "engine/play/test.h"
#include "meta/hero/AttributeSet.h"
#include "meta/tables/SkillTables.h"

#include <gtest/gtest.h>

using namespace ZavUroz;

// Code and table speak of the same attributes, and each has a place of its own.
TEST(Attributes, AreThoseOfTheTable) {
    eng::App app({.scene = ""});
    const AttributeSet initial;
    const auto& rows = Tessel::TableManager::Ins().Rows<AttributeCfg>();
    EXPECT_EQ(rows.size(), enumNames((AttrType*)nullptr).size());
    for (const auto& row : rows) {
        EXPECT_EQ(eng::nameOf(AttrType(row.ID)), row.Key) << row.ID;
        EXPECT_EQ(initial.GetValue(AttrType(row.ID)), row.DefaultNumb) << row.Key;
        AttributeSet changed;
        changed.SetValue(AttrType(row.ID), row.DefaultNumb + 1);
        for (const auto& other : rows)
            EXPECT_EQ(changed.GetValue(AttrType(other.ID)), other.DefaultNumb + (other.ID == row.ID)) << other.Key;
    }
}

TEST(Attributes, TakeBonusesAsTheirFlagSays) {
    eng::App app({.scene = ""});
    AttributeSet hero;
    hero.SetValue(AttrType::BasicAtk, 100);
    hero.UpdateAllCur2BaseAttr();
    hero.SetValue(AttrType::BasicAtk, 150);

    const struct {
        AttrParamFlag flag;
        double value, after;
    } cases[] = {{AttrParamFlag::Percent, 2000, 170},
                 {AttrParamFlag::CurPercent, 2000, 180},
                 {AttrParamFlag::Value, 2000, 2150},
                 {AttrParamFlag::Value, -2000, 0},  // not below its range
                 {AttrParamFlag::Value, 3e9, 2e9}};
    for (const auto& [flag, value, after] : cases) {
        AttributeSet copy = hero;
        copy.AddValue({AttrType::BasicAtk, flag, value});
        EXPECT_DOUBLE_EQ(copy.GetValueF(AttrType::BasicAtk), after) << int(flag) << ' ' << value;
        EXPECT_EQ(copy.GetBaseValue(AttrType::BasicAtk), 100);
    }
    hero.AddValues({{17, 1, 5}, {5000, 1, 5}, {17}});  // no such attribute, and a row cut short
    EXPECT_EQ(hero.GetValue(AttrType::BasicAtk), 155);
    EXPECT_EQ(hero.GetValue(AttrType(5000)), 0);
}
