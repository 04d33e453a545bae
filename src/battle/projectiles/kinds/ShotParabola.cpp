#include "battle/projectiles/Paths.h"

// Goes over everything in a hump to where its target stood. The ground warns of it.
namespace DAded {
namespace {
constexpr int kWarning = 94;  // EffectCfg

struct Parabola {
    float YOffset{1};
    Vec2 WarningScale{2, 2};
};
FIELDS(Parabola, YOffset, WarningScale)

void Throw(BaseBattle& battle, Shot& shot) {
    if (!battle.fighters.Get(shot.target) || shot.speed <= 0) return;
    const float seconds = (shot.goal - shot.from).length() / shot.speed;
    shot.memory = {seconds,
                   std::max(shot.from.y, shot.goal.y) + Own<Parabola>(shot).YOffset - (shot.from.y + shot.goal.y) / 2};
    const Vec2 scale = Own<Parabola>(shot).WarningScale;
    battle.effects.Warn({.effect = kWarning,
                         .target = shot.target,
                         .at = shot.goal,
                         .size = {scale.x, scale.y / 2},  // it lies on the ground
                         .since = battle.now,
                         .until = battle.now + std::int64_t(seconds * 1000)});
}

void Hump(BaseBattle& battle, Shot& shot, float) {
    const auto& [seconds, height, x, y] = shot.memory;
    const float part = seconds > 0 ? std::min(shot.age / seconds, 1.f) : 1;
    const Vec2 next = shot.from + (shot.goal - shot.from) * part + Vec2{0, height * (1 - std::abs(2 * part - 1))};
    Head(shot, next - shot.at);
    shot.at = next;
    if (part >= 1) battle.shots.End(battle, shot);
}
const Listed kind{ShotKind{
    .name = "ShotParabola", .read = ReadOwn<Parabola>, .launch = Throw, .move = Hump, .passesObstacles = true}};
}
}
