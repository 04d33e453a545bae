#include "CityGame.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/FruitMixing.h"

#include <fmt/format.h>

using namespace ZavUroz;

namespace {

// One tree with two cards of its own. Fruits of ten qualities and kinds: 1000023 is of quality 2 and kind 3.
struct TreeGame : CityGame {
    TreeGame() {
        folder.Write("data/hotfix/DivineTree.csv", "ID^SkillUnlock^SkillID\n\n1^2;2|3;1^11;12|13\n");
        std::string fruits = "ID^Quality^TreeID^SkillID^SkillType\n\n";
        for (int quality : {2, 3})
            for (int kind = 1; kind <= 6; kind++)
                fruits += fmt::format("10000{0}{1}^{0}^1^{0}{1}^{1}\n", quality, kind);
        folder.Write("data/hotfix/DivineTreeFruit.csv", fruits);
        folder.Write("data/hotfix/EquipSynthesis.csv", "ID^Type^TargetID^MainCostID^CostID\n\n1^Fruit^3^2^3\n");
        Again();
    }
    void Again() {
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning);
        DivineTreeManager::Ins();
    }
    static DivineTreeManager& Trees() { return DivineTreeManager::Ins(); }
    static void Attach(int fruit) { Trees().AttachFruit(1, fruit, Trees().GetPositionFor(fruit)); }
};

}

TEST_F(TreeGame, FruitsAwakeItsCards) {
    Ledger().Add(1000021, 2, {"test"});
    Attach(1000021);
    EXPECT_EQ(Trees().GetSkillListIds(), (std::vector{21}));
    Attach(1000022);
    EXPECT_EQ(Trees().GetSkillListIds(), (std::vector{11, 12, 21, 22}));
    Attach(1000031);  // takes the place of the weaker one
    EXPECT_EQ(Trees().GetSkillListIds(), (std::vector{11, 12, 13, 31, 22}));
    EXPECT_EQ(Trees().GetAttachedFruitNumByQuality(3), 1);
    EXPECT_EQ(Trees().GetActivateTreeNum(2), 1);

    Again();
    EXPECT_EQ(Trees().GetSkillListIds(), (std::vector{11, 12, 13, 31, 22}));
    EXPECT_EQ(Trees().GetFruitByCid(1000021)->Number, 2);
    Trees().DetachFruit(1, 0);
    EXPECT_EQ(Trees().GetTreeSkillsNum(1), 0);
    EXPECT_EQ(Trees().GetTreeByCid(1)->UnLockSkillIdxs, (std::vector{0, 1}));
}

TEST_F(TreeGame, KnowsWhereAFruitFits) {
    for (int kind = 1; kind <= 5; kind++) Attach(1000020 + kind);
    EXPECT_EQ(Trees().GetPositionFor(1000026), -1);  // full
    EXPECT_EQ(Trees().GetPositionFor(1000033), 2);   // a better one of its kind
    Attach(1000033);
    EXPECT_EQ(Trees().GetPositionFor(1000033), -1);
    EXPECT_EQ(Trees().GetPositionFor(1000023), -1);
    EXPECT_EQ(Trees().GetPositionFor(1), -1);
}

TEST_F(TreeGame, WhatAFruitBecomesIsFinal) {
    Ledger().Add(1000021, 1, {"test"});
    Tessel::LocalDataManager::Ins().CheckSave();
    const int other = FruitMixing::Refine(1000021);
    Start(morning);  // the game is killed as soon as he has seen it
    EXPECT_EQ(Trees().GetFruitByCid(1000021)->Number, 0);
    EXPECT_EQ(Trees().GetFruitByCid(other)->Number, 1);
}

TEST_F(TreeGame, CallsForAttention) {
    EXPECT_EQ(Trees().GetMainRedDotType(), ERedDotType::Hide);
    Ledger().Add(1000021, 4, {"test"});
    EXPECT_EQ(Trees().GetMainRedDotType(), ERedDotType::Reddot);  // it could hang on the tree
    Attach(1000021);
    EXPECT_FALSE(Trees().CheckMix(1));  // three are free, as many as a mix needs
    EXPECT_TRUE(Trees().CheckMix(1, 0));
    EXPECT_EQ(Trees().GetTreeRedDotType(1), ERedDotType::New);
    EXPECT_EQ(Trees().GetMainRedDotType(), ERedDotType::Hide);
    Ledger().Add(1000021, 1, {"test"});
    EXPECT_TRUE(Trees().CheckMix(1));

    const auto items = Trees().GetFruitItems(1);
    ASSERT_EQ(items.size(), 1u);
    EXPECT_TRUE(items[0].IsAttach);
    EXPECT_EQ(items[0].ShowNum, 4);
}
