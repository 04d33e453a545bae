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

TEST(Pumpkin, ShinesInEachWaveOfAMoonlessNightAndNotWhileThePlayerPacks) {
    TestFolder folder;
    BattleGame game(folder.path);
    constexpr int moonless = 12;
    BaseBattle& battle = game.Load(CombatType::Main, moonless);
    battle.Begin();
    for (int wave = 0; wave < 2; wave++) {
        game.app.stepUntil([&] { return battle.waves.CurrentWaveIndex == wave && battle.InBattle(); }, 600);
        EXPECT_TRUE(battle.isPumpkinNight) << wave;
        battle.waves.End();
    }
    battle.bag.StartBag(battle, OpenBagMode::Revive);
    EXPECT_FALSE(battle.isPumpkinNight);
}
