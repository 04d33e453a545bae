#include "ui/battle/Warnings.h"

#include <cmath>

namespace DAded {
using eng::Colour;

namespace {
constexpr int kDashes = 22;
const Colour kRim{1, .85f, .6f, .95f}, kGround{.85f, .25f, .15f, .45f}, kFilled{1, .23f, .18f, .85f};
}

void DrawWarnings(BaseBattle& battle, Sketch& sketch) {
    const auto warnings = battle.effects.Warnings(battle);
    if (warnings.empty()) return;
    const auto round = eng::load<eng::Picture>("spot"), piece = eng::load<eng::Picture>("dash");
    for (const Warning& warning : warnings) {
        const Vec2 size = warning.size == Vec2{} ? Vec2{2, 1} : warning.size;
        const float part = std::clamp(
            float(battle.now - warning.since) / std::max(1.f, float(warning.until - warning.since)), 0.f, 1.f);
        sketch.Add(Sketch::Ground, round, warning.at, size, kGround);
        sketch.Add(Sketch::Ground, round, warning.at, size * part, kFilled);
        for (int i = 0; i < kDashes; i++) {
            const Vec2 way = eng::heading(float(i) * 360 / kDashes);
            const Vec2 at = warning.at + Vec2{way.x * size.x / 2, way.y * size.y / 2};
            sketch.Add(Sketch::Ground, piece, at, {size.x * 1.9f / kDashes, .07f}, kRim,
                       eng::angleOf({-way.y * size.x, way.x * size.y}));
        }
        sketch.Write("!", warning.at + Vec2{0, .1f}, std::min(1.f, size.y * .7f), {1, 1, 1}, {.4f, .05f, .03f});
    }
}

}
