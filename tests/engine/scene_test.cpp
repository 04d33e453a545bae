#include "engine/play/test.h"
#include "engine/scene/scene.h"

#include <gtest/gtest.h>

using namespace eng;

namespace {
std::string trace;

struct Tracer : Behaviour {
    void onCreate() override { trace += "create "; }
    void onEnable() override { trace += "enable "; }
    void onDisable() override { trace += "disable "; }
    void onStart() override { trace += "start "; }
    void onFixedStep(float) override { trace += "fixed "; }
    void onUpdate(float) override { trace += "update "; }
    void onLateUpdate(float) override { trace += "late "; }
    void onDestroy() override { trace += "destroy "; }
};

std::string traced(const std::function<void()>& call) {
    trace.clear();
    call();
    return trace;
}
}

TEST(Scene, HooksFollowTheLifeOfAnObject) {
    App app({.scene = ""});
    auto frame = [&] { app.step(Time::fixedDt); };
    Object& parent = ins<Scene>().create("parent");
    Object& object = ins<Scene>().create("object", &parent);

    EXPECT_EQ(traced([&] { object.add<Tracer>(); }), "create enable ");
    EXPECT_EQ(traced(frame), "start fixed update late ");
    EXPECT_EQ(traced([&] { parent.setActive(false); }), "disable ");
    EXPECT_EQ(traced(frame), "");
    EXPECT_EQ(traced([&] { object.get<Tracer>()->setEnabled(false), parent.setActive(true); }), "");
    EXPECT_EQ(traced([&] { object.get<Tracer>()->setEnabled(true); }), "enable ");
    EXPECT_EQ(traced(frame), "fixed update late ");

    Ref<Object> kept = object;
    EXPECT_EQ(traced([&] { parent.destroy(); }), "disable ");
    EXPECT_FALSE(kept);
    EXPECT_EQ(ins<Scene>().find("object"), nullptr);
    EXPECT_EQ(traced(frame), "destroy ");

    Object& hidden = ins<Scene>().create("hidden");
    hidden.setActive(false);
    EXPECT_EQ(traced([&] { hidden.add<Tracer>(), app.step(Time::fixedDt); }), "create ");
    EXPECT_EQ(traced([&] { hidden.destroy(), app.step(Time::fixedDt); }), "destroy ");
}

TEST(Scene, WhatAnUpdateBringsToLifeStartsBeforeItIsDrawn) {
    struct Mother : Behaviour {
        void onUpdate(float) override {
            if (object->children().empty()) ins<Scene>().create("child", object).add<Tracer>();
        }
    };
    App app({.scene = ""});
    ins<Scene>().create("mother").add<Mother>();
    EXPECT_EQ(traced([&] { app.step(Time::fixedDt); }), "create enable start late ");
}

// Every hook does something rude to the tree, chosen by the dice.
TEST(Scene, HooksMayCreateMoveHideAndDestroyAnything) {
    struct Rude : Behaviour {
        void act() {
            if (ins<Time>().frame > 200) return;
            auto& scene = ins<Scene>();
            auto& dice = ins<Random>();
            auto everybody = scene.all(Walk::Update);
            Behaviour& other = *everybody[dice.number(0, int(everybody.size()))];
            Object& victim = *other.object;
            switch (dice.number(0, 12)) {
            case 0: victim.destroy(); break;
            case 1: object->destroy(); break;
            case 2: other.destroy(); break;
            case 3: victim.setActive(!victim.active()); break;
            case 4: other.setEnabled(!other.enabled()); break;
            case 5:
            case 6:
                if (&victim.top() != &object->top()) victim.setParent(object, Keep(dice.number(0, 3)));
                break;
            case 7:
                for (Object* each : object->children()) each->destroy();
                break;
            default:
                if (everybody.size() > 300) return;
                scene.create("new", dice.number(0, 2) ? &victim : nullptr).add<Rude>();
                if (dice.number(0, 4) == 0) victim.add<Rude>();
            }
        }
        void onCreate() override { act(); }
        void onEnable() override { act(); }
        void onDisable() override { act(); }
        void onStart() override { act(); }
        void onFixedStep(float) override { act(); }
        void onUpdate(float) override { act(); }
        void onLateUpdate(float) override { act(); }
        void onDestroy() override { act(); }
    };
    App app({.scene = ""});
    std::size_t before = alive();
    auto& scene = ins<Scene>();
    std::size_t most = 0;
    for (int i = 0; i < 200; i++) {
        if (scene.all(Walk::Update).size() < 5) scene.create("first").add<Tracer>(), scene.create("seed").add<Rude>();
        app.step(Time::fixedDt);
        most = std::max(most, scene.all(Walk::Update).size());
    }
    EXPECT_GT(most, 50u);
    auto loading = scene.load("");
    EXPECT_TRUE(app.stepUntil([&] { return loading->done; }, 1));
    app.step();
    EXPECT_EQ(alive(), before);
}

TEST(Scene, PlacesFollowTheParents) {
    App app({.scene = ""});
    auto& scene = ins<Scene>();
    Object& parent = scene.create("parent");
    Object& child = scene.create("child", &parent);
    auto expectAt = [](Vec3 is, Vec3 should) { EXPECT_LT((is - should).length(), 1e-4f) << is.x << "," << is.y; };
    parent.at = {10, 5};
    parent.turn = 90;
    child.at = {2, 0, 1};
    child.turn = 30;
    expectAt(child.worldAt(), {10, 7, 1});
    EXPECT_NEAR(child.worldTurn(), 120, 1e-3);

    parent.scale = {-2, 1};  // mirrored: what stood ahead stands behind, and turns the other way round
    expectAt(child.worldAt(), {10, 1, 1});
    EXPECT_NEAR(child.worldTurn(), 60, 1e-3);
    expectAt(child.toLocal(child.toWorld({3, 4})), {3, 4});

    child.setParent(nullptr);
    expectAt(child.worldAt(), {10, 1, 1});
    child.setParent(&parent);
    expectAt(child.at, {2, 0, 1});
    EXPECT_NEAR(child.turn, 30, 1e-3);
    child.setWorldAt({0, 0});
    child.setWorldTurn(350);
    expectAt(child.worldAt(), {0, 0});
    EXPECT_NEAR(child.worldTurn(), 350, 1e-3);
}
