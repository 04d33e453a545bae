#include "engine/app.h"
#include "engine/draw/art.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"

#include <gtest/gtest.h>
#include <set>

namespace eng {
namespace {

struct PaintTest : testing::Test {
    App app{{.scene = ""}};
    Painter& painter = ins<Painter>();

    Image drawn(Int2 size, const std::function<void()>& draw) { return painter.draw(size, draw); }
    void drawLargeLetters() {
        for (char c = '!'; c <= '~'; c++)
            for (const float size : {84.f, 116.f, 160.f})
                painter.text({&c, 1}, {0, 0}, {.size = size, .outline = {0, 0, 0, 1}, .outlineWidth = size / 8});
    }
};

struct Counter : Target {
    using Target::Target;
    void add(const Quad&, const Opening&) override { quads++; }
    int quads{};
};

std::uint32_t at(const Image& image, int x, int y) { return image.argb[std::size_t(y) * image.size.x + x]; }
bool near(std::uint32_t a, std::uint32_t b, int most = 6) {
    for (int shift : {0, 8, 16, 24})
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > most) return false;
    return true;
}
#define EXPECT_NEAR_COLOUR(a, b) EXPECT_TRUE(near(a, b)) << std::hex << (a) << " is not " << (b)

TEST_F(PaintTest, BoxHasRoundCornersAGradientAndAnOutline) {
    const Image image = drawn({100, 100}, [&] {
        painter.box({10, 10, 80, 80}, {.fill = {1, 0, 0, 1}, .bottom = Colour{0, 0, 1, 1}, .radius = 20});
        painter.box({10, 10, 80, 80}, {.radius = 20, .line = {0, 1, 0, 1}, .lineWidth = 4});
    });
    EXPECT_EQ(at(image, 5, 50), 0u);
    EXPECT_EQ(at(image, 11, 11), 0u);
    EXPECT_NEAR_COLOUR(at(image, 11, 50), 0xFF00FF00);
    EXPECT_NEAR_COLOUR(at(image, 50, 50), 0xFF7F0080);
    EXPECT_GT(at(image, 50, 20) >> 16 & 255, 200u);
    EXPECT_GT(at(image, 50, 80) & 255, 200u);
}

TEST_F(PaintTest, TransformAlphaAndClipHoldForAllThatFollows) {
    const Image image = drawn({100, 100}, [&] {
        painter.box({0, 0, 100, 100}, {.fill = {0, 0, 0, 1}});
        painter.state.transform = Transform::move({50, 50}) * Transform::turn(90) * Transform::scale({2, 2});
        painter.state.alpha = .5f;
        painter.clip({0, -10, 20, 10});  // turned: 40 pixels down, 20 to the right
        painter.box({-20, -20, 40, 40}, {.fill = {1, 1, 1, 1}});
    });
    EXPECT_NEAR_COLOUR(at(image, 60, 70), 0xFF808080);
    EXPECT_EQ(at(image, 45, 70), 0xFF000000);
    EXPECT_EQ(at(image, 75, 70), 0xFF000000);
    EXPECT_EQ(at(image, 60, 45), 0xFF000000);
}

// Far more than one frame has time for: large letters and outlines that nobody has drawn before.
TEST_F(PaintTest, WhatTakesLongIsShownLaterAndAPictureInMemoryIsWhole) {
    const auto quads = [&](bool isLive) {
        Counter target({1080, 1920}, isLive);
        painter.drawTo(target, [&] { drawLargeLetters(); });
        return target.quads;
    };
    constexpr int all = ('~' - '!' + 1) * 3 * 2;
    const int first = quads(true);
    EXPECT_GT(first, 0);
    EXPECT_LT(first, all);
    for (int frame = 0; frame < 1000 && quads(true) < all; frame++) continue;
    EXPECT_EQ(quads(true), all);

    ins<Gallery>().tidy();
    ins<Atlas>().tidy(0);
    EXPECT_EQ(quads(false), all);

    ins<Atlas>().tidy(0);
    painter.takeTime();
    EXPECT_EQ(quads(true), all);
    ins<Atlas>().tidy(0);
    EXPECT_LT(quads(true), all) << "one frame has taken its time, not the next";
}

// A window that opens grows from frame to frame, and each of them wants new letters.
TEST_F(PaintTest, WhatGrowsIsSeenAllTheTime) {
    Pixels leaf({90, 90});
    std::fill_n(leaf.row(0), 90 * 90, 0xFF00FF00u);
    Picture picture;
    picture.art = std::make_shared<Art>(Art{.image = std::make_shared<Sizes>(std::move(leaf)), .drawn = true});
    for (const float size : {30.f, 33.f, 36.f, 84.f, 100.f}) {
        const bool isNew = size == 30 || size == 84;
        if (isNew) painter.takeTime();
        Counter target({1080, 1920}, true);
        painter.drawTo(target, [&] {
            if (!isNew) drawLargeLetters();  // no time is left
            target.quads = 0;
            painter.text("Leek", {0, 0}, {.size = size, .outline = {0, 0, 0, 1}, .outlineWidth = size / 10});
            painter.picture(picture, {0, 0, size, size});
        });
        EXPECT_EQ(target.quads, 4 + 4 + 1) << size;
    }
}

// The corners of a large one meet in the middle, and that may be the middle of a pixel.
TEST_F(PaintTest, ALargeRoundBoxHasNoGap) {
    for (int side = 501; side < 530; side += 2) {
        const float length = float(side);
        const Image image = drawn({side, side}, [&] {
            painter.box({0, 0, length, length}, {.fill = {1, 1, 1, 1}, .radius = length});
        });
        for (int i = 10; i < side - 10; i++)
            for (const auto& [x, y] : {std::pair{i, side / 2}, {side / 2, i}})
                ASSERT_EQ(at(image, x, y), 0xFFFFFFFF) << x << "," << y << " of " << side;
    }
}

// A card that turns over is thinner than a pixel for a frame.
TEST_F(PaintTest, AThinPictureShowsNothingOfItsNeighbours) {
    const auto filled = [](std::uint32_t colour) {
        Pixels p({150, 150});
        std::fill_n(p.row(0), 150 * 150, colour);
        return ins<Atlas>().add(p);
    };
    const PatchPtr other = filled(0xFFFF0000), card = filled(0xFF00FF00);
    Raster raster({20, 100});
    for (int i = 0; i < 20; i++)
        raster.add({{10.499f + float(i) * 1e-4f, float(i) * 5}, {.1f, 0}, {0, 5}, card->sheet, card->area},
                   {{0, 0, 20, 100}});
    const std::set<std::uint32_t> seen(raster.pixels.argb.begin(), raster.pixels.argb.end());
    EXPECT_EQ(seen, (std::set{0u, 0xFF00FF00u}));
}

TEST_F(PaintTest, ABroadPictureLiesInTheMiddleOfItsPlaceOrStandsAtItsBottom) {
    Pixels broad({40, 20});
    std::fill_n(broad.row(0), 40 * 20, 0xFFFF0000u);
    Picture picture;
    picture.art = std::make_shared<Art>(Art{.image = std::make_shared<Sizes>(std::move(broad)), .drawn = true});
    for (const bool stands : {false, true}) {
        const Image image = drawn({40, 40}, [&] { painter.picture(picture, {0, 0, 40, 40}, {}, stands); });
        EXPECT_EQ(at(image, 20, 12) != 0, !stands);
        EXPECT_EQ(at(image, 20, 37) != 0, stands);
    }
}

TEST_F(PaintTest, TransformTurnsBack) {
    const Transform t = Transform::move({3, 4}) * Transform::turn(30) * Transform::scale({2, -1});
    const Vec2 there = t({5, 6}), back = t.inverse()(there);
    EXPECT_NEAR(back.x, 5, 1e-4);
    EXPECT_NEAR(back.y, 6, 1e-4);
}

TEST_F(PaintTest, TextIsMeasuredAndWrapped) {
    const TextStyle style{.size = 40};
    EXPECT_NEAR(painter.width("WWWW", style), 4 * painter.width("W", style), .01f);
    EXPECT_NEAR(painter.width("Ab", {.size = 80}), 2 * painter.width("Ab", style), .01f);

    const float room = painter.width("three words", style) + 1;
    const auto lines = painter.wrap("three words here\n\nlong", style, room);
    EXPECT_EQ(lines, (std::vector<std::string_view>{"three words", "here", "", "long"}));
    EXPECT_EQ(painter.wrap("你好。世界", style, 85), (std::vector<std::string_view>{"你", "好。", "世界"}));
    EXPECT_EQ(painter.wrap("WWWW", style, 1), (std::vector<std::string_view>{"W", "W", "W", "W"}));
    EXPECT_EQ(painter.fit("words", style, 30, true), 0u);
    EXPECT_EQ(painter.wrap("", style, 100).size(), 1u);
}

TEST_F(PaintTest, LinesBreakWhereTheLanguageAllowsIt) {
    const char* cases[] = {
        "three |words |here",
        "a |Carrot-|Ranger |with |-25% |of |it",
        "你|好，|世|界！",
        "他|说：|“快|跑！”|然|后|（真|的）|跑|了……",
        "《胡|萝|卜》|很|好|吃",
        "伤害|+25%，|第3关|打|5次",
        "ฉัน|รัก|ผัก |มาก ๆ",
        "ร้าน|ค้า|ของ|ชาว|สวน |+25% |นะ",
        "เร็ว ๆ |ต่าง ๆ",
        "เพิ่ม|ดาเมจ|ต้นหอมจอมทวน",
        "Cửa hàng |của |làng",
        "英雄|守|围墙",
        "ของ|ใหม่|ใน |6 ชม. |30 นาที",
    };
    const TextStyle style{.size = 40};
    for (const std::string marked : cases) {
        std::string text = marked, found;
        std::erase(text, '|');
        std::set<std::size_t> ends;
        for (float room = 0; room < painter.width(text, style); room += 2)
            ends.insert(painter.fit(text, style, room, true));
        for (std::size_t i = 0; i < text.size(); i++) {
            if (i && ends.contains(i)) found += '|';
            found += text[i];
        }
        EXPECT_EQ(found, marked);
    }
}

TEST_F(PaintTest, TextBeginsWhereItShall) {
    const Image image = drawn({200, 60}, [&] { painter.text("||", {10, 5}, {.size = 40, .colour = {1, 1, 0, 1}}); });
    int inked = 0;
    for (int x = 0; x < 200; x++) inked += at(image, x, 30) != 0;
    EXPECT_GT(inked, 4);
    EXPECT_EQ(at(image, 8, 30), 0u);
}

}
}
