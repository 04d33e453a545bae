#include "engine/ui/glide.h"

#include <gtest/gtest.h>

using eng::ui::Glide;

static Glide page(float at = 0) {
    Glide glide;
    glide.resize(1000, 5000);
    glide.put(at);
    return glide;
}

static void flick(Glide& glide, float perFrame, int frames, float step = 1 / 60.f) {
    glide.hold();
    for (int i = 0; i < frames; i++) {
        glide.pull(perFrame);
        glide.step(step);
    }
}

static int rest(Glide& glide, float step = 1 / 60.f) {
    int frames = 0;
    while (glide.moving() && frames < 1000) {
        glide.step(step);
        frames++;
    }
    return frames;
}

TEST(Glide, runsOnAfterAFlickAndRestsAfterAHeldFinger) {
    auto flung = page();
    flick(flung, 40, 5);
    EXPECT_FLOAT_EQ(flung.at, 200);
    float landing = flung.landing();
    flung.letGo();
    rest(flung);
    EXPECT_NEAR(flung.at, landing, 1);
    EXPECT_GT(flung.at, 900);

    auto held = page();
    flick(held, 40, 5);
    for (int i = 0; i < 12; i++) held.step(1 / 60.f);
    held.letGo();
    rest(held);
    EXPECT_NEAR(held.at, 200, 3);
}

TEST(Glide, resistsBeyondItsEndsAndSpringsBack) {
    auto glide = page(4000);
    flick(glide, 100, 20);
    EXPECT_GT(glide.at, 4300);
    EXPECT_LT(glide.at, 5000);
    float pulled = glide.at;
    glide.hold();  // caught again: it doesn't jump
    glide.pull(0);
    EXPECT_NEAR(glide.at, pulled, 1);
    glide.letGo();
    EXPECT_LT(rest(glide), 60);
    EXPECT_EQ(glide.at, 4000);

    auto fast = page(3900);
    flick(fast, 60, 1);
    fast.letGo();
    float farthest = 0;
    while (fast.moving()) {
        fast.step(1 / 60.f);
        farthest = std::max(farthest, fast.at);
    }
    EXPECT_GT(farthest, 4010);
    EXPECT_EQ(fast.at, 4000);
}

TEST(Glide, restsExactlyWhereItIsTold) {
    for (float target : {0.f, 800.f, 1400.f, 4000.f, 9000.f}) {
        auto glide = page(500);
        flick(glide, 30, 5);
        glide.letGo(target);
        rest(glide);
        EXPECT_NEAR(glide.at, std::min(target, 4000.f), .01f);
        glide.moveTo(2000);
        EXPECT_EQ(glide.target(), 2000);
        EXPECT_LT(rest(glide), 50);
        EXPECT_EQ(glide.at, 2000);
    }
}

TEST(Glide, takesTheSameWayAtAnyFrameRate) {
    auto slow = page(), fast = page();
    slow.moveTo(3000);
    fast.moveTo(3000);
    for (int i = 0; i < 3; i++) slow.step(1 / 30.f);
    for (int i = 0; i < 12; i++) fast.step(1 / 120.f);
    EXPECT_NEAR(slow.at, fast.at, .5f);
}

TEST(Glide, staysInsideWhenItsContentShrinks) {
    auto glide = page(4000);
    glide.resize(1000, 1500);
    EXPECT_EQ(glide.at, 500);
    glide.resize(1000, 300);
    EXPECT_EQ(glide.at, 0);
}
