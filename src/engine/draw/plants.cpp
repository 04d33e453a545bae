#include "engine/draw/plants.h"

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
    constexpr int parts = 90;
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

}

Pixels plant(Painter& painter, std::string_view name) {
    if (name != "leek") return {};
    Raster drawn({side, side});
    painter.drawTo(drawn, [&] { leek(painter); });
    return std::move(drawn.pixels);
}

}
