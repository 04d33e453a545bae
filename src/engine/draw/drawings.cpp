#include "engine/draw/drawings.h"

#include "engine/assets.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"

#include <cmath>

namespace eng {
namespace {

constexpr int side = 320;

void spot(Painter& painter, Vec2 middle, float wide, Colour colour) {
    painter.box({middle.x - wide / 2, middle.y - wide / 2, wide, wide}, {.fill = colour, .radius = wide / 2});
}

// A leaf that grows from its root over a bend to its tip: widest in its upper half, with a pale rib.
struct Leaf {
    Vec2 root, bend, tip;
    float width;
    Colour dark, light;
};

void draw(Painter& painter, const Leaf& leaf) {
    constexpr int parts = 45;
    const auto along = [&](float t) {
        return leaf.root * ((1 - t) * (1 - t)) + leaf.bend * (2 * t * (1 - t)) + leaf.tip * (t * t);
    };
    const auto widthAt = [&](float t) {
        const float end = std::clamp((t - .55f) / .45f, 0.f, 1.f);
        return leaf.width * (.62f + .38f * std::min(t / .5f, 1.f)) * std::sqrt(1 - end * end * .96f);
    };
    for (int i = 0; i <= parts; i++) spot(painter, along(float(i) / parts), widthAt(float(i) / parts), leaf.dark);
    for (int i = 0; i <= parts; i++) {  // the side in the light
        const float t = float(i) / parts, width = widthAt(t);
        spot(painter, along(t) - Vec2{width * .13f, 0}, width * .62f, leaf.light);
    }
    for (int i = 0; i < parts * 3 / 4; i++)
        painter.line(along(float(i) / parts), along(float(i + 1) / parts), leaf.width * .07f, {.86f, .95f, .68f, .8f});
}

// A white stalk below green leaves that fan out.
void leek(Painter& painter) {
    const Colour deep{.13f, .4f, .2f, 1}, green{.24f, .56f, .25f, 1}, fresh{.42f, .7f, .28f, 1},
        pale{.6f, .81f, .38f, 1};
    for (const float x : {-26.f, -13.f, 0.f, 13.f, 26.f})  // its roots
        painter.line({160 + x * .8f, 292}, {160 + x * 1.2f, 312 - std::abs(x) * .3f}, 5, {.78f, .66f, .46f, 1});
    const Vec2 root{160, 150};
    draw(painter, {root + Vec2{-14, 0}, {100, 56}, {46, 84}, 44, deep, green});
    draw(painter, {root + Vec2{14, 0}, {220, 56}, {274, 84}, 44, deep, green});
    draw(painter, {root + Vec2{-10, 0}, {130, 56}, {104, 18}, 50, deep, green});
    draw(painter, {root + Vec2{10, 0}, {190, 56}, {216, 18}, 50, deep, green});
    draw(painter, {root, {160, 80}, {162, 6}, 54, green, fresh});

    painter.box({106, 128, 108, 174}, {.fill = pale, .bottom = Colour{1, 1, .95f, 1}, .radius = 40});
    painter.box({106, 112, 108, 90}, {.fill = fresh, .bottom = Colour{.72f, .87f, .5f, 1}, .radius = 40});
    painter.box({106, 160, 108, 142}, {.fill = {.76f, .89f, .56f, 1}, .bottom = Colour{1, 1, .95f, 1}, .radius = 26});
    for (const float x : {136.f, 190.f}) painter.line({x, 200}, {x, 286}, 4, {.78f, .86f, .62f, .7f});
    painter.box({116, 170, 12, 110}, {.fill = {1, 1, 1, .7f}, .radius = 6});
}

// An open sack of dark compost, in which something grows already.
void sack(Painter& painter) {
    const Colour dark{.22f, .12f, .06f, 1}, earth{.38f, .23f, .12f, 1}, light{.52f, .34f, .2f, 1};
    const Colour green{.3f, .6f, .22f, 1}, fresh{.55f, .82f, .32f, 1};
    const Colour cloth{.9f, .74f, .48f, 1}, fold{.7f, .5f, .28f, 1}, seam{.55f, .37f, .19f, 1};
    draw(painter, {{158, 92}, {146, 44}, {88, 26}, 40, green, fresh});
    draw(painter, {{162, 92}, {176, 40}, {230, 20}, 44, green, fresh});
    for (const Vec2 crumb : {Vec2{92, 128}, {228, 128}, {126, 112}, {194, 112}, {160, 106}}) {
        spot(painter, crumb, 84, dark);
        spot(painter, crumb - Vec2{4, 8}, 62, earth);
        spot(painter, crumb - Vec2{12, 16}, 18, light);
    }
    painter.box({44, 150, 232, 158}, {.fill = cloth, .bottom = fold, .radius = 54});
    painter.box({58, 140, 204, 90}, {.fill = cloth, .radius = 20});
    painter.box({34, 124, 252, 46}, {.fill = {1, .88f, .64f, 1}, .bottom = cloth, .radius = 23});
    for (const float x : {78.f, 242.f}) painter.line({x, 182}, {x + (160 - x) * .12f, 270}, 6, fold);
    draw(painter, {{134, 268}, {140, 214}, {194, 196}, 46, seam, fold});  // printed on it
}

// A large key with a round bow, of gold, silver or green wood.
void key(Painter& painter, Colour dark, Colour metal, Colour shine) {
    const auto bar = [&](Vec2 from, Vec2 to, float wide, Colour colour) {
        painter.line(from, to, wide, colour);
        spot(painter, from, wide, colour);
        spot(painter, to, wide, colour);
    };
    bar({140, 140}, {278, 278}, 44, dark);
    bar({222, 222}, {264, 180}, 40, dark);
    bar({268, 268}, {304, 232}, 40, dark);
    painter.box({12, 12, 168, 168}, {.radius = 84, .line = dark, .lineWidth = 50});
    bar({140, 140}, {276, 276}, 28, metal);
    bar({222, 222}, {262, 182}, 24, metal);
    bar({268, 268}, {302, 234}, 24, metal);
    painter.box({20, 20, 152, 152}, {.radius = 76, .line = metal, .lineWidth = 34});
    painter.box({27, 27, 138, 138}, {.radius = 69, .line = shine, .lineWidth = 9});
    bar({158, 150}, {270, 262}, 7, shine);
}

// A rat whose crown is cheese.
void king(Painter& painter) {
    painter.picture(*load<Picture>("rat"), {0, 40, 320, 280});
    const auto before = painter.state;
    painter.state.transform = painter.state.transform * Transform::move({92, 62}) * Transform::turn(-8);
    painter.picture(*load<Picture>("cheese"), {-60, -60, 120, 120});
    painter.state = before;
}

// A market stall: a striped awning over its counter.
void stall(Painter& painter) {
    const Colour ink{.27f, .14f, .06f, 1}, post{.72f, .46f, .25f, 1}, wood{.85f, .6f, .35f, 1},
        plank{.56f, .33f, .16f, 1};
    const Colour red{.91f, .31f, .24f, 1}, cream{1, .97f, .89f, 1};
    painter.box({44, 90, 232, 140}, {.fill = {.35f, .19f, .09f, 1}});
    for (const float x : {34.f, 262.f})
        painter.box({x, 90, 24, 216}, {.fill = post, .radius = 6, .line = ink, .lineWidth = 5});
    spot(painter, {104, 196}, 62, {.93f, .28f, .2f, 1});
    spot(painter, {160, 192}, 68, {1, .74f, .2f, 1});
    spot(painter, {216, 196}, 62, {.48f, .75f, .28f, 1});
    painter.box({18, 204, 284, 102}, {.fill = wood, .bottom = plank, .radius = 16, .line = ink, .lineWidth = 6});
    painter.box({30, 246, 260, 6}, {.fill = ink});
    for (int i = 0; i < 5; i++)
        painter.box({8 + 60.8f * float(i), 20, 60.8f, 118},
                    {.fill = i % 2 ? cream : red, .radius = 26, .line = ink, .lineWidth = 5});
    painter.box({8, 14, 304, 60}, {.fill = red, .radius = 22, .line = ink, .lineWidth = 6});
    for (const float x : {68.8f, 190.4f}) painter.box({x, 19, 60.8f, 50}, {.fill = cream});
}

}

Pixels drawing(Painter& painter, std::string_view name) {
    static constexpr std::pair<std::string_view, void (*)(Painter&)> known[]{
        {"leek", leek},
        {"king", king},
        {"sack", sack},
        {"stall", stall},
        {"golden_key",
         [](Painter& p) {
             key(p, {.68f, .38f, .05f, 1}, {1, .78f, .2f, 1}, {1, .96f, .7f, 1});
         }},
        {"silver_key",
         [](Painter& p) {
             key(p, {.36f, .42f, .5f, 1}, {.78f, .83f, .89f, 1}, {1, 1, 1, 1});
         }},
        {"green_key", [](Painter& p) {
             key(p, {.16f, .34f, .1f, 1}, {.53f, .78f, .26f, 1}, {.87f, 1, .62f, 1});
         }}};
    const auto* found = std::ranges::find(known, name, [](const auto& each) { return each.first; });
    if (found == std::end(known)) return {};
    Raster drawn({side, side});
    painter.drawTo(drawn, [&] { found->second(painter); });
    return std::move(drawn.pixels);
}

}
