#include "battle/entities/Weapon.h"
#include "battle/projectiles/CollisionBody.h"
#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/LocalDataManager.h"
#include "TestFolder.h"

#include <fmt/format.h>

#include <filesystem>
#include <gtest/gtest.h>
#include <set>

using namespace DAded;

namespace {
constexpr int kSlimer = 10002;  // 230 health, no armour, no tricks

// A field on which one hero shoots, and every hit is written down.
struct Range : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    Fighter* hero{};
    SkillRow skill{};
    SkillKind kind{.hit = Record};
    struct Struck {
        FighterId who;
        float addition;
        ESkillCrit crit;
    };
    inline static std::vector<Struck> struck;

    Range() {
        struck.clear();
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        battle.BattleState = EBattleState::Battle;
        hero = &battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/Carrot", {0, -5});
        hero->type = EntityType::HERO;
        hero->attributes.SetValue(AttrType::MaxHP, 100);
        hero->attributes.SetValue(AttrType::HP, 100);
        skill.kind = &kind;
        skill.TargetType = 1;
        skill.FilterCondition = {2, 1};
        skill.AttRange = 30;
    }
    static void Record(BaseBattle&, const Blow&, Fighter& target, float addition, ESkillCrit crit) {
        struck.push_back({target.id, addition, crit});
    }

    Fighter& Pest(Vec2 at, int kind = kSlimer) {
        Fighter& pest = *CreateMonster(battle, kind, at, {});
        pest.canBeAttacked = true;
        battle.fighters.PlaceBodies();
        battle.targets.UpdateTargetSource(battle);
        return pest;
    }
    Blow ByHero(int hurtType) {
        skill.HurtType = hurtType;
        return {.by = hero->id, .skill = &skill, .instance = 7};
    }
    void Run(float seconds, float step = 1 / 60.f) {
        for (float now = 0; now < seconds; now += step) {
            app.step(step);
            battle.shots.Frame(battle, step);
        }
    }
    void RunVolley(int steps) {
        for (int i = 0; i < steps; i++) {
            app.step(.02f);
            battle.shots.FixedStep(battle, .02f);
            battle.shots.Frame(battle, .02f);
        }
    }
    std::vector<float> Additions() const {
        std::vector<float> all;
        for (const Struck& each : struck) all.push_back(each.addition);
        return all;
    }
};
}

// Three pests stand in a row; what a seed does to them stands in its skill.
TEST_F(Range, AShotEndsPiercesOrFliesOnAsItsSkillSays) {
    hero->attributes.SetValue(AttrType::PenetrasionDmgInc, 1000);
    Pest({0, 0}), Pest({0, 2}), Pest({0, 4});
    struct Case {
        int hurtType, mostHits;
        std::vector<float> additions;
        bool fliesOn;
    };
    for (const Case& each : {Case{0, 1, {0, 0, 0}, true}, Case{1, 1, {0}, false}, Case{2, 2, {0, .1f}, false},
                             Case{2, 9, {0, .1f, .2f}, true}, Case{3, 1, {}, true}}) {
        struck.clear();
        // So fast that it passes all of them in one frame, and slow.
        for (float speed : {400.f, 9.f}) {
            Shot* shot = battle.shots.Launch(battle, "Seed", ByHero(each.hurtType), {0, -3}, {0, 1}, speed);
            ASSERT_TRUE(shot);
            shot->mostHits = each.mostHits;
            Run(speed > 100 ? .02f : 1);
            EXPECT_EQ(Additions(), each.additions) << "hurt type " << each.hurtType << " at " << speed;
            EXPECT_EQ(battle.shots.All().size(), each.fliesOn ? 1u : 0u);
            battle.shots.Clear();
            struck.clear();
        }
    }
}

TEST_F(Range, AShotBurstsWhereItTouches) {
    const Fighter& pest = Pest({0, 0}, 10005);  // a large one
    battle.shots.Launch(battle, "Seed", ByHero(1), {0, -3}, {0, 1}, 9);
    for (int frame = 0; frame < 60 && struck.empty(); frame++) Run(.01f);
    ASSERT_EQ(battle.effects.OfThisFrame().size(), 1u);
    EXPECT_LT(battle.effects.OfThisFrame()[0].at.y, pest.HitPoint().y - .3f);
}

TEST_F(Range, APodHopsFromOneToTheNextAndEndsOnce) {
    hero->attributes.SetValue(AttrType::CatapultDmgInc, 2000);
    Pest({0, 0}), Pest({3, 1}), Pest({-2, 2}), Pest({0, 5});
    battle.shots.Launch(battle, "Pod", ByHero(4), {0, -3}, {0, 1}, 9);
    Run(4);
    EXPECT_EQ(Additions(), (std::vector{0.f, .2f, .4f}));  // two hops
    EXPECT_NE(struck[0].who, struck[1].who);
    EXPECT_NE(struck[1].who, struck[2].who);
    EXPECT_TRUE(battle.shots.All().empty());

    battle.targets.ManualOperationTarget = struck[0].who;  // who is tapped is struck first, and no more than others
    struck.clear();
    battle.shots.Launch(battle, "Pod", ByHero(4), {0, -3}, {0, 1}, 9);
    Run(4);
    ASSERT_EQ(struck.size(), 3u);
    EXPECT_NE(struck[0].who, struck[1].who);
    EXPECT_NE(struck[0].who, struck[2].who);
}

TEST_F(Range, NothingHappensInTheNameOfSomebodyWhoIsNobodyNow) {
    Pest({0, 3});
    battle.shots.Launch(battle, "Seed", ByHero(1), {0, -3}, {0, 1}, 9);
    battle.fighters.Release(*hero);
    battle.fighters.Sweep();
    battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/Carrot", {0, -5});  // in the same place
    Run(1);
    EXPECT_TRUE(struck.empty());
}

TEST_F(Range, AFlightWithoutEndEndsOnlyWhereItStrikes) {
    ShotCfg seed = *battle.shots.ShotFile("Seed");
    Pest({0, 40});
    for (const float flyTime : {100.f, 2147483648.f}) {
        seed.FlyTime = flyTime;
        battle.shots.Add(battle, seed, ByHero(1), {}, {0, 1}, 10, {});
        Run(5);
        EXPECT_EQ(struck.size(), flyTime > 100 ? 1u : 0u);
        EXPECT_TRUE(battle.shots.All().empty());
    }
}

// It may reach farther than the field, or come back to it.
TEST_F(Range, NotAllEndsOutOfSight) {
    const struct {
        const char *kind, *json;
        ShotLook look;
        bool ends;
    } cases[] = {
        {"ShotSpindrift", "{}", ShotLook::Flying, true},
        {"ShotLinearPhysics", "{}", ShotLook::Flying, false},
        {"ShotGravitational", R"({"IsUseCustomParabola": false})", ShotLook::Flying, false},
        {"ShotLaserSelf", R"({"Length": 30})", ShotLook::Beam, false},
        {"ShotRotateLaser", R"({"IncreaseSpeed": 50, "TargetLength": 30})", ShotLook::Beam, false},
    };
    for (const auto& each : cases) {
        const ShotKind* kind = FindShotKind(each.kind);
        const ShotCfg cfg{.Look = each.look, .kind = kind, .own = kind->read ? kind->read(each.json) : nullptr};
        Shot& shot = battle.shots.Add(battle, cfg, ByHero(0), {}, {0, 1}, 20, {});
        if (kind->launch) kind->launch(battle, shot);
        Run(1);
        EXPECT_EQ(battle.shots.All().empty(), each.ends) << each.kind;
        battle.shots.Clear();
    }
}

TEST_F(Range, AWallThrowsAShotBackAsOftenAsItsFileSays) {
    ShotCfg ball = *battle.shots.ShotFile("Seed");
    Blow blow = ByHero(1);
    blow.by = Pest({0, 3}).id;
    CreateWall(battle, {0, -3});
    battle.fighters.PlaceBodies();
    for (const int times : {0, 1}) {
        ball.CatapultOnTheWallCount = times;
        battle.shots.Add(battle, ball, blow, {0, 0}, {0, -1}, 9, {});
        Run(.6f);
        EXPECT_EQ(struck.size(), 1u) << "only without it";
        EXPECT_EQ(battle.shots.All().size(), std::size_t(times));
    }
    EXPECT_EQ(battle.shots.All()[0].way, (Vec2{0, 1}));
}

// However far it flies in a frame: steps of 0.1 to 0.6
TEST_F(Range, EdgesThrowAShotBackAsOftenAsItsFileSays) {
    ShotCfg pip = *battle.shots.ShotFile("PipAround");  // twice
    for (const float speed : {5.f, 13.f, 18.f, 29.f}) {
        Shot& shot = battle.shots.Add(battle, pip, ByHero(0), {}, {0, 1}, speed, {});
        EXPECT_EQ(shot.way.y, 1);
        const auto crossField = [&] { Run(17 / speed, .02f); };
        crossField();
        ASSERT_EQ(battle.shots.All().size(), 1u);
        EXPECT_EQ(battle.shots.All()[0].way.y, -1) << speed;
        crossField();
        ASSERT_EQ(battle.shots.All().size(), 1u);
        EXPECT_EQ(battle.shots.All()[0].way.y, 1) << speed;
        crossField();
        EXPECT_TRUE(battle.shots.All().empty()) << speed;
    }
}

TEST_F(Range, AThingWearsDownByOneBlowOfEachShot) {
    const eng::Colour brown{.6f, .4f, .2f};
    eng::Ref<eng::Object> barrel = &eng::ins<eng::Scene>().create("Barrel");
    barrel->layer = eng::layerNamed("Obstacle");
    barrel->add<eng::Collider>().radius = 1;
    auto& sprite = barrel->add<eng::Sprite>();
    sprite.colour = brown;
    auto& body = barrel->add<CollisionBody>();  // it has 10 points
    body.DamageFlicker = true;
    body.DeathEffect = 2;
    ShotCfg stone = *battle.shots.ShotFile("Seed");
    stone.DamagePerHit = 4;
    stone.IsIgnoreObstacle = true;  // flies on through it
    for (int blow = 1; blow <= 2; blow++) {
        battle.shots.Add(battle, stone, ByHero(0), {0, -2}, {0, 1}, 9, {});
        Run(.6f);
        ASSERT_TRUE(barrel);
        EXPECT_EQ(sprite.colour, brown);
    }
    body.LaserEffect = 1;
    stone.Look = ShotLook::Beam;  // only lights it up, again and again
    stone.HurtInterval = .1f;
    battle.shots.Add(battle, stone, ByHero(0), {0, -2}, {0, 1}, 9, {});
    std::size_t flashes = 0;
    for (int frame = 0; frame < 36; frame++) {
        Run(.01f);
        flashes += battle.effects.OfThisFrame().size();
    }
    EXPECT_EQ(flashes, 3u);
    ASSERT_TRUE(barrel);
    body.Struck(battle, {}, 4);
    EXPECT_EQ(battle.effects.OfThisFrame().back().size, 2) << "with a bang twice as large as usual";
    app.step();
    EXPECT_FALSE(barrel);
}

// Timers of real fixed steps, not of seconds: their rounding has to stay as it is.
TEST_F(Range, ShotsOfAVolleyLeaveAtItsRate) {
    for (auto [rate, steps] : {std::pair{1.f, 2},
                               {2.f, 3},
                               {3.f, 4},
                               {4.f, 5},
                               {5.f, 6},
                               {6.f, 7},
                               {7.f, 7},
                               {8.f, 8},
                               {10.f, 10},
                               {12.f, 12},
                               {15.f, 14},
                               {20.f, 18},
                               {30.f, 26},
                               {60.f, 51}}) {
        Ticks ticks;
        int count = 1;
        while (!ticks.Run(rate, .02f * 60)) count++;
        EXPECT_EQ(count, steps) << "at a rate of " << rate;
    }
}

// He walks one step while his volley lasts, and two more when it is over.
TEST_F(Range, AShotMayGoAlongWithItsCaster) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    volley.ShotSpeed = 1;
    volley.ShootDuation = 100;
    skill.BulletConfig = {"N_Seed"};
    for (const auto& [parent, steps] :
         {std::pair{ParentType::never, 0.f}, {ParentType::always, 3}, {ParentType::whileShotHeld, 1}}) {
        volley.ParentToEmitter = parent;
        hero->at.x = 0;
        app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
        RunVolley(2);
        hero->at.x = 1;
        RunVolley(10);
        hero->at.x = 3;
        RunVolley(1);
        EXPECT_NEAR(battle.shots.All()[0].at.x, steps, .01f);
        battle.shots.Clear();
    }
}

TEST_F(Range, AVolleyThatBeginsAtItsTargetGoesAlongWithHim) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Puddle"));
    volley.ShotRate = 4;
    volley.ShootDuation = 200;
    skill.BulletConfig = {"N_Puddle"};
    skill.SkillPosition = 1;
    Fighter& pest = Pest({0, 0});
    volley.ParentToEmitter = ParentType::always;
    Cast cast{ByHero(0)};
    cast.target = pest.id;
    app.tasks.start(battle.shots.Shoot(battle, cast));
    for (const float x : {0.f, 1.f}) {
        pest.at.x = x;
        RunVolley(5);
        for (const Shot& shot : battle.shots.All()) EXPECT_NEAR(shot.at.x, x, .01f);
    }
    ASSERT_EQ(battle.shots.VolleyCount(), 1u);
    battle.fighters.Release(pest);
    RunVolley(1);
    EXPECT_EQ(battle.shots.VolleyCount(), 0u);
}

TEST_F(Range, ASpecialAttackMayLeaveItsCasterFromAPlaceOfItsOwn) {
    battle.fighters.PlaceBodies();
    eng::ins<eng::Scene>().create("AttPos1", hero->body->object.get()).at = {2, 0};
    skill.BulletConfig = {"N_Seed"};
    for (const auto& [clip, x] : {std::pair{"Attack", 0.f}, {"SpecialAttack1", 2}}) {
        skill.SkillAnim = clip;
        app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
        RunVolley(1);
        EXPECT_NEAR(battle.shots.All()[0].from.x, x, .01f);
        battle.shots.Clear();
    }
}

TEST_F(Range, DifferentShotsMayLeaveTogether) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed3"));
    volley.Together = {"N_Pod"};
    skill.BulletConfig = {"N_Seed3"};
    app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
    RunVolley(1);
    ASSERT_EQ(battle.shots.All().size(), 4u);
    EXPECT_EQ(battle.shots.All()[3].cfg, battle.shots.ShotFile("Pod"));
    EXPECT_EQ(battle.shots.All()[3].way, battle.shots.All()[1].way);
}

// How many have left when a volley comes 0.24 s after the one before: the emitters are the same.
TEST_F(Range, WhoCastsAgainSoonHasNoMoreEmittersThanBefore) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed3"));
    skill.BulletConfig = {"N_Seed3"};
    const struct {
        const char* rule;
        VolleyCfg cfg;
        std::size_t shots;
    } cases[] = {
        {"one after the other: none is lost", {.EmitterAmount = 3, .NextBulletInterval = 100}, 6},
        {"a stream begins anew, and ends with the first volley", {.ShootDuation = 480, .ShotRate = 12}, 4},
        {"of two streams the first one ends early",
         {.EmitterAmount = 2, .NextBulletInterval = 200, .ShootDuation = 100, .ShotRate = 4},
         8},
        {"a single one is held", {.ShootDuation = 480, .ShotRate = 12, .DefaultEmitter = PrefabType::Expanding}, 1},
    };
    for (const auto& each : cases) {
        volley = each.cfg;
        volley.Shot = "Seed";
        volley.ShotSpeed = 1;
        for (int cast = 0; cast < 2; cast++) {
            app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
            RunVolley(12);
        }
        RunVolley(25);
        EXPECT_EQ(battle.shots.All().size(), each.shots) << each.rule;
        battle.shots.Clear();
    }
}

TEST_F(Range, ACriticalVolleyMayComeTwiceTheSameWay) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    volley.CritShare = volley.CritResetCD = true;
    hero->attributes.SetValue(AttrType::CritRate, 20000);
    battle.shots.Fire(battle, "N_Seed", ByHero(0), {}, {1, 0});
    RunVolley(10);
    EXPECT_EQ(battle.shots.All().size(), 1u);
    RunVolley(10);
    ASSERT_EQ(battle.shots.All().size(), 2u);
    for (const Shot& shot : battle.shots.All()) EXPECT_EQ(shot.way, (Vec2{1, 0}));
    RunVolley(25);
    EXPECT_EQ(battle.shots.VolleyCount(), 0u) << "not a third time";
}

TEST_F(Range, AVolleyMayAlwaysBeCriticalUnlessItDraws) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    volley.CritType = ESkillCrit::Crit;
    skill.BulletConfig = {"N_Seed"};
    for (const auto& [draws, crit] : {std::pair{false, ESkillCrit::Crit}, {true, ESkillCrit::NoCrit}}) {
        volley.CritShare = draws;
        app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
        RunVolley(1);
        EXPECT_EQ(battle.shots.All()[0].crit, crit);
        battle.shots.Clear();
    }
}

TEST_F(Range, WhatAWeaponShootsLeavesTheHandThatHoldsItWithItsLuck) {
    const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed")).CritShare = true;
    XEquipCfg saw;
    saw.Attribute = {{int(AttrType::CritRate), 1, 4000}, {int(AttrType::CritRate), 9000}};
    saw.Special = {2, 6000, 5000};
    TakeUp(*hero, saw);
    hero->hit = hero->attack + Vec2{1, 0};
    skill.BulletConfig = {"N_Seed"};
    for (const bool isOfWeapon : {false, true}) {
        Cast cast{ByHero(0)};
        cast.isOfWeapon = isOfWeapon;
        app.tasks.start(battle.shots.Shoot(battle, cast));
        RunVolley(1);
        const Shot& shot = battle.shots.All()[0];
        EXPECT_EQ(shot.crit, isOfWeapon ? ESkillCrit::Crit : ESkillCrit::NoCrit);
        EXPECT_EQ(shot.from, isOfWeapon ? hero->HitPoint() : hero->AtkPoint());
        battle.shots.Clear();
    }
}

TEST_F(Range, EachShotOfAVolleyIsHeard) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed3"));
    volley.Sound = "Pop";
    skill.BulletConfig = {"N_Seed3"};
    app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
    RunVolley(1);
    EXPECT_EQ(std::ranges::count(battle.effects.OfThisFrame(), "Pop", &Cue::text), 3);
}

TEST_F(Range, AVolleyMayBeginAtTheRimOfWhomItIsBoundTo) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    volley.AutoRadiusToSprite = true;
    skill.BulletConfig = {"N_Seed"};
    Fighter& pest = Pest({0, 0});
    Cast cast{ByHero(0)};
    cast.target = pest.id;
    for (Fighter* whom : {&pest, hero}) {  // its target or its caster
        skill.SkillPosition = whom == &pest;
        float away[2]{};
        for (const int size : {1, 2}) {
            whom->size = float(size);
            app.tasks.start(battle.shots.Shoot(battle, cast));
            RunVolley(1);
            const Vec2 middle = whom == hero ? hero->AtkPoint() : pest.HitPoint();
            away[size - 1] = (battle.shots.All()[0].from - middle).length();
            battle.shots.Clear();
        }
        EXPECT_GT(away[0], .3f);
        EXPECT_NEAR(away[1], 2 * away[0], .01f);
    }

    volley.AutoRadiusToSprite = false;  // and all else that lies apart grows with him
    volley.SpreadXAxis = 1;
    volley.ExitPointOffset = 5;
    app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
    RunVolley(1);
    EXPECT_NEAR((battle.shots.All()[0].from - hero->AtkPoint()).length(), 2 * (1 + 5 * .2f), .01f);
}

// The attribute lets one of three send: at 100 ms, until all would have begun and 100 ms have passed.
TEST_F(Range, SilentEmittersHaveTheirTurn) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed3"));
    volley.LinkAttribute = int(AttrType::BulletCatapultCount);
    volley.NextBulletInterval = volley.ShootDuation = 100;
    volley.ShotRate = 0;
    hero->attributes.SetValue(AttrType::BulletCatapultCount, 1);
    skill.BulletConfig = {"N_Seed3"};
    app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
    RunVolley(12);
    hero->attributes.SetValue(AttrType::BulletCatapultCount, 3);  // counts from the next volley on
    RunVolley(20);
    EXPECT_EQ(battle.shots.All().size(), 16u);
    for (const Shot& shot : battle.shots.All()) EXPECT_NEAR(shot.way.x, 0, 1e-5);
}

// At a tenth of its pace the rate of 6 ticks becomes one of 60.
TEST_F(Range, SomeShotsAndVolleysAreNotSlowedDownForTesters) {
    eng::ins<ShotPace>() = {.speed = .1f, .rate = .1f};
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    auto& seed = const_cast<ShotCfg&>(*battle.shots.ShotFile("Seed"));
    volley.ShotRate = 6;
    volley.ShootDuation = 480;
    skill.BulletConfig = {"N_Seed"};
    for (const bool keeps : {false, true}) {
        seed.IgnoreGlobalSpeedScale = volley.IgnoreGlobalRateScale = keeps;
        app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
        RunVolley(25);
        const auto shots = battle.shots.All();
        EXPECT_EQ(shots.size(), keeps ? 4u : 1u);
        EXPECT_NEAR((shots[0].at - shots[0].from).length(), keeps ? 7 : .7f, .3f);
        battle.shots.Clear();
    }
}

// The picture goes on to what its shots send; the colour is neither for these nor for who sends them.
TEST_F(Range, AVolleyMayGiveItsShotsAPictureAndAColour) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Pod"));
    auto& pod = const_cast<ShotCfg&>(*battle.shots.ShotFile("Pod"));
    volley.SpriteOverride = eng::load<eng::Picture>("pip");
    volley.SpriteColor = {1, 0, 0};
    skill.BulletConfig = {"N_Pod"};
    app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
    RunVolley(2);
    EXPECT_EQ(battle.shots.All()[0].colour, volley.SpriteColor);
    battle.shots.Clear();

    pod.kind = FindShotKind("ShotEmitPattern");
    pod.own = pod.kind->read(R"({"Pattern": "N_Seed"})");
    app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
    RunVolley(2);
    const auto shots = battle.shots.All();
    ASSERT_EQ(shots.size(), 2u);
    for (const Shot& shot : shots) {
        EXPECT_EQ(shot.picture, volley.SpriteOverride);
        EXPECT_EQ(shot.colour, eng::Colour{});
    }
}

TEST_F(Range, AVolleyIsAFanAroundTheWayToItsTarget) {
    Fighter& pest = Pest({3, 1});
    skill.SkillType = 2;
    skill.BulletConfig = {"N_Seed3", "N_Lance5"};
    Cast cast{ByHero(1)};
    cast.target = pest.id;
    app.tasks.start(battle.shots.Shoot(battle, cast));
    RunVolley(1);
    auto shots = battle.shots.All();
    ASSERT_EQ(shots.size(), 3u);
    const float middle = eng::angleOf(pest.HitPoint() - hero->AtkPoint());
    for (int i = 0; i < 3; i++) EXPECT_NEAR(eng::angleOf(shots[std::size_t(i)].way), middle + 10 * float(i - 1), .01);
    RunVolley(5);
    EXPECT_EQ(battle.shots.All().size(), 3u);  // and no more
    EXPECT_EQ(battle.shots.VolleyCount(), 0u);

    Cast without = cast;  // nobody to shoot at
    without.target = {};
    battle.shots.Clear();
    app.tasks.start(battle.shots.Shoot(battle, without));
    RunVolley(2);
    EXPECT_TRUE(battle.shots.All().empty());
}

TEST_F(Range, VolleysOfASkillTakeTurnsAlsoWhenOneFindsNobody) {
    Skill& own = hero->skills.emplace_back();
    own.row = &skill;
    own.instance = 7;
    skill.SkillType = 2;
    skill.BulletConfig = {"N_Seed", "N_Seed3"};
    Cast cast{ByHero(0)};
    const FighterId pest = Pest({0, 4}).id;
    for (const auto& [target, shots] : {std::pair{pest, 1u}, {pest, 3u}, {FighterId{}, 0u}, {pest, 3u}, {pest, 1u}}) {
        cast.target = target;
        app.tasks.start(battle.shots.Shoot(battle, cast));
        RunVolley(2);
        EXPECT_EQ(battle.shots.All().size(), shots);
        battle.shots.Clear();
    }
}

// It is sent from (1, 0); the hero stands at (0, -4.5), and the pest in the first or the second place.
TEST_F(Range, AVolleyHeadsWhereItsFileSays) {
    const struct {
        const char* rule;
        VolleyCfg cfg;
        float right, left;
    } cases[] = {
        {"to its target", {}, 45, 135},
        {"not ahead of him with what lies still", {.ShotSpeed = 0, .IsSetAdvance = true}, 45, 135},
        {"straight ahead", {.FollowTargetDirection = false}, 90, 90},
        {"up or down", {.FollowTargetDirection = false, .ParallelTargetDirection = true}, 90, 90},
        {"on from its caster", {.FollowTargetDirection = false, .SetTargetDirection = true}, 77.5f, 77.5f},
        {"one way", {.RotationList = {30}}, 30, 30},
        {"one of two", {.RotationList = {0, 170}}, 0, 170},
    };
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    skill.BulletConfig = {"N_Seed"};
    Fighter& pest = Pest({0, 0});
    Cast cast{ByHero(0)};
    cast.target = pest.id;
    for (const auto& each : cases) {
        volley = each.cfg;
        volley.Shot = "Seed";
        for (const float side : {1.f, -1.f}) {
            pest.at = pest.at + Vec2{1 + 2 * side, 2} - pest.HitPoint();
            app.tasks.start(battle.shots.Shoot(battle, cast, Vec2{1, 0}));
            RunVolley(1);
            EXPECT_NEAR(eng::angleOf(battle.shots.All()[0].way), side > 0 ? each.right : each.left, .5f) << each.rule;
            battle.shots.Clear();
        }
    }
}

// How many seeds leave in each quarter of a second, when steps at 0 and 0.5 s pull the trigger.
TEST_F(Range, EachStepOfAMovingVolleySendsForAsLongAsItsFileSays) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    volley.ShotRate = 4;
    volley.ShootDuation = 1200;
    skill.BulletConfig = {"N_Seed"};
    for (const auto& [duration, keepsFiring, seeds] :
         {std::tuple{6.f, false, "20200"}, {24.f, false, "31310"}, {0.f, false, "32323"}, {6.f, true, "20323"}}) {
        volley.Automators = {{.Steps = {0, 0},
                              .Interval = 2,
                              .AutoSyncTrigger = true,
                              .AutoSyncDuration = duration,
                              .KeepFiringOnExit = keepsFiring}};
        app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
        std::string left;
        for (std::size_t quarter = 0, before = 0; quarter < 5; quarter++) {
            for (int i = 0; i < 12 + int(quarter % 2); i++) {
                app.step(.02f);
                battle.shots.FixedStep(battle, .02f);
            }
            battle.shots.Frame(battle, .0001f);
            left += std::to_string(battle.shots.All().size() - std::exchange(before, battle.shots.All().size()));
        }
        EXPECT_EQ(left, seeds) << duration << " ticks";
        battle.shots.Clear();
    }
}

// Each volley is a single seed, a second after the one before.
TEST_F(Range, AMovingLayoutMovesOnBetweenVolleys) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Seed"));
    volley.Automators = {
        {.Destination = ControlType::ParentRotation, .Behavior = ControlBehavior::Continuous, .To = 360, .Speed = 30},
        {.Destination = ControlType::ParentRotation, .To = .5f, .Speed = 100}};  // over at once
    skill.BulletConfig = {"N_Seed"};
    for (const float turn : {90.f, 120.f, 150.f}) {
        app.tasks.start(battle.shots.Shoot(battle, {ByHero(0)}));
        RunVolley(1);
        EXPECT_NEAR(eng::angleOf(battle.shots.All().back().way), turn, 1);
        RunVolley(49);
    }
}

TEST_F(Range, EmittersLieInColumnsAndFans) {
    const VolleyCfg column{
        .patternSelect = PatternSelect::Stack, .SpreadDegrees = 15, .SpreadXAxis = .2f, .SpreadYAxis = .5f};
    const std::pair<Vec2, float> three[]{{{.2f, -.5f}, -15}, {{0, 0}, 0}, {{.2f, .5f}, 15}};
    for (int i = 0; i < 3; i++) {
        EXPECT_NEAR(PlaceOf(column, i, 3).at.x, three[i].first.x, 1e-5);
        EXPECT_NEAR(PlaceOf(column, i, 3).at.y, three[i].first.y, 1e-5);
        EXPECT_NEAR(PlaceOf(column, i, 3).turn, three[i].second, 1e-5);
    }
    const VolleyCfg fan{.SpreadDegrees = 90, .Pitch = 5};  // tilts the second half the other way
    const float turns[]{-135 + 5, -45 + 5, 45 - 5, 135 - 5};
    for (int i = 0; i < 4; i++) EXPECT_NEAR(PlaceOf(fan, i, 4).turn, turns[i], 1e-3);
}

// Each kind has at least one file. Whatever is thrown at a crowd strikes somebody, and nothing flies for ever.
TEST_F(Range, EveryShotStrikesAndEnds) {
    const std::set<std::string> harmless{"Effect_88", "Mine", "Orb"};  // these only pull, hold or call
    skill.BulletConfig = {"N_Seed"};
    for (const auto& file : std::filesystem::directory_iterator("Assets/GameRes/Prefabs/X_Prefab/Bullet")) {
        const std::string name = file.path().stem();
        SCOPED_TRACE(name);
        battle.fighters.ReleaseAll(Group::Monsters);
        for (int i = 0; i < 5; i++) Pest({float(i) - 2, float(i % 2)});
        struck.clear();
        const FighterId target = battle.fighters.All(Group::Monsters).back()->id;
        const Vec2 from = battle.shots.ShotFile(name)->Look == ShotLook::Ground ? Vec2{0, .5f} : Vec2{0, -2};
        ASSERT_TRUE(battle.shots.Launch(battle, name, ByHero(0), from, {0, 1}, 8, target));
        Run(15, .05f);
        EXPECT_EQ(struck.empty(), harmless.contains(name));
        if (name != "Mine") EXPECT_TRUE(battle.shots.All().empty());
        battle.shots.Clear();
    }
}

TEST_F(Range, AnObstacleEndsOnlyWhatFliesLow) {
    eng::Object& rock = eng::ins<eng::Scene>().create("Rock");
    rock.layer = eng::layerNamed("Obstacle");
    rock.add<eng::Collider>();
    const FighterId far = Pest({0, 5}).id;
    for (const auto& [name, ends] :
         {std::pair{"Seed", true}, {"Orb", true}, {"Curve", false}, {"Melon", false}, {"Blast", false}}) {
        ASSERT_TRUE(battle.shots.Launch(battle, name, ByHero(0), {0, -1}, {0, 1}, 5, far));
        Run(.3f);
        EXPECT_EQ(battle.shots.All().empty(), ends) << name;
        battle.shots.Clear();
    }
    battle.shots.Launch(battle, "Ball", ByHero(0), {0, -1}, {0, 1}, 5);
    Run(.3f);
    EXPECT_EQ(battle.shots.All()[0].way, (Vec2{0, -1}));
    battle.shots.Clear();

    battle.shots.Launch(battle, "Seed", ByHero(0), {0, -1}, {0, 1}, 5);
    do Run(.01f);
    while (!battle.shots.All().empty());
    EXPECT_EQ(battle.effects.OfThisFrame().size(), 1u) << "it bursts there, too";
}

TEST_F(Range, APuddleStrikesWhoeverStepsInAndDriesUp) {
    Fighter& pest = Pest({0, 3});
    battle.shots.Launch(battle, "Puddle", ByHero(0), {0, 0}, {0, 1});
    const auto walkTo = [&](float y) {
        pest.at.y = y;
        battle.fighters.PlaceBodies();
        Run(.5f);
        return struck.size();
    };
    EXPECT_EQ(walkTo(3), 0u);
    EXPECT_EQ(walkTo(0), 1u);
    EXPECT_EQ(walkTo(.3f), 1u);  // still inside
    EXPECT_EQ(walkTo(3), 1u);
    EXPECT_EQ(walkTo(0), 2u);
    Run(2);
    EXPECT_TRUE(battle.shots.All().empty());  // it lives half of its time

    struck.clear();
    pest.at = {1, 0};
    battle.fighters.PlaceBodies();
    battle.shots.Launch(battle, "Puddle", ByHero(0), {0, 0}, {0, 1});
    Run(.05f);
    EXPECT_EQ(struck.size(), 0u) << "it has yet to spread";
    Run(.5f);
    EXPECT_EQ(struck.size(), 1u);
}

// Where the first shot is after 0.2, 0.5 and 1 s, how many there are, whom they strike, and when all is over. They aim
// at pest a; b stands behind it, c beside it, and d next to the hero.
TEST_F(Range, VolleysThatNoHeroHasYetFlyAsTheirFilesSay) {
    const struct {
        const char *volley, *flight;
    } cases[] = {
        {"N_Ball", "0.6,-2.8 1.5,-0.3 3.1,4.0 abba 6.0s"},
        {"N_Blast", "0.0,-4.5 d 0.5s"},
        {"N_Bomb", "0.4,-2.9 1.0,-1.0 a 0.9s"},
        {"N_Boomerang", "0.7,-2.6 1.7,0.2 0.9,-2.1 a 1.2s"},
        {"N_Cactus", "0.5,-3.1 1.2,-1.2 2.0,1.1 aa 5.0s"},
        {"N_Curve", "0.5,-3.0 1.4,-0.7 a 0.7s"},
        {"N_Firework", "0.8,-2.2 1.9,0.8 2.9,3.3 x10 abab 1.2s"},
        {"N_Homing", "-0.6,-4.5 -0.9,-4.7 -0.7,-4.7 ddddd 8.0s"},
        {"N_Laser", "1.9,0.6 1.9,0.6 1.9,0.6 aaa 1.5s"},
        {"N_Melon", "0.5,-1.4 1.2,1.8 a 0.8s"},
        {"N_Mine", "0.4,-2.9 1.0,-1.0  1.0s"},
        {"N_Mortar", "0.0,-4.5 x2 0.0,-4.5 x2 0.0,-4.5 x2 ddd 3.0s"},
        {"N_Orb", "0.2,-3.9 0.5,-3.1 1.0,-1.7  5.0s"},
        {"N_Rocket", "0.3,-3.5 1.1,-1.4 3.0,3.9 ab 1.6s"},
        {"N_Snowball", "4.8,-4.5 x10 5.6,-2.3 x10 7.0,1.5 x10 dcacabb 2.3s"},
        {"N_Sparks", "0.0,-6.1 x9 ddd 0.4s"},
        {"N_Sweep", "7.6,7.2 3.6,9.0 -3.6,9.0 abcd 1.5s"},
        {"N_Turner", "0.5,-3.0 1.6,-0.8 3.6,2.6 a 2.1s"},
        {"N_Wave", "0.4,-3.4 0.8,-2.3 1.7,0.2 ab 3.2s"},
        {"N_Worm", "0.5,-3.2 1.0,-1.1 2.5,2.1 ab 2.5s"},
    };
    const FighterId pests[]{Pest({2, 1}).id, Pest({3, 4}).id, Pest({0, 1}).id, Pest({-.9f, -4.6f}).id};
    CreateWall(battle, {0, -3});  // they fly over it
    skill.SkillType = 2;
    for (const auto& each : cases) {
        struck.clear();
        skill.BulletConfig = {each.volley};
        Cast cast{ByHero(0)};
        cast.target = pests[0];
        app.tasks.start(battle.shots.Shoot(battle, cast));
        std::string flight;
        int steps = 0;
        while (steps < 1000 && (steps < 2 || battle.shots.VolleyCount() || !battle.shots.All().empty())) {
            RunVolley(1);
            steps++;
            if (steps != 10 && steps != 25 && steps != 50) continue;
            const auto shots = battle.shots.All();
            if (!shots.empty()) flight += fmt::format("{:.1f},{:.1f} ", shots[0].at.x + 0.f, shots[0].at.y + 0.f);
            if (shots.size() > 1) flight += fmt::format("x{} ", shots.size());
        }
        for (const Struck& hit : struck) flight += char('a' + (std::ranges::find(pests, hit.who) - pests));
        EXPECT_EQ(flight + fmt::format(" {:.1f}s", float(steps) / 50), each.flight) << each.volley;
        battle.shots.Clear();
    }
}

TEST_F(Range, ASwingingOneStaysAboutItsPlace) {
    const ShotKind* kind = FindShotKind("SinePath");
    ShotCfg swing{.kind = kind,
                  .own =
                      kind->read(R"({"XAmp": 0, "YAmp": 2, "Nudge": "1,0", "initialDelay": 60, "autoDestroy": 150})")};
    Shot& shot = battle.shots.Add(battle, swing, ByHero(0), {3, 4}, {0, 1}, 0, {});
    kind->launch(battle, shot);
    const auto after = [&](float seconds) {
        Run(seconds);
        const Vec2 at = battle.shots.All()[0].at;
        return std::pair(std::round(at.x * 10) / 10, std::round(at.y * 10) / 10);
    };
    EXPECT_EQ(after(.9f), std::pair(3.f, 4.f)) << "it waits";
    EXPECT_EQ(after(1), std::pair(4.f, 4.9f)) << "beside its place by the nudge, once";
    const auto end = after(.7f);
    EXPECT_EQ(after(1), end) << "it stands still, but is there";
}

TEST_F(Range, AZoneOpensLateAndIsAsLongAsItsFileSays) {
    const ShotKind* kind = FindShotKind("BoxRepelTrigger");
    const ShotCfg zone{.kind = kind, .own = kind->read(R"({"DelayTime": 1, "SizeX": 6, "SizeY": 1})")};
    const FighterId beside = Pest({2.5f, 0}).id;
    Pest({0, 2});
    kind->launch(battle, battle.shots.Add(battle, zone, ByHero(0), {}, {0, 1}, 0, {}));
    Run(.9f);
    EXPECT_TRUE(struck.empty());
    Run(.2f);
    ASSERT_EQ(struck.size(), 1u);
    EXPECT_EQ(struck[0].who, beside);
}

TEST_F(Range, ABeamOfWiresEndsAboveItsTarget) {
    const ShotCfg wires{.kind = FindShotKind("LaserWiringBullet")};
    const FighterId target = Pest({0, 2}).id, above = Pest({0, 4}).id;
    Pest({0, 6});
    battle.shots.Add(battle, wires, ByHero(0), {}, {0, 1}, 0, target);
    Run(.1f);
    ASSERT_EQ(struck.size(), 2u);
    EXPECT_EQ(struck[1].who, above);
}

// Here the wall on which it has come down
TEST_F(Range, ATrapForOneIsSpoiltByWhoeverTouchesItFirst) {
    const ShotKind* kind = FindShotKind("TrapBullet");
    const ShotCfg trap{.kind = kind, .own = kind->read(R"({"SkillID": 50604})")};
    CreateWall(battle, {0, -3});
    for (const int hurtType : {0, 1}) {
        battle.shots.Clear();
        battle.shots.Add(battle, trap, ByHero(hurtType), {0, -3}, {0, 1}, 0, {});
        Run(.1f);
        Fighter& pest = Pest({0, -3});
        Run(.1f);
        EXPECT_EQ(battle.shots.All().size(), std::size_t(hurtType));
        battle.fighters.Release(pest);
    }
}

TEST_F(Range, AWeaponStrikesWhomItMeetsWhileItsHolderAttacks) {
    const ShotCfg sickle{.Radius = 1, .kind = FindShotKind("MeleeWeapon")};
    Pest({0, -4});
    battle.shots.Add(battle, sickle, ByHero(0), {}, {0, 1}, 0, {});
    for (const auto& [attacks, blows] : {std::pair{false, 0u}, {true, 1}, {false, 1}, {true, 2}}) {
        hero->isAttacking = attacks;
        Run(.1f);
        EXPECT_EQ(struck.size(), blows);
    }
}

TEST_F(Range, OnlyTheFirstHeroBreathesTheCloudOfAPest) {
    Fighter& second = battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/Carrot", {1, -5});
    second.type = EntityType::HERO;
    second.attributes.SetValue(AttrType::HP, 100);
    const ShotCfg cloud{.Radius = 3, .HurtInterval = .5f, .kind = FindShotKind("WuRanBullet")};
    Blow blow = ByHero(0);
    blow.by = Pest({0, 3}).id;
    battle.shots.Add(battle, cloud, blow, {0, -5}, {0, 1}, 0, {});
    Run(.7f);
    ASSERT_EQ(struck.size(), 2u) << "again and again";
    for (const Struck& each : struck) EXPECT_EQ(each.who, hero->id);
}

TEST_F(Range, AShotLeadsWhoWalks) {
    Fighter& pest = Pest({4, 0});
    const float direct = eng::angleOf(pest.HitPoint() - Vec2{0, -4});
    for (const auto& [speed, isOnHisWay] : {std::pair{0, true}, {10000, false}, {10000, true}}) {
        pest.attributes.SetValue(AttrType::Speed, speed);
        pest.march.isOn = isOnHisWay;  // not before the wall
        const bool walks = speed && isOnHisWay;
        for (const auto& [aims, leads] : {std::pair{true, false}, {false, true}}) {
            const ShotCfg cfg{.IsTowardsTargetsAlways = aims, .IsSetAdvance = leads, .kind = FindShotKind("ShotSnake")};
            const Shot& shot = battle.shots.Add(battle, cfg, ByHero(0), {0, -4}, {0, 1}, 10, pest.id);
            EXPECT_NEAR(eng::angleOf(shot.way), walks ? direct - 2 : direct, walks ? 1.5f : .1f);
            EXPECT_NEAR(shot.turn, direct, .1f) << "it looks at him";
        }
    }
}

// However long the frames of a fast battle are.
TEST_F(Range, ABoomerangWaitsWhereItsTargetStood) {
    const ShotKind* kind = FindShotKind("ShotBoomerang");
    const ShotCfg cfg{.kind = kind, .own = kind->read(R"({"IsStayAtTheTargetPoint": true, "returnLimit": 600})")};
    const FighterId pest = Pest({0, .5f}).id;
    eng::ins<eng::Time>().scale = 2;
    kind->launch(battle, battle.shots.Add(battle, cfg, ByHero(0), {0, -3}, {0, 1}, 20, pest));
    Run(1, .05f);
    ASSERT_EQ(battle.shots.All().size(), 1u);
    EXPECT_NEAR(battle.shots.All()[0].at.y, .5f, .6f);
}

TEST_F(Range, AHomingShotMayAlwaysLookForSomebodyNearer) {
    const ShotKind* kind = FindShotKind("ShotHomingInertial");
    const ShotCfg cfg{.kind = kind, .own = kind->read(R"({"RecalculationFPS": 0})")};
    Pest({0, 4});
    kind->launch(battle, battle.shots.Add(battle, cfg, ByHero(0), {}, {0, 1}, 1, {}));
    const FighterId nearer = Pest({0, 2}).id;
    Run(.03f);
    EXPECT_EQ(battle.shots.All()[0].target, nearer);
}

// Two beams side by side. A packet is gone when it has struck, and makes way for the next one. One that follows strikes
// all on its way.
TEST_F(Range, BeamsBeginAtTheirEmitters) {
    auto& volley = const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Laser"));
    auto& beam = const_cast<ShotCfg&>(*battle.shots.ShotFile("Laser"));
    volley.EmitterAmount = 2;
    volley.patternSelect = PatternSelect::Stack;
    volley.SpreadYAxis = 2;
    skill.BulletConfig = {"N_Laser"};
    Pest({-1, 3}), Pest({1, 3});
    Cast cast{ByHero(0)};
    cast.target = Pest({0, 4}).id;
    const FighterId between = Pest({0, 1}).id;
    const struct {
        const char *kind, *json;
        std::size_t beams, struck;
    } cases[] = {
        {"ShotLaser", "{}", 2, 2}, {"ShotLaser", R"({"IsPacket": true})", 2, 2}, {"ShotLaserFollow", "{}", 2, 4}};
    for (const auto& each : cases) {
        struck.clear();
        beam.kind = FindShotKind(each.kind);
        beam.own = beam.kind->read(each.json);
        app.tasks.start(battle.shots.Shoot(battle, cast));
        RunVolley(20);
        EXPECT_EQ(battle.shots.All().size(), each.beams) << each.kind << each.json;
        for (const Shot& shot : battle.shots.All()) EXPECT_NEAR(std::abs(shot.tail.x), 1, .01f);
        EXPECT_EQ(struck.size(), each.struck) << each.kind << each.json;
        EXPECT_EQ(std::ranges::count(struck, between, &Struck::who), each.struck == 4 ? 2 : 0) << each.kind;
        battle.shots.Clear();
    }
}

// While he walks. Once it is loose it keeps its way, and the next one may leave.
TEST_F(Range, ABeamTurnsWithItsVolley) {
    auto& beam = const_cast<ShotCfg&>(*battle.shots.ShotFile("Laser"));
    beam.own = beam.kind->read(R"({"IsPacket": true})");
    const_cast<VolleyCfg&>(*battle.shots.VolleyFile("N_Laser")).ShotSpeed = 1;
    skill.BulletConfig = {"N_Laser"};
    Fighter& pest = Pest({0, 4});
    Cast cast{ByHero(0)};
    cast.target = pest.id;
    const auto turn = [&](float x) {
        pest.at.x = x;
        RunVolley(1);
        return eng::angleOf(battle.shots.All().back().way) - eng::angleOf(pest.HitPoint() - hero->AtkPoint());
    };
    app.tasks.start(battle.shots.Shoot(battle, cast));
    for (const float x : {0.f, 2.f, -3.f}) EXPECT_NEAR(turn(x), 0, .01f);
    RunVolley(80);
    EXPECT_GT(std::abs(turn(3)), 30);
    app.tasks.start(battle.shots.Shoot(battle, cast));
    RunVolley(2);
    EXPECT_EQ(battle.shots.All().size(), 2u);
}

// Also when its first target has fallen, and it holds on to the next one.
TEST_F(Range, AHeldBeamGoesOnToOthers) {
    const ShotKind* kind = FindShotKind("ShotHoldLaser");
    const ShotCfg cfg{
        .HurtInterval = .1f, .Look = ShotLook::Beam, .kind = kind, .own = kind->read(R"({"OtherAtkCount": 2})")};
    Fighter& first = Pest({0, 0});
    Pest({1, 2}), Pest({-1, 2});
    skill.FilterCondition = {2, 3};
    Skill& own = hero->skills.emplace_back();
    own.row = &skill;
    own.instance = 7;
    battle.targets.GetAttackTargets(battle, Cast{ByHero(0)}, own.targets);
    ASSERT_EQ(own.targets.front(), first.id);
    battle.shots.Add(battle, cfg, ByHero(0), hero->AtkPoint(), {0, 1}, 100, first.id);
    Run(.3f);
    EXPECT_EQ(battle.shots.All().size(), 3u);
    first.attributes.SetValue(AttrType::HP, 0);
    Run(.3f);
    EXPECT_EQ(battle.shots.All().size(), 2u);
}

// It strikes all together, twice a second; only its first blow falls at once.
TEST_F(Range, WhoComesIntoABeamLaterWaitsForItsNextBlow) {
    ShotCfg cfg{.HurtInterval = .5f, .Look = ShotLook::Beam, .kind = FindShotKind("ShotHoldLaser")};
    cfg.own = cfg.kind->read("{}");
    const FighterId target = Pest({0, 3}).id;
    Shot& beam = battle.shots.Add(battle, cfg, ByHero(0), hero->AtkPoint(), {0, 1}, 1000, target);
    cfg.kind->launch(battle, beam);
    Run(.2f);
    EXPECT_EQ(struck.size(), 1u);
    Pest({0, 0});
    Run(.2f);
    EXPECT_EQ(struck.size(), 1u);
    Run(.2f);
    EXPECT_EQ(struck.size(), 3u);
}

TEST_F(Range, AScreenFrozenFreezesTheWholeField) {
    const ShotKind* kind = FindShotKind("ShotScreenFrozen");
    const ShotCfg cfg{.FlyTime = 1, .Look = ShotLook::Ground, .kind = kind, .own = kind->read("{}")};
    for (const Vec2 at : {Vec2{-5, 9}, {5, 9}, {5, -9}, {-5, -9}, {0, 0}, {0, 11}}) Pest(at);
    battle.shots.Add(battle, cfg, ByHero(0), {0, -4}, {0, 1}, 0, {});
    Run(.3f);
    EXPECT_EQ(struck.size(), 5u);
}

// N_Seed sends one a second. One that slows down bursts at a speed of 5, and is over at 2.
TEST_F(Range, AShotSendsOthersOnceOrAllTheWay) {
    const struct {
        const char *kind, *json;
        float speed;
        std::size_t shots;
    } cases[] = {
        {"ShotEmitPattern", R"({"Pattern": "N_Seed"})", .1f, 2},
        {"ShotEmitPattern", R"({"Pattern": "N_Seed", "shootOnce": false})", .1f, 4},
        {"ShotExploding", R"({"Pattern": "N_Seed"})", 5, 2},
        {"ShotExploding", R"({"Pattern": "N_Seed"})", 1.9f, 0},
    };
    for (const auto& each : cases) {
        const ShotKind* kind = FindShotKind(each.kind);
        const ShotCfg cfg{.IsCheckOffScreen = false, .kind = kind, .own = kind->read(each.json)};
        Shot& shot = battle.shots.Add(battle, cfg, ByHero(0), {}, {0, 1}, each.speed, {});
        if (kind->launch) kind->launch(battle, shot);
        const_cast<ShotCfg&>(*battle.shots.ShotFile("Seed")).Range = 1000;
        const_cast<ShotCfg&>(*battle.shots.ShotFile("Seed")).IsCheckOffScreen = false;
        RunVolley(125);
        EXPECT_EQ(battle.shots.All().size(), each.shots) << each.kind << each.json;
        battle.shots.Clear();
    }
}

// Also where nobody stands any more, and when a frame takes it from above its goal to below
TEST_F(Range, WhatIsThrownLands) {
    for (const float step : {.02f, .055f}) {
        Fighter& pest = Pest({3, 9});
        const Vec2 goal = pest.HitPoint();
        battle.shots.Launch(battle, "Bomb", ByHero(1), {0, -5}, {0, 1}, 6, pest.id);
        battle.fighters.ReleaseAll(Group::Monsters);
        Run(3, step);
        ASSERT_EQ(battle.shots.All().size(), 1u);
        EXPECT_LT((battle.shots.All()[0].at - goal).length(), .3f) << "the hole that it leaves";
        battle.shots.Clear();
    }
}

TEST_F(Range, WhatFallsFreelyIsThrownUpFirst) {
    const ShotKind* kind = FindShotKind("ShotGravitational");
    const ShotCfg cfg{.kind = kind, .own = kind->read(R"({"IsUseCustomParabola": false, "GravityScale": 10})")};
    for (const float side : {1.f, -1.f}) {
        Shot& shot = battle.shots.Add(battle, cfg, ByHero(0), {}, {side, 0}, 2, {});
        kind->launch(battle, shot);
        Run(.5f);
        const Vec2 at = battle.shots.All()[0].at;
        EXPECT_NEAR(at.x, side * 5, .1f);
        EXPECT_NEAR(at.y, 1.25f, .1f);
        battle.shots.Clear();
    }
}

// By TargetType: foes, himself, friends, everybody
TEST_F(Range, AnAreaStrikesWhomItsSkillIsMeantFor) {
    Fighter &pest = Pest({0, 3}), &other = Pest({1, 3}), &wall = *CreateWall(battle, {0, -3});
    Fighter& rival = battle.fighters.Create(Group::OpponentHeroes, "Prefabs/X_Prefab/Heros/Carrot", {0, 5});
    rival.type = EntityType::HERO;
    rival.camp = ECamp::Opponent;
    rival.attributes.SetValue(AttrType::HP, 100);
    const std::pair<char, Fighter*> all[]{{'H', hero}, {'W', &wall}, {'p', &pest}, {'q', &other}, {'R', &rival}};
    const struct {
        Fighter& caster;
        const char* struck[4];
    } cases[] = {
        {*hero, {"pqR", "H", "HW", "HWpqR"}}, {wall, {"pqR", "W", "HW", "HWpqR"}}, {pest, {"HW", "p", "pqR", "HWpqR"}}};
    for (const auto& each : cases)
        for (int meant = 1; meant <= 4; meant++) {
            skill.TargetType = meant;
            Blow blow = ByHero(0);
            blow.by = each.caster.id;
            Shot& shot = *battle.shots.Launch(battle, "Puddle", blow, {}, {0, 1});
            std::string names;
            for (const auto& [name, who] : all) {
                struck.clear();
                shot.cfg->kind->touch(battle, shot, *who);
                if (!struck.empty()) names += name;
            }
            EXPECT_EQ(names, each.struck[meant - 1]) << meant;
            battle.shots.Clear();
        }
}

TEST_F(Range, WhatIsOnlySeenPassesByItself) {
    battle.effects.Show({.kind = Cue::Shake});
    EXPECT_EQ(battle.effects.OfThisFrame().size(), 1u);
    app.step();
    EXPECT_TRUE(battle.effects.OfThisFrame().empty());

    Fighter& pest = Pest({0, 3});
    battle.now = 1000;
    battle.effects.Warn({.caster = pest.id, .since = 1000, .until = 1500});
    battle.effects.Warn({.caster = hero->id, .since = 1000, .until = 2000});
    EXPECT_EQ(battle.effects.Warnings(battle).size(), 2u);
    battle.now = 1500;
    EXPECT_EQ(battle.effects.Warnings(battle).size(), 1u);
    hero->attributes.SetValue(AttrType::HP, 0);  // his blow will never come
    EXPECT_TRUE(battle.effects.Warnings(battle).empty());
}
