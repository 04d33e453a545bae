#include "ui/battle/Field.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "engine/device/audio.h"
#include "engine/draw/paint.h"
#include "engine/play/test.h"
#include "meta/tables/LevelTables.h"
#include "TestFolder.h"
#include "ui/battle/Warnings.h"

#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>

using namespace DAded;

struct FieldOfBattle : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    BaseBattle& battle = Begin();

    FieldOfBattle() { eng::ins<eng::Scene>().create("field").add<Field>(); }
    static BaseBattle& Begin() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        return *BattleManager::Ins().CreateBattle(CombatType::Main, 1);
    }
};

// Hits, bolts and clouds in every frame: after a while nothing new is made for them, and all of it ends by itself.
TEST_F(FieldOfBattle, ALongFightNeedsNoNewObjects) {
    eng::ins<eng::Scene>().create("camera").add<eng::Camera>();
    const Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    battle.fighters.PlaceBodies();
    app.step();
    const auto quiet = app.alive();

    const auto fight = [&](int frames) {
        for (int i = 0; i < frames; i++) {
            for (int effect : {1, 2, 3, 71})
                battle.effects.Show({.kind = Cue::Effect, .id = effect, .who = pest.id, .at = {0, -5}, .to = {0, 3}});
            battle.effects.Show(
                {.kind = Cue::Number, .id = int(EHurtType::Crit), .who = pest.id, .number = -double(i)});
            eng::ins<FieldPainter>().lateUpdate(1 / 60.f);
            app.step();
        }
        return app.alive();
    };
    const auto busy = fight(200);
    EXPECT_GT(busy, quiet);
    EXPECT_EQ(fight(1000), busy);
}

TEST_F(FieldOfBattle, WhatFloatsUpSaysHowMuchAndItsColourToWhom) {
    const Fighter &pest = *CreateMonster(battle, 10002, {0, 3}, {}), &wall = *CreateWall(battle, {0, -3});
    const eng::Colour white{1, 1, 1}, red{1, 0, 0}, green{0, 1, 0}, yellow{1, 235 / 255.f, 4 / 255.f};
    struct Case {
        const Fighter& who;
        EHurtType type;
        double number;
        std::string text;
        eng::Colour colour;
    };
    const auto seen = [&](std::initializer_list<Cue> cues) {
        Numbers numbers;
        for (const Cue& cue : cues) numbers.Add(battle, cue);
        Sketch sketch;
        numbers.Draw(sketch);
        std::vector<std::pair<std::string, eng::Colour>> all;
        for (const eng::Print& print : sketch.prints) all.emplace_back(print.text, print.colour);
        return all;
    };
    for (const Case& each :
         {Case{pest, EHurtType::Damage, -12345, "12.3K", white}, Case{pest, EHurtType::Crit, -250, "250", yellow},
          Case{pest, EHurtType::Unbeatable, 0, "Unbeatable", white},
          Case{pest, EHurtType::Hemophagia, 250, "+250", green}, Case{wall, EHurtType::Damage, -250, "250", red},
          Case{wall, EHurtType::Crit, -250, "250", red}, Case{wall, EHurtType::Hemophagia, 250, "+250", green}}) {
        const auto all = seen({{.kind = Cue::Number, .id = int(each.type), .who = each.who.id, .number = each.number}});
        ASSERT_EQ(all.size(), 1u) << each.text;
        EXPECT_EQ(all[0], std::pair(each.text, each.colour));
    }
    EXPECT_TRUE(seen({{.kind = Cue::Number, .id = int(EHurtType::Damage), .who = pest.id}}).empty());
    const Cue hit{.kind = Cue::Number, .id = int(EHurtType::Damage), .who = pest.id, .number = -1};
    EXPECT_EQ(seen({hit, hit, hit, hit, hit, hit, hit}).size(), 6u) << "in one frame";
}

// Six hits in each frame on some who stand together
TEST_F(FieldOfBattle, NoTwoNumbersLieOnEachOther) {
    std::vector<const Fighter*> pests;
    for (float x : {-.5f, 0.f, .5f}) pests.push_back(CreateMonster(battle, 10002, {x, 3}, {}));
    Numbers numbers;
    for (int frame = 0; frame < 60; frame++) {
        numbers.Begin();
        for (int hit = 0; hit < 6; hit++)
            numbers.Add(battle, {.kind = Cue::Number,
                                 .id = int(EHurtType::Damage),
                                 .who = pests[std::size_t(hit % 3)]->id,
                                 .number = -123});
        Sketch sketch;
        numbers.Draw(sketch);
        EXPECT_GE(sketch.prints.size(), 6u);
        for (const eng::Print& one : sketch.prints)
            for (const eng::Print& other : sketch.prints) {
                const eng::Vec2 apart = one.at - other.at;
                EXPECT_TRUE(&one == &other || std::abs(apart.x) > .6f || std::abs(apart.y) > .25f) << "frame " << frame;
            }
        numbers.Move(1 / 60.f);
    }
}

TEST_F(FieldOfBattle, WhoDissolvesIsWholeAgainAfterwardsAndTheBeatenFade) {
    Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    battle.fighters.PlaceBodies();
    const auto visible = [&](float after) {
        eng::ins<FieldPainter>().lateUpdate(after);
        return pest.body->clips->object->get<eng::Sprite>()->colour.a;
    };
    EXPECT_EQ(visible(.1f), 1);
    battle.effects.Show({.kind = Cue::Dissolve, .who = pest.id});
    visible(0);
    app.step();  // the next frame
    EXPECT_NEAR(visible(.65f), .5f, .02f);
    EXPECT_EQ(visible(.7f), 1);
    Set(battle, pest, AttrType::Conceal, 1);
    EXPECT_EQ(visible(0), .5f) << "nobody aims at him, but he is there";
    Set(battle, pest, AttrType::Conceal, 0);
    const double died = eng::ins<eng::Time>().now, length = pest.body->clips->length("dead");
    Die(battle, pest);
    EXPECT_NEAR(visible(.3f), .5f, .02f);
    EXPECT_EQ(visible(.3f), 0);
    ASSERT_TRUE(app.stepUntil([&] { return !pest.isActive; }));
    EXPECT_NEAR(eng::ins<eng::Time>().now - died, length - .1, .04);
}

TEST_F(FieldOfBattle, OnlyAPestHidesBehindASheep) {
    Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    Fighter& hero = battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/hero_Carrot_1", {0, -4});
    hero.type = EntityType::HERO;
    for (Fighter* each : {&pest, &hero}) Set(battle, *each, AttrType::ShapeShift, 1);
    eng::ins<FieldPainter>().lateUpdate(0);
    EXPECT_FALSE(pest.body->clips->object->get<eng::Sprite>()->shown);
    EXPECT_TRUE(hero.body->clips->object->get<eng::Sprite>()->shown);
}

TEST_F(FieldOfBattle, APestStepsAsFastAsItsRowSays) {
    Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    XMonsterCfg row = *pest.monster;
    pest.monster = &row;
    const auto lean = [&](float tempo, float after) {
        row.MoveAnim = tempo;
        SetState(battle, pest, StateType::Idle);
        eng::ins<FieldPainter>().lateUpdate(0);
        SetState(battle, pest, StateType::Move);
        eng::ins<FieldPainter>().lateUpdate(0);
        app.step(after);
        return pest.body->clips->pose({1, 1}).right.y;
    };
    EXPECT_NE(lean(1, .05f), 0);
    EXPECT_FLOAT_EQ(lean(2, .05f), lean(1, .1f));
}

// A hedgehog that rams the wall strikes and walks on in one moment.
TEST_F(FieldOfBattle, AGestureIsSeenAndThenWhatHeDoesNow) {
    Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    PlayClip(pest, "attack");
    LoopClip(pest, "idle");
    for (const char* seen : {"attack", "idle"}) {
        eng::ins<FieldPainter>().lateUpdate(0);
        EXPECT_EQ(pest.body->clips->current(), seen);
        for (int i = 0; i < 10; i++) app.step(.1f);
    }
}

TEST_F(FieldOfBattle, AnEffectGoesWithThePartOfAFigureThatIsNamed) {
    Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    battle.effects.Show({.kind = Cue::Effect, .id = 71, .who = pest.id, .text = "FlagRoot"});
    eng::ins<FieldPainter>().lateUpdate(.01f);
    app.step();
    pest.at = {2, 3};
    battle.fighters.PlaceBodies();
    eng::ins<FieldPainter>().lateUpdate(.01f);
    const eng::Object* trail = eng::ins<eng::Scene>().find("Trail(Clone)");
    ASSERT_TRUE(trail);
    EXPECT_EQ(trail->worldAt().xy(), pest.body->object->find("FlagRoot")->worldAt().xy());
}

TEST_F(FieldOfBattle, AnEffectIsAsLargeAsItsCueAsksAndAsLoudAsItsFileSays) {
    const auto show = [&](float size) {
        constexpr int thud = 97;
        battle.effects.Show({.kind = Cue::Effect, .id = thud, .size = size});
        eng::ins<FieldPainter>().lateUpdate(.01f);
        auto& audio = eng::ins<eng::Audio>();
        EXPECT_EQ(audio.playing(eng::Channel::Skills), (std::vector<std::string>{"boss_brith"}));
        audio.stop(eng::Channel::Skills);
        const eng::Vec2 scale = eng::ins<eng::Scene>().find("Thud(Clone)")->scale;
        eng::ins<FieldPainter>().lateUpdate(10);
        app.step();
        return scale;
    };
    EXPECT_EQ(show(2), (Vec2{2, 2}));
    for (int others = 0; others < 4; others++) show(1);
    EXPECT_EQ(show(1), (Vec2{1, 1})) << "it is used again";
}

TEST_F(FieldOfBattle, AWarningLiesAtWhoIsMeantOrWhereItsCasterStood) {
    Fighter& boss = *CreateMonster(battle, 10005, {2, 3}, {});
    const Vec2 stood = boss.at;
    boss.at.y = 5;  // thrown back
    const struct {
        int effect;
        Vec2 size, at, large;
    } cases[] = {{203, {3, 2}, {-1, -3}, {3, 2}},
                 {203, {3}, {-1, -3}, {2, 1}},
                 {206, {}, {2, 2.4f}, {2, 1}},
                 {200, {2}, {2, 3}, {1.65f, 3.3f}}};
    for (const auto& each : cases) {
        battle.effects = {};
        battle.effects.Warn({.effect = each.effect,
                             .caster = boss.id,
                             .from = stood,
                             .at = {-1, -3},
                             .size = each.size,
                             .until = 1000});
        Sketch sketch;
        DrawWarnings(battle, sketch);
        const eng::Blit& ground = sketch.blits[Sketch::Ground].at(0);
        EXPECT_EQ(ground.at, each.at) << each.effect;
        EXPECT_LT((ground.size - each.large).length(), .01f) << each.effect;
    }
}

TEST_F(FieldOfBattle, APestFlinchesAtEachBlowButTheLastAndLightsUpWhenItIsWounded) {
    Fighter& pest = *CreateMonster(battle, 10002, {0, 3}, {});
    battle.fighters.PlaceBodies();
    app.step();
    struct Case {
        EHurtType type;
        double number;
        bool flinches, lightsUp;
    };
    for (const Case& each : {Case{EHurtType::Damage, -5, true, true}, Case{EHurtType::Dodge, 0, true, false},
                             Case{EHurtType::Unbeatable, 0, true, false}, Case{EHurtType::Damage, -5, false, true}}) {
        if (!each.flinches) Set(battle, pest, AttrType::HP, 0);
        battle.effects.Show({.kind = Cue::Number, .id = int(each.type), .who = pest.id, .number = each.number});
        eng::ins<FieldPainter>().lateUpdate(.05f);
        const auto* picture = pest.body->clips->object->get<eng::Sprite>();
        const eng::Vec2 scale = picture->object->scale;
        EXPECT_EQ(scale.x > scale.y, each.flinches) << int(each.type);
        EXPECT_EQ(picture->flash > 0, each.lightsUp) << int(each.type);
        app.step();
        eng::ins<FieldPainter>().lateUpdate(1);
    }
}

TEST_F(FieldOfBattle, EachWallLightsUpWhereItIsStruckItself) {
    const Fighter* walls[]{CreateWall(battle, {0, -3}), CreateWall(battle, {0, 2}, ECamp::Opponent)};
    battle.fighters.PlaceBodies();
    app.step();
    for (const Fighter* struck : {walls[0], walls[1], walls[0]}) {
        battle.effects.Show({.kind = Cue::Flash, .who = struck->id});
        eng::ins<FieldPainter>().lateUpdate(.01f);
        for (const Fighter* wall : walls) {
            const auto posts = wall->body->object->all<eng::Sprite>();
            EXPECT_EQ(std::ranges::any_of(posts, [](auto* post) { return post->flash > 0; }), wall == struck);
        }
        app.step(1);
        eng::ins<FieldPainter>().lateUpdate(.2f);
        eng::ins<FieldPainter>().lateUpdate(1);
    }

    Fighter& wall = *battle.fighters.Wall();
    const auto posts = wall.body->object->all<eng::Sprite>();
    Set(battle, wall, AttrType::ShieldHP, 80);
    for (const bool holds : {true, false}) {
        Hurt(battle, {.skill = battle.skills.Row(20001)}, wall, 50, EHurtType::Damage);
        eng::ins<FieldPainter>().lateUpdate(.01f);
        EXPECT_EQ(std::ranges::none_of(posts, [](auto* post) { return post->flash > 0; }), holds);
        app.step();
    }
}

TEST(Field, EachChapterHasItsOwnGroundAndEachDayItsWeather) {
    eng::App app{{.scene = ""}};
    const auto grow = [](const std::string& name) {
        auto& ground = eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(name));
        EXPECT_TRUE(ground.find("Lawn")) << name << ": the backpack lies on it";
    };
    for (const auto& map : Tessel::TableManager::Ins().Rows<ZavUroz::XMapCfg>()) {
        const std::string name = "Prefabs/Grounds/" + map.Name;
        EXPECT_TRUE(eng::ins<eng::Assets>().file(name, ".xml").ends_with(name + ".xml")) << name;
        grow(name);
    }
    std::set<int> maps;
    for (const auto& level : Tessel::TableManager::Ins().Rows<ZavUroz::XLevelCfg>())
        EXPECT_TRUE(maps.insert(level.MapID).second) << level.ID;
    for (const auto& day : std::filesystem::directory_iterator("Assets/GameRes/Prefabs/Days"))
        eng::ins<eng::Scene>().spawn(eng::load<eng::Template>("Prefabs/Days/" + day.path().stem().string()));
    EXPECT_TRUE(eng::logged(eng::Level::Error).empty());
}
