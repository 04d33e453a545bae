#include "engine/device/device.h"
#include "engine/device/input.h"

#include <gtest/gtest.h>
#include <SDL.h>

using namespace eng;

namespace {

// A window that nobody sees: the system's own driver for machines without a display.
struct ScreenTest : testing::Test {
    ScreenTest() { SDL_setenv("SDL_VIDEODRIVER", "dummy", 1); }

    static void push(SDL_Event event) { SDL_PushEvent(&event); }
    static SDL_Event mouse(Uint32 type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        event.button = {type, 0, 1, 0, SDL_BUTTON_LEFT, Uint8(type == SDL_MOUSEBUTTONDOWN), 1, 0, x, y};
        return event;
    }
    static SDL_Event touch(Uint32 type, SDL_FingerID finger, float x, float y) {
        SDL_Event event{};
        event.tfinger = {type, 0, 1, finger, x, y, 0, 0, 1, 1};
        return event;
    }
};

TEST_F(ScreenTest, MouseAndFingersReachTheGameInItsOwnPixels) {
    App app({.window = true, .width = 200, .height = 400, .scene = ""});
    app.step();
    EXPECT_EQ(ins<Device>().screen.y, 400);
    auto& input = ins<Input>();

    push(mouse(SDL_MOUSEBUTTONDOWN, 20, 100));
    app.step();
    EXPECT_TRUE(input.pressed);
    EXPECT_EQ(input.at, (Vec2{20, 300}));
    push(mouse(SDL_MOUSEBUTTONUP, 20, 100));
    app.step();

    push(touch(SDL_FINGERDOWN, 7'000'000'001, .5f, .25f));
    push(touch(SDL_FINGERDOWN, 7'000'000'002, .1f, .1f));
    app.step();
    ASSERT_EQ(input.touches.size(), 2u);
    EXPECT_EQ(input.at, (Vec2{100, 300}));
    push(touch(SDL_FINGERUP, 7'000'000'001, .5f, .25f));
    app.step();
    EXPECT_TRUE(input.released);
    EXPECT_EQ(input.touches.size(), 1u);
}

TEST_F(ScreenTest, WhatWasCopiedElsewhereIsPastedIntoAText) {
    App app({.window = true, .width = 200, .height = 400, .scene = ""});
    app.step();
    SDL_SetClipboardText("PIP-\t2027\r\n");
    SDL_Event paste{};
    paste.type = SDL_KEYDOWN;
    paste.key.keysym = {SDL_SCANCODE_V, SDLK_v, KMOD_LCTRL, 0};
    for (const bool writes : {false, true}) {
        ins<Input>().showKeyboard(writes);
        push(paste);
        app.step();
        EXPECT_EQ(ins<Input>().typed, writes ? "PIP-2027" : "");
    }
}

TEST_F(ScreenTest, AHiddenGameStandsStill) {
    App app({.window = true, .width = 200, .height = 400, .scene = ""});
    app.step();
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    for (const bool hides : {true, false}) {
        event.window.event = hides ? SDL_WINDOWEVENT_MINIMIZED : SDL_WINDOWEVENT_RESTORED;
        push(event);
        app.step(.05f);
        const double before = ins<Time>().now, real = ins<Time>().realNow;
        app.step(.05f);
        EXPECT_EQ(ins<Time>().now > before, !hides);
        EXPECT_GT(ins<Time>().realNow, real) << "the server's clock goes on";
    }
}

TEST_F(ScreenTest, ClosingTheWindowEndsTheGame) {
    App app({.window = true, .realClock = true, .width = 200, .height = 400, .scene = ""});
    SDL_Event close{};
    close.type = SDL_QUIT;
    app.post([close] { push(close); });
    EXPECT_EQ(app.run(), 0);
}

}
