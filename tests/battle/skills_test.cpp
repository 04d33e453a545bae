#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;

namespace {
constexpr int spit = 50601, nibbler = 10001, shellback = 10004, pincher = 10007;

// A wall, pests before it, and a hero who strikes for 100. Nobody walks.
struct Duel : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    Fighter *wall{}, *hero{};

    Duel() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        battle.BattleState = EBattleState::Battle;
        wall = CreateWall(battle, {0, -3});
        hero = &battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/hero_Radish_1", {0, -4});
        hero->type = EntityType::HERO;
        hero->state = StateType::Idle;
        hero->canBeAttacked = true;
        hero->credit = {506001};
        for (const AttrType type : {AttrType::HP, AttrType::MaxHP, AttrType::BasicAtk})
            hero->attributes.SetValue(type, 100);
        hero->attributes.UpdateAllCur2BaseAttr();
    }
    Fighter& Pest(int id, Vec2 at = {0, 2}) {
        Fighter& pest = *CreateMonster(battle, id, at, {});
        pest.canBeAttacked = true;
        battle.targets.UpdateTargetSource(battle);
        return pest;
    }
    Blow With(int skill) { return {hero->id, battle.skills.Row(skill), 1}; }
    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 50 + .5f); i++) {
            battle.now += 20;
            battle.fighters.Each([&](Fighter& each) {
                TickBuffs(battle, each, .02f);
                TickAttributes(battle, each, .02f);
                ProcessSkill(battle, each);
            });
            app.step(.02f);
        }
    }
};
}

TEST_F(Duel, APestBitesTheWallInItsOwnRhythm) {
    Pest(nibbler, {0, -2.5f});
    const int life = wall->Value(AttrType::HP);
    Run(.38f);
    EXPECT_EQ(wall->Value(AttrType::HP), life);
    Run(.1f);
    EXPECT_EQ(wall->Value(AttrType::HP), life - 8);
    Run(3);
    EXPECT_EQ(wall->Value(AttrType::HP), life - 24);
}

TEST_F(Duel, ABlowIsSettledByItsRules) {
    struct Case {
        const char* what;
        int pest;
        std::vector<std::pair<AttrType, int>> hero, target;
        int hurt;
    };
    using enum AttrType;
    const Case cases[] = {
        {"plain", nibbler, {}, {}, 100},
        {"armour", shellback, {}, {}, 40},
        {"at least 1", nibbler, {}, {{Shield, 30000}}, 1},
        {"a shell shrugs it off", pincher, {}, {}, 0},
        {"nobody can hurt it", nibbler, {}, {{Unbeatable, 1}}, 0},
        {"critical", nibbler, {{CritRate, 10001}}, {}, 150},
        {"additions are summed up",
         nibbler,
         {{DmgInc, 1000}, {NormalMonsterDamage, 2000}},
         {{InjuredHurtRate, 5000}},
         180},
        {"for bosses only", nibbler, {{BossDamage, 9000}}, {}, 100},
        {"dodged", nibbler, {}, {{Dodge, 10001}}, 0},
        {"more on the burning", nibbler, {{EnemyBurningHurtAdd, 1500}}, {{Burning, 2}}, 130},
        {"swept away at once", shellback, {{OneHitKillRate, 10001}}, {}, 620},
        {"but not who resists", nibbler, {{OneHitKillRate, 10001}}, {{SeckillResist, 1}}, 100},
        {"the shield first", nibbler, {}, {{ShieldHP, 30}}, 70},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const auto before = hero->attributes;
        Fighter& pest = Pest(each.pest);
        pest.attributes.SetValue(MaxHP, 620);
        pest.attributes.SetValue(HP, 620);
        for (const auto& [type, value] : each.hero) hero->attributes.SetValue(type, value);
        for (const auto& [type, value] : each.target) pest.attributes.SetValue(type, value);
        Strike(battle, With(spit), pest);
        EXPECT_EQ(620 - pest.Value(HP), each.hurt);
        hero->attributes = before;
    }
}
