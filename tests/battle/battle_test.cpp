#include "battle/scene/BaseBattle.h"

#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;

TEST(Purse, PaysOnlyWhatIsInIt) {
    TestFolder folder;
    eng::App app({.data = folder.path, .scene = ""});
    BaseBattle battle{{}, {}};
    ChangeSilverCoin(battle, 30);
    EXPECT_FALSE(Pay(battle, 31));
    EXPECT_TRUE(Pay(battle, 20));
    EXPECT_EQ(battle.player.SilverCoin, 10);
    EXPECT_EQ(battle.player.TotalSliverCoin, 30);  // what was earned, not what is left
}
