#include "battle/projectiles/Paths.h"

#include <cmath>

// Drifts on, is pushed ahead again and again, and flies at a foe once he is near.
namespace DAded {
namespace {
struct Homing {
    float TrackRotationSpeed{20}, EngageRadius{2}, InitialPush{};
    int RecalculationFPS{3}, BurstFrequency{45};  // searches a second, 0: always; ticks between pushes
};
FIELDS(Homing, TrackRotationSpeed, EngageRadius, InitialPush, RecalculationFPS, BurstFrequency)

FighterId Nearest(const BaseBattle& battle, const Shot& shot) {
    const Fighter* caster = CasterOf(battle, shot);
    FighterId found{};
    float least = INFINITY;
    battle.fighters.Each([&](const Fighter& each) {
        const float distance = (each.HitPoint() - shot.at).length();
        if (!caster || !IsFoe(*caster, each) || each.IsDead() || distance >= least) return;
        least = distance;
        found = each.id;
    });
    return found;
}

void Drift(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<Homing>(shot);
    auto& [x, y, sinceSearch, unused] = shot.memory;
    if ((sinceSearch += dt) * float(own.RecalculationFPS) >= 1 || !own.RecalculationFPS) {
        sinceSearch = 0;
        shot.target = Nearest(battle, shot);
    }
    if (const Fighter* target = battle.fighters.Get(shot.target)) {
        const Vec2 way = target->HitPoint() - shot.at;
        if (std::max(std::abs(way.x), std::abs(way.y)) <= own.EngageRadius) {
            Head(shot, eng::heading(eng::turnTowards(shot.turn, eng::angleOf(way), dt * own.TrackRotationSpeed)));
            const Vec2 drift = shot.way * Vec2{x, y}.length();  // turns with it, or it would circle him for ever
            x = drift.x;
            y = drift.y;
        }
    }
    if (FramesOf(shot.sincePush += dt) >= float(own.BurstFrequency)) {
        shot.sincePush = 0;
        x += shot.way.x * shot.speed / 5;
        y += shot.way.y * shot.speed / 5;
    }
    shot.at = shot.at + Vec2{x, y} * dt;
}

const Listed kind{ShotKind{.name = "ShotHomingInertial",
                           .read = ReadOwn<Homing>,
                           .launch =
                               [](BaseBattle& battle, Shot& shot) {
                                   const Vec2 push = shot.way * (shot.speed / 10 * Own<Homing>(shot).InitialPush);
                                   shot.memory = {push.x, push.y};
                                   shot.target = Nearest(battle, shot);
                               },
                           .move = Drift}};
}
}
