#include "engine/app.h"
#include "engine/draw/mosaic.h"
#include "engine/draw/paint.h"

#include <gtest/gtest.h>

namespace eng {
namespace {

// Boxes, words and round openings in all sizes. One of them moves from frame to frame.
struct MosaicTest : testing::Test {
    struct Thing {
        Rect place;
        Box look;
        std::string word;
        float turn{};
    };

    MosaicTest() {
        mosaic.isLive = false;  // all of it is there in the first frame, however busy the machine is
        Random random;
        const auto colour = [&](bool isClear) {
            return Colour{random.real(0, 1), random.real(0, 1), random.real(0, 1), isClear ? random.real(0, 1) : 1};
        };
        for (int i = 0; i < 60; i++) {
            const float wide = random.real(5, i % 4 ? 120 : 500), high = random.real(5, i % 4 ? 120 : 500);
            things.push_back({{random.real(-50, 400), random.real(-50, 500), wide, high},
                              {.fill = colour(i % 3), .bottom = colour(i % 3), .sideways = i % 5 == 0},
                              i % 6 ? "" : "Leek",
                              i % 7 ? 0 : random.real(0, 360)});
            if (i % 2) things.back().look.radius = random.real(0, 60), things.back().look.lineWidth = 4;
            if (i % 8 == 1) things.back().look.shadow = {0, 0, 0, .5f}, things.back().look.blur = 20;
        }
    }
    void paint() {
        painter.box({0, 0, 400, 500}, {.fill = {0, 0, 0, 1}});
        for (const Thing& t : things) {
            const auto before = painter.state;
            painter.state.transform = Transform::move({t.place.x, t.place.y}) * Transform::turn(t.turn);
            if (t.look.blur > 0) painter.clip({0, 0, t.place.width, t.place.height}, 30);
            painter.box({0, 0, t.place.width, t.place.height}, t.look);
            painter.text(t.word, {}, {.size = 40, .outline = {0, 0, 0, 1}, .outlineWidth = 4});
            painter.state = before;
        }
    }
    long changedPixels() {
        painter.drawTo(mosaic, [this] { paint(); });
        long sum = 0;
        for (const Area& area : mosaic.finish()) sum += long(area.width) * area.height;
        return sum;
    }
    int largestDifference() {
        const Image whole = painter.draw(mosaic.size, [this] { paint(); });
        int most = 0;
        for (std::size_t i = 0; i < whole.argb.size(); i++)
            for (const int shift : {0, 8, 16})
                most = std::max(
                    most, std::abs(int(whole.argb[i] >> shift & 255) - int(mosaic.pixels().argb[i] >> shift & 255)));
        return most;
    }

    App app{{.scene = ""}};
    Painter& painter = ins<Painter>();
    Mosaic mosaic{{400, 500}};
    std::vector<Thing> things;
};

TEST_F(MosaicTest, ShowsWhatAWholeDrawingWouldShowAndDrawsOnlyWhatHasChanged) {
    EXPECT_EQ(changedPixels(), 400 * 500);
    EXPECT_LE(largestDifference(), 2);
    EXPECT_EQ(changedPixels(), 0);
    for (int i = 0; i < 60; i++) {
        Thing& moved = things[std::size_t(i)];
        moved.place.x += 13, moved.place.y -= 7;
        if (i % 10 == 9) ins<Atlas>().tidy(20'000);  // most pictures lie elsewhere now, or must be made anew
        changedPixels();
        ASSERT_LE(largestDifference(), 2) << "after thing " << i << " has moved";
    }

    things.push_back({{100, 100, 10, 10}, {.fill = {1, 1, 1, 1}}, "", 0});
    EXPECT_EQ(changedPixels(), 64 * 64);
    things.push_back({{0, 0, 400, 500}, {.fill = {1, 1, 1, 1}}, "", 0});
    changedPixels();
    things.front().place.x += 50;
    EXPECT_EQ(changedPixels(), 0) << "nobody sees what moves below";
}

TEST_F(MosaicTest, WhatWasKeptIsForgottenWithItsPicture) {
    constexpr int side = 64;
    Sheet sheet({side, side});
    const auto paintSheet = [&](std::uint32_t colour) {
        std::fill_n(sheet.argb, side * side, colour);
        sheet.changed = {0, 0, side, side};
    };
    const auto show = [&](int from, float moved) {
        const auto add = [&](float x, float y, float wide) {
            mosaic.add({{x, y}, {wide, 0}, {0, wide}, &sheet, {0, 0, wide, wide}}, {{0, 0, 400, 500}});
        };
        for (int i = 0; i < 3; i++) add(float(from), 0, side);
        add(moved, 40, 8);
        mosaic.finish();
    };
    paintSheet(0xFFFF0000);
    for (int i = 0; i < 3; i++) show(0, float(i));
    paintSheet(0xFF00FF00);
    show(2 * side, 200);  // the new picture is seen elsewhere first
    show(0, 9);
    EXPECT_EQ(mosaic.pixels().row(10)[10], 0xFF00FF00);
}

}
}
