#include "engine/play/test.h"
#include "engine/tween.h"

#include <gtest/gtest.h>

using namespace eng;

namespace {
struct TweenTest : testing::Test {
    App app{{.scene = ""}};
    Object& object = ins<Scene>().create("object");
    void pass(float seconds) {
        for (int i = 0; i < int(seconds * 20 + .5f); i++) app.step(.05f);
    }
};
}

TEST(Ease, CurvesHaveTheirForms) {
    struct {
        Ease kind;
        float quarter, half, threeQuarters;
    } cases[]{
        {Ease::Linear, .25f, .5f, .75f},
        {Ease::SineIn, .0761f, .2929f, .6173f},
        {Ease::QuadOut, .4375f, .75f, .9375f},
        {Ease::CubicInOut, .0625f, .5f, .9375f},
        {Ease::ExpoIn, .0055f, .0313f, .1768f},
        {Ease::CircOut, .6614f, .866f, .9682f},
        {Ease::BackIn, -.0641f, -.0877f, .1826f},
        {Ease::BackInOut, -.0997f, .5f, 1.0997f},
        {Ease::BounceOut, .4727f, .7656f, .9727f},
        {Ease::ElasticOut, .7008f, .9784f, 1.0055f},
        {Ease::ElasticIn, -.0055f, -.0529f, -.1224f},
        {Ease::ElasticInOut, .0258f, .5f, 1.0019f},
        {Ease(99), .4375f, .75f, .9375f},
    };
    for (auto& [kind, quarter, half, threeQuarters] : cases) {
        EXPECT_NEAR(ease(kind, .25f), quarter, 1e-3) << int(kind);
        EXPECT_NEAR(ease(kind, .5f), half, 1e-3) << int(kind);
        EXPECT_NEAR(ease(kind, .75f), threeQuarters, 1e-3) << int(kind);
    }
    for (int kind = 0; kind <= int(Ease::BounceInOut); kind++) {
        float before = 0;
        for (float part = 0; part <= 1; part += 1 / 1024.f) {
            float now = ease(Ease(kind), part);
            EXPECT_NEAR(now, before, .05f) << "a jump in " << nameOf(Ease(kind)) << " at " << part;
            before = now;
        }
        EXPECT_EQ(before, 1);
    }
}

TEST_F(TweenTest, MovesWaitsRepeatsAndEnds) {
    std::string trace;
    moveTo(object, {10, 0}, 1).ease(Ease::Linear).after(.5f).onDone([&] { trace += "moved "; });
    object.at = {2, 0};  // it begins where the object stands then
    pass(1);
    EXPECT_NEAR(object.at.x, 6, 1e-3);
    pass(.6f);
    EXPECT_EQ(object.at.x, 10);
    turnBy(object, 720, .5f).repeat(2, true).onDone([&] { trace += "turned "; });
    pass(.5f);
    EXPECT_NEAR(object.turn, 720, 1);
    pass(.6f);
    EXPECT_EQ(object.turn, 0);

    float part = -1;
    auto endless = tween(object, 1, [&](float p) { part = p; }).repeat(-1).ease(Ease::Linear);
    pass(5.25f);
    EXPECT_NEAR(part, .25f, 1e-3);
    Scope scope;
    scope.start([](Tween tween, std::string& trace) -> Task<> {
        co_await tween.finished();
        trace += "finished ";
    }(endless, trace));
    endless.onDone([&] { trace += "done "; }).stop(true);
    EXPECT_EQ(part, 1);
    EXPECT_FALSE(endless.running());
    EXPECT_EQ(trace, "moved turned done finished ");
}

TEST_F(TweenTest, GameTweensStandInAPause) {
    moveLocal(object, {1, 0}, 1);
    scaleTo(object, {2, 2}, 1).clock(Clock::Real);
    Sub pause = ins<Time>().pause();
    pass(2);
    EXPECT_EQ(object.at.x, 0);
    EXPECT_EQ(object.scale.x, 2);
}

TEST_F(TweenTest, EndWithTheirOwnerAndAreStoppedWithItsTree) {
    std::size_t before = alive();
    std::string trace;
    Object& child = ins<Scene>().create("child", &ins<Scene>().create("parent"));
    Tween move = moveTo(child, {5, 5}, 1);
    move.onStep([&] { child.parent()->destroy(); }).onDone([&] { trace += "done"; });
    Scope scope;
    scope.start([](Tween tween, std::string& trace) -> Task<> {
        co_await tween.finished();
        trace += "finished";
    }(move, trace));
    pass(.2f);
    EXPECT_EQ(trace, "finished");
    EXPECT_EQ(alive(), before);

    Object& other = ins<Scene>().create("other", &object);
    moveTo(other, {5, 5}, 1);
    auto stays = moveTo(ins<Scene>().create("stays"), {5, 5}, 1);
    stopTweens(object);
    pass(1.1f);
    EXPECT_EQ(other.at.x, 0);
    EXPECT_EQ(ins<Scene>().find("stays")->at.x, 5);
}
