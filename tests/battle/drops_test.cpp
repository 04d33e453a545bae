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
}
