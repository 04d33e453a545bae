#include "battle/scene/BaseBattle.h"

#include "BattleGame.h"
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

TEST(Victory, SendsTheHeroesAndTheirHelpersHome) {
    TestFolder folder;
    BattleGame game(folder.path);
    BaseBattle& battle = game.Load();
    battle.Begin();
    game.app.stepUntil([&] { return battle.InBattle() && battle.fighters.Hero(); });
    constexpr int ladybird = 10011;
    const FighterId helper = CreateSummon(battle, ladybird, {}, *battle.fighters.Hero())->id;
    battle.Decide(EBattleState::Win);
    game.app.step(game.frame);
    EXPECT_FALSE(battle.fighters.Get(helper)->isActive);
    EXPECT_FALSE(battle.fighters.Hero());
}
