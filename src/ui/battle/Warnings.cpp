#include "ui/battle/Warnings.h"

#include "data/TableManager.h"

#include <cmath>

namespace DAded {
using eng::Colour;

namespace {
enum class EarlyWarningType { Rectange, Sprint, Circle, Ellipse, TrackLaser, StaticLaser, EllipseAtCaster };
NAMES(EarlyWarningType, Rectange, Sprint, Circle, Ellipse, TrackLaser, StaticLaser, EllipseAtCaster)

constexpr int kDashes = 22;
constexpr float rectangle = 1.65f;  // times as wide as its row says
constexpr float kFeet = .6f;        // below the middle of who stands there
constexpr float kLaser = .12f;      // how broad
const Colour kRim{1, .85f, .6f, .95f}, kGround{.4f, .05f, .03f, .5f}, kFilled{1, .38f, .16f, .9f};

// The last word of the effect's path says what it looks like: "Warnings/Sprint". All others are ellipses.
EarlyWarningType KindOf(const Warning& warning) {
    const auto* row = TableManager::Ins().Find<EffectCfg>(warning.effect);
    const std::string_view path = row ? std::string_view(row->Path) : "";
    return eng::named<EarlyWarningType>(path.substr(path.rfind('/') + 1)).value_or(EarlyWarningType::Ellipse);
}

// Fills from the middle until it strikes.
void DrawSpot(Vec2 middle, Vec2 size, float part, Sketch::Plane plane, Sketch& sketch) {
    const auto round = eng::load<eng::Picture>("spot"), piece = eng::load<eng::Picture>("dash");
    sketch.Add(plane, round, middle, size, kGround);
    sketch.Add(plane, round, middle, size * part, kFilled);
    for (int i = 0; i < kDashes; i++) {
        const Vec2 way = eng::heading(float(i) * 360 / kDashes);
        const Vec2 at = middle + Vec2{way.x * size.x / 2, way.y * size.y / 2};
        sketch.Add(plane, piece, at, {size.x * 1.9f / kDashes, .07f}, kRim,
                   eng::angleOf({-way.y * size.x, way.x * size.y}));
    }
    sketch.Write("!", middle + Vec2{0, .1f}, std::min(1.f, size.y * .7f), {1, 1, 1}, {.4f, .05f, .03f});
}

// Fills from its caster on.
void DrawStrip(Vec2 from, Vec2 to, float width, float part, Sketch::Plane plane, Sketch& sketch) {
    const auto strip = eng::load<eng::Picture>("dash");
    sketch.Stroke(plane, strip, from, to, width, kGround);
    sketch.Stroke(plane, strip, from, from + (to - from) * part, width * .8f, kFilled);
}
}

void DrawWarnings(BaseBattle& battle, Sketch& sketch) {
    for (const Warning& warning : battle.effects.Warnings(battle)) {
        const float width = warning.size.x > 0 ? warning.size.x : 2;
        const Vec2 size = warning.size.y > 0 ? warning.size : Vec2{2, 1};
        const float part = std::clamp(
            float(battle.now - warning.since) / std::max(1.f, float(warning.until - warning.since)), 0.f, 1.f);
        const Fighter *caster = battle.fighters.Get(warning.caster), *target = battle.fighters.Get(warning.target);
        const Vec2 muzzle = warning.from + (caster ? caster->attack * caster->size : Vec2{});
        const bool isOnWall = target && target->type == EntityType::WALL;
        const Sketch::Plane plane = isOnWall ? Sketch::Shots : Sketch::Ground;  // its leaves hide the ground
        const auto strip = [&](Vec2 from, Vec2 to, float high) { DrawStrip(from, to, high, part, plane, sketch); };
        switch (KindOf(warning)) {
        case EarlyWarningType::Rectange: {
            const Vec2 half{width * rectangle / 2, 0};
            strip(warning.from - half, warning.from + half, half.x);
            break;
        }
        case EarlyWarningType::Sprint: strip(muzzle, muzzle + (warning.at - muzzle).unit() * width, size.y); break;
        case EarlyWarningType::TrackLaser: {  // stays on him
            const Vec2 to = target && !isOnWall ? target->HitPoint() : warning.at;
            strip(muzzle, to, kLaser);
            sketch.Add(Sketch::Shots, eng::load<eng::Picture>("aim"), to, {1, 1});
            break;
        }
        case EarlyWarningType::StaticLaser: strip(muzzle, warning.at, kLaser); break;
        case EarlyWarningType::EllipseAtCaster:
            DrawSpot(warning.from - Vec2{0, kFeet}, size, part, Sketch::Ground, sketch);
            break;
        default: {
            const bool isHero = target && target->type == EntityType::HERO;
            DrawSpot(isHero ? target->at - Vec2{0, kFeet} : warning.at, size, part, plane, sketch);
        }
        }
    }
}

}
