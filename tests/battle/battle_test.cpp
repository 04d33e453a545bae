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

// What the backpack promises is what the last wave had, also when a card has made its heroes stronger.
TEST(Wall, IsAsStrongInTheBackpackAsItWasWithTheSameHeroes) {
    TestFolder folder;
    BattleGame game(folder.path);
    BaseBattle& battle = game.Load();
    constexpr int bramble = 501001, strongerBrambles = 50111;
    const auto* hero = HeroRoleManager::Ins().GetHeroDataWithCid(HeroCid(bramble));
    ASSERT_TRUE(hero);
    battle.cards.DoSkillList(battle, strongerBrambles);
    std::vector<int> promised;
    BattlePrompts::Ins().Backpack = [&](BaseBattle&, OpenBagMode mode) -> eng::Task<> {
        if (mode == OpenBagMode::EnterBattle) {
            const BagItem item{.Type = EBagItemType::Hero, .Id = int(hero->Uid), .Star = 2, .IsBuy = true};
            battle.grid.Add(battle.offers.MakeRole(battle, item), BagGrid::Place::Grid, {2, 3});
        }
        promised.push_back(MaxHPWith(battle, battle.bag.GetInBagRoles(battle)));
        EXPECT_EQ(MaxHPWith(battle, {}), 1000) << "nothing of it stays without them";
        co_return;
    };
    battle.Begin();
    game.app.stepUntil([&] { return battle.InBattle(); });
    const int had = battle.fighters.Wall()->Value(AttrType::MaxHP);
    battle.waves.End();
    game.app.stepUntil([&] { return promised.size() == 2; }, 600);
    BattlePrompts::Ins() = {};
    EXPECT_LT(promised.at(0), had) << "nobody has seen yet what the card does";
    EXPECT_EQ(promised.at(1), had);
}
