#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;

namespace {
// A meadow with a wall at its foot, and as much of a battle as fighters need.
struct Meadow : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    Fighter* wall{};

    Meadow() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        battle.BattleState = EBattleState::Battle;
        wall = CreateWall(battle, {0, -3});
    }
    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 50 + .5f); i++) {
            app.step(.02f);
            battle.fighters.Each([&](Fighter& each) { Move(battle, each, .02f); });
            battle.fighters.Each([&](Fighter& each) {
                if (each.IsDead()) Die(battle, each);
            });
            battle.fighters.Sweep();
        }
    }
    Fighter& Pest(int id = 10003, Vec2 at = {0, 5}) { return *CreateMonster(battle, id, at, {}); }
};

constexpr int marcher = 10003;  // one step a second
}

TEST_F(Meadow, PestsMarchToTheWallAndStopWhereTheyReachIt) {
    Fighter& pest = Pest(marcher);
    EXPECT_FALSE(pest.canBeAttacked);  // not in sight yet
    Run(2);
    EXPECT_NEAR(pest.at.y, 3, .05);
    EXPECT_TRUE(pest.canBeAttacked);
    Run(10);
    EXPECT_FLOAT_EQ(pest.at.y, wall->at.y + pest.march.arriveDistance);
}

TEST_F(Meadow, ALifeEndsOnceAndNothingOfItReachesTheNextOne) {
    Fighter& pest = Pest();
    const FighterId first = pest.id;
    pest.attributes.SetValue(AttrType::HP, 0);
    Run(.1f);
    Die(battle, pest);
    EXPECT_EQ(battle.result.kills, 1);
    EXPECT_EQ(battle.fighters.Get(first), &pest) << "the dead can be read";
    // Its body lies there for a moment, then the place is free, and waits of the old life are gone.
    battle.fighters.Start(pest, [](Fighter& pest) -> eng::Task<> {
        co_await eng::delay(1500);
        pest.at.x = 99;
    }(pest));
    Run(1);
    EXPECT_TRUE(battle.fighters.All(Group::Monsters).empty());
    battle.fighters.Release(pest);
    Fighter& next = Pest();
    EXPECT_EQ(&next, &pest);
    EXPECT_EQ(battle.fighters.Get(first), nullptr);
    Run(2);
    EXPECT_EQ(next.at.x, 0);
}
