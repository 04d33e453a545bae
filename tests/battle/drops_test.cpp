#include "battle/entities/Drops.h"
#include "BattleGame.h"
#include "TestFolder.h"

using namespace DAded;

TEST(Drops, FlyToTheHeroWhoComesNearAllTogether) {
    TestFolder folder;
    folder.Write("hotfix/Drop.csv", "ID^Type\n^\n900^3\n901^4\n");
    BattleGame game(folder.path);
    BaseBattle& battle = game.Load();
    battle.Begin();
    game.app.stepUntil([&] { return battle.InBattle() && battle.fighters.Hero(); });
    Fighter& hero = *battle.fighters.Hero();
    const auto pass = [&](Drops& drops, float seconds) {
        for (; seconds > 0; seconds -= .05f) drops.Frame(battle, .05f);
        return drops.All().size();
    };
    const int coins = battle.player.SilverCoin;
    hero.attributes.SetValue(AttrType::GRadius, 20'000);
    Drops drops;
    drops.Spawn(battle, 900, 5, hero.HitPoint() + Vec2{0, 3});
    EXPECT_EQ(pass(drops, 3), 5u) << "out of reach";
    hero.attributes.SetValue(AttrType::GRadius, 28'000);
    EXPECT_EQ(pass(drops, 1), 0u);
    EXPECT_EQ(battle.player.SilverCoin, coins + 5);

    drops.Spawn(battle, 900, 1, hero.HitPoint() + Vec2{0, 5});
    drops.Spawn(battle, 901, 1, hero.HitPoint() + Vec2{0, 5});
    drops.CallBoxes();  // before it has landed
    EXPECT_EQ(pass(drops, 2), 1u);
    EXPECT_EQ(drops.Boxes, 1);
    drops.CallAll();
    EXPECT_EQ(pass(drops, 1), 0u);

    drops.Spawn(battle, 900, 1, hero.HitPoint(), true);  // what a great boss leaves is only looked at
    const DropItem& prize = drops.All()[0];
    float highest = prize.at.y, when = 0;
    for (float age = .05f; age < .9f; age += .05f) {
        drops.Frame(battle, .05f);
        if (prize.at.y > highest) highest = prize.at.y, when = age;
    }
    EXPECT_NEAR(when, .3f, .01f);
    drops.CallAll();
    EXPECT_EQ(pass(drops, 3), 1u);
}

// What is for the city flies to the hero from anywhere, and is paid at the end; coins only when he is near enough.
TEST(Drops, AreWhatTheRowOfAPestSays) {
    TestFolder folder;
    folder.Write("hotfix/Drop.csv", "ID^Type^FixDrop\n^\n900^3^\n902^2^900;3|100001;7\n");
    XMonsterCfg row;
    BattleGame game(folder.path);
    BaseBattle& battle = game.Load();
    battle.Begin();
    game.app.stepUntil([&] { return battle.InBattle() && battle.fighters.Hero(); });
    battle.fighters.Hero()->attributes.SetValue(AttrType::GRadius, 0);
    Fighter& pest = *CreateMonster(battle, 10001, {0, 6}, {});
    row = *pest.monster;
    row.Drop = 902;
    pest.monster = &row;
    Set(battle, pest, AttrType::HP, 0);
    game.app.step(game.frame);
    EXPECT_EQ(battle.drops.All().size(), 4u);
    for (float passed = 0; passed < 2; passed += game.frame) game.app.step(game.frame);
    EXPECT_EQ(battle.drops.All().size(), 3u);
    ASSERT_EQ(battle.drops.PickedUp().size(), 1u);
    EXPECT_EQ(battle.drops.PickedUp()[0].id, 100001);

    battle.Decide(EBattleState::Win);
    game.app.step(game.frame);
    EXPECT_EQ(battle.result.rewards.size(), 1u);
    EXPECT_EQ(battle.result.rewards[100001], 7);
}
