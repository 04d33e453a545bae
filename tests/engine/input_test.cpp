#include "engine/device/input.h"

#include <gtest/gtest.h>

using namespace eng;

namespace {

struct InputTest : testing::Test {
    App app{{.scene = ""}};
    Input& input = ins<Input>();

    // What the pointer does in the next frame: "+" pressed, "=" held, "-" released.
    std::string frame() {
        app.step();
        return std::string(input.pressed ? "+" : "") + (input.held ? "=" : "") + (input.released ? "-" : "");
    }
};

TEST_F(InputTest, ADragIsSeenFrameByFrame) {
    input.press({10, 20});
    EXPECT_EQ(frame(), "+=");
    EXPECT_EQ(frame(), "=");
    input.move({30, 20});
    EXPECT_EQ(frame(), "=");
    EXPECT_EQ(input.at, (Vec2{30, 20}));
    EXPECT_TRUE(input.touches[0].moved);
    input.release();
    EXPECT_EQ(frame(), "-");
    EXPECT_EQ(input.at, (Vec2{30, 20}));
    EXPECT_EQ(frame(), "");
    EXPECT_TRUE(input.touches.empty());
}

TEST_F(InputTest, NoClickIsLostInASlowFrame) {
    for (int clicks : {1, 2}) {
        input.press({float(clicks), 0});
        input.release();
    }
    EXPECT_EQ(frame(), "+-");
    EXPECT_EQ(input.at.x, 1);
    EXPECT_EQ(frame(), "+-");
    EXPECT_EQ(input.at.x, 2);
}

TEST_F(InputTest, AQuickDragBeginsAndEndsWhereTheFingerDid) {
    input.press({10, 20});
    input.move({10, 90});
    input.finger(Input::Finger::Up, 0, {10, 95});
    input.move({50, 50});  // on to the next thing
    input.press({50, 50});
    EXPECT_EQ(frame(), "+=");
    EXPECT_EQ(input.at, (Vec2{10, 20}));
    EXPECT_EQ(frame(), "-") << "the next press would hide that this one has ended";
    EXPECT_EQ(input.at, (Vec2{10, 95}));
    EXPECT_EQ(frame(), "+=");
    EXPECT_EQ(input.at, (Vec2{50, 50}));
}

TEST_F(InputTest, ThePointerNeverJumpsToAnotherFinger) {
    input.pinch({10, 10}, {50, 50});
    EXPECT_EQ(frame(), "+=");
    EXPECT_EQ(input.touches.size(), 2u);
    input.pinch({10, 10}, {60, 60});
    EXPECT_EQ(frame(), "=");
    EXPECT_EQ(input.at, (Vec2{10, 10}));
    EXPECT_TRUE(input.touches[1].moved && !input.touches[0].moved);

    input.finger(Input::Finger::Up, 1, {10, 10});
    EXPECT_EQ(frame(), "-");
    input.finger(Input::Finger::Down, 5, {0, 0});
    EXPECT_EQ(frame(), "");  // the second finger is still down
    input.release();
    input.finger(Input::Finger::Up, 5, {0, 0});
    EXPECT_EQ(frame(), "");
    input.press({7, 7});
    EXPECT_EQ(frame(), "+=");
}

TEST_F(InputTest, WheelKeysAndLettersLastOneFrame) {
    input.turnWheel(.1f);
    input.turnWheel(.1f);
    input.type("ж\b");
    input.key("F1", true);
    frame();
    EXPECT_FLOAT_EQ(input.wheel, .2f);
    EXPECT_EQ(input.typed, "ж\b");
    EXPECT_TRUE(input.keyPressed("F1") && input.keyHeld("F1"));
    frame();
    EXPECT_EQ(input.wheel, 0);
    EXPECT_EQ(input.typed, "");
    EXPECT_TRUE(!input.keyPressed("F1") && input.keyHeld("F1"));
    input.key("F1", false);
    EXPECT_FALSE(input.keyHeld("F1"));
}

}
