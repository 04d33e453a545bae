#include "engine/app.h"
#include "engine/draw/atlas.h"
#include "engine/draw/paint.h"
#include "engine/draw/roundcut.h"

#include <gtest/gtest.h>
#include <set>

using namespace eng;

namespace {

Pixels filled(int side, std::uint32_t colour) {
    Pixels p({side, side});
    std::ranges::fill(p.argb, colour);
    return p;
}

std::uint32_t middle(const Patch& patch) {
    const Rect& a = patch.area;
    return patch.sheet->row(int(a.y + a.height / 2))[int(a.x + a.width / 2)];
}

TEST(Atlas, ForgetsWhatWasNotDrawnForLongAndKeepsTheRestWhole) {
    Atlas atlas;
    std::vector<PatchPtr> pictures;
    for (int i = 0; i < 40; i++) pictures.push_back(atlas.add(filled(400 + i % 7 * 30, 0xFF000000 + i)));
    const std::size_t before = atlas.bytes();
    for (int i = 0; i < 40; i += 8) EXPECT_TRUE(atlas.has(pictures[std::size_t(i)]));

    atlas.tidy(6 << 20);
    EXPECT_LT(atlas.bytes(), before);
    for (int i = 0; i < 40; i += 8) {
        ASSERT_TRUE(atlas.has(pictures[std::size_t(i)]));
        EXPECT_EQ(middle(*pictures[std::size_t(i)]), 0xFF000000 + std::uint32_t(i));
    }
    EXPECT_FALSE(atlas.has(pictures[1]));

    pictures.clear();
    atlas.tidy();
    EXPECT_EQ(atlas.bytes(), 0u);
}

// While frames are shown, none of them waits until all pictures have moved.
TEST(Atlas, ShrinksByOneSheetAFrame) {
    Atlas atlas;
    std::vector<PatchPtr> pictures;
    for (int i = 0; i < 300; i++) pictures.push_back(atlas.add(filled(230, 0xFF000000 + i)));  // 64 on a sheet
    for (int i = 0; i < 300; i += 5) EXPECT_TRUE(atlas.has(pictures[std::size_t(i)]));

    constexpr std::size_t limit = 64 << 20;
    for (int frame = 0; frame < 10; frame++) {
        std::set<const Sheet*> left;
        std::vector<const Sheet*> before;
        for (auto& picture : pictures) before.push_back(picture->sheet);
        EXPECT_EQ(atlas.shrink(limit), frame == 0);
        for (std::size_t i = 0; i < pictures.size(); i++)
            if (pictures[i]->sheet && pictures[i]->sheet != before[i]) left.insert(before[i]);
        EXPECT_LE(left.size(), 1u);
    }
    EXPECT_LE(atlas.bytes(), limit * 3 / 4) << "the next window would cost pictures again";
    for (int i = 0; i < 300; i += 5) {
        ASSERT_TRUE(atlas.has(pictures[std::size_t(i)]));
        EXPECT_EQ(middle(*pictures[std::size_t(i)]), 0xFF000000 + std::uint32_t(i));
    }
}

// A graphics processor gets the same picture as the one drawn in memory: the parts cover the round area, no more.
TEST(RoundCut, LeavesWhatLiesWithinTheCorners) {
    const Opening round{{0, 0, 200, 200}, {20, 20, 160, 100}, 40};
    const Quad quad{{20, 20}, {160, 0}, {0, 100}, nullptr, {}};
    ASSERT_TRUE(meetsCorners(quad, round));
    EXPECT_FALSE(meetsCorners({{70, 70}, {20, 0}, {0, 20}, nullptr, {}}, round));

    float covered = 0;
    const std::vector<Corner> whole{{{20, 20}, {}, {1, 1, 1, 1}},
                                    {{180, 20}, {}, {1, 1, 1, 1}},
                                    {{180, 120}, {}, {1, 1, 1, 1}},
                                    {{20, 120}, {}, {1, 1, 1, 1}}};
    cutRound(whole, round, [&](std::span<const Corner> part) {
        for (std::size_t i = 2; i < part.size(); i++) {
            const Vec2 a = part[i - 1].at - part[0].at, b = part[i].at - part[0].at;
            const float alpha = (part[0].colour[3] + part[i - 1].colour[3] + part[i].colour[3]) / 3;
            covered += std::abs(a.x * b.y - a.y * b.x) / 2 * alpha;
        }
    });
    EXPECT_NEAR(covered, 160 * 100 - (4 - 3.1416f) * 40 * 40, 40);
}

TEST(RoundCut, PaintedInMemoryItIsTheSame) {
    App app{{.scene = ""}};
    Painter& painter = ins<Painter>();
    const Image image = painter.draw({100, 100}, [&] {
        painter.clip({10, 10, 80, 80}, 30);
        painter.box({0, 0, 100, 100}, {.fill = {1, 0, 0, 1}, .bottom = Colour{0, 0, 1, 1}, .sideways = true});
    });
    const auto at = [&](int x, int y) { return image.argb[std::size_t(y * 100 + x)]; };
    EXPECT_EQ(at(12, 12), 0u);
    EXPECT_EQ(at(87, 87), 0u);
    EXPECT_EQ(at(50, 8), 0u);
    EXPECT_EQ(at(50, 11) >> 24, 255u);
    EXPECT_GT(at(14, 50) >> 16 & 255, 200u);
    EXPECT_GT(at(86, 50) & 255, 200u);
}

TEST(Boxes, TheTipOfASpeechBubbleReachesItsPoint) {
    App app{{.scene = ""}};
    Painter& painter = ins<Painter>();
    const Image image = painter.draw({200, 200}, [&] {
        painter.box({20, 20, 160, 80},
                    {.fill = {1, 1, 1, 1}, .radius = 20, .line = {1, 0, 0, 1}, .lineWidth = 6, .tip = Vec2{80, 130}});
    });
    const auto at = [&](int x, int y) { return image.argb[std::size_t(y * 200 + x)]; };
    EXPECT_EQ(at(100, 97), 0xFFFFFFFF);  // it opens into the box: no outline between them
    EXPECT_EQ(at(60, 97), 0xFFFF0000);
    EXPECT_EQ(at(100, 135) >> 24, 255u);
    EXPECT_EQ(at(100, 155), 0u);
    EXPECT_EQ(at(60, 120), 0u);
}

}
