#include "engine/device/input.h"
#include "engine/events.h"
#include "engine/play/test.h"
#include "meta/common/InputController.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace eng;
using namespace ZavUroz;

namespace {

// A hand on a screen of 100 pixels a unit, seen straight from above.
struct Gestures : testing::Test {
    App app{{.width = 800, .height = 800, .scene = ""}};
    Input& input = ins<Input>();
    InputController controller;
    std::string heard;
    std::vector<Sub> subs;

    Gestures() {
        auto& camera = ins<Scene>().create("camera").add<Camera>();
        camera.half = 4;
        controller.Init(camera);
        auto& events = ins<Events>();
        subs.push_back(events.on(EventConfig::DownEvent, [&](const auto& m) { Note("down", m.WPos); }));
        subs.push_back(events.on(EventConfig::LongPressEvent, [&] { heard += "long "; }));
        subs.push_back(
            events.on(EventConfig::MoveEvent, [&](const auto& m) { Note("move", m.NewWPos + m.OldWPos * -1); }));
        subs.push_back(events.on(EventConfig::UpEvent, [&](const auto& m) { heard += fmt::format("up{} ", m.State); }));
        subs.push_back(events.on(EventConfig::MoveUpInertance, [&](const auto& m) { Note("drift", m.Offset); }));
        subs.push_back(
            events.on(EventConfig::ScaleEvent, [&](const auto& m) { heard += fmt::format("scale{:.1f} ", m.Dis); }));
        subs.push_back(events.on(EventConfig::MultFingers, [&] { heard += "fingers "; }));
    }
    void Note(const char* what, Vec3 at) { heard += fmt::format("{}({:.2f},{:.2f}) ", what, at.x, at.y); }

    std::string Frames(int count = 1, float seconds = 0.1f) {
        heard.clear();
        for (int i = 0; i < count; i++) {
            app.step(seconds);
            controller.Update();
        }
        return heard;
    }
};

}

TEST_F(Gestures, Tap) {
    input.press({500, 400});
    input.release();
    EXPECT_EQ(Frames(3), "down(1.00,0.00) up1 ");
}

TEST_F(Gestures, LongPressUnlessItWasADrag) {
    input.press({400, 400});
    EXPECT_EQ(Frames(2), "down(0.00,0.00) ");
    input.move({403, 400});
    EXPECT_EQ(Frames(2), "long long ");
    input.release();
    EXPECT_EQ(Frames(2), "up3 ");

    input.press({400, 400});
    Frames();
    input.move({404, 400});
    EXPECT_EQ(Frames(5), "move(0.04,0.00) ");
    input.release();
    EXPECT_EQ(Frames(), "up2 ");
}

// The world drifts on after a quick drag, against it, until it is slow.
TEST_F(Gestures, DragWithDrift) {
    input.press({400, 400});
    Frames();
    input.move({500, 400});
    EXPECT_EQ(Frames(), "move(1.00,0.00) ");
    input.release();
    EXPECT_EQ(Frames(), "up2 drift(-0.79,-0.00) ");
    EXPECT_TRUE(Frames(8).ends_with("drift(-0.13,-0.00) "));
    EXPECT_EQ(Frames(), "");
    input.move({600, 400});
    EXPECT_EQ(Frames(1, 0), "");  // no time has passed
}

TEST_F(Gestures, PinchAndWheel) {
    input.pinch({300, 400}, {500, 400});
    Frames();
    input.pinch({300, 400}, {501, 400});
    EXPECT_EQ(Frames(), "fingers ");
    input.pinch({290, 400}, {510, 400});
    EXPECT_EQ(Frames(), "fingers scale1.9 ");
    input.finger(Input::Finger::Down, 7, {100, 100});
    input.pinch({200, 400}, {600, 400});
    EXPECT_EQ(Frames(), "fingers ");
    input.finger(Input::Finger::Up, 7, {100, 100});
    input.release();
    Frames();
    input.turnWheel(0.1f);
    EXPECT_EQ(Frames(), "scale1.0 ");
}
