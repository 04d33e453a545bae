#include "battle/modes/Trophies.h"
#include "battle/Unread.h"
#include "BattleGame.h"
#include "TestFolder.h"

using namespace DAded;

TEST(Trophies, CoinsGoIntoThePurseAndOnlySomeThingsTeach) {
    TestFolder folder;
    folder.Write("hotfix/Drop.csv", "ID^Type\n\n"
                                    "1^3\n"
                                    "2^2\n"
                                    "3^3\n");
    BattleGame game{folder.path};
    BaseBattle& battle = game.Load();
    const int coins = battle.player.SilverCoin;
    Trophies trophies;
    trophies.AddReward(battle, 901, 25);  // AddMoneyDropId
    trophies.AddReward(battle, 100001, 7);
    trophies.AddReward(battle, 2222, 9);
    EXPECT_EQ(battle.player.SilverCoin, coins + 25);
    EXPECT_FALSE(trophies.AddDrop(100001, 0, 1));
    EXPECT_TRUE(trophies.AddDrop(100001, 10000, 1));
    ASSERT_EQ(trophies.drops.size(), 1u);
    EXPECT_EQ(trophies.drops[100001], 8);

    eng::OrderedMap<int, int> left;
    for (int id : {1, 2, 3}) left[id] = 5;
    trophies.AddExp(battle, left, 3);
    EXPECT_EQ(battle.player.Exp, 6);
}

TEST(TileMap, KeepsTheFirstTileOfACell) {
    XTileMap map;
    map.AddNode({.Uid = 1, .MapXInt = 3, .MapYInt = -4});
    map.AddNode({.Uid = 2, .MapXInt = 3, .MapYInt = -4});
    ASSERT_EQ(map.Nodes.size(), 1u);
    EXPECT_EQ(map.Nodes["3_-4_0"].Uid, 1);
}
