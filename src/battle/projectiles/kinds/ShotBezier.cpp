#include "battle/projectiles/Paths.h"

// Turns towards its goal on the way, the nearer the faster, and is over when it is there.
namespace DAded {
namespace {
constexpr float kThere = .05f, kTurning = .5f;

struct Bezier {
    bool IsToPosition{};  // where the target stood at the launch
};
FIELDS(Bezier, IsToPosition)

void Curve(BaseBattle& battle, Shot& shot, float dt) {
    if (!Own<Bezier>(shot).IsToPosition) Follow(battle, shot);
    const float left = (shot.goal - shot.at).length();
    if (left > 0)
        Head(shot, eng::heading(
                       eng::turnTowards(eng::angleOf(shot.way), eng::angleOf(shot.goal - shot.at), kTurning / left)));
    const float step = shot.speed * dt;
    shot.at = step >= left ? shot.goal : shot.at + shot.way * step;
    if ((shot.goal - shot.at).length() < kThere) battle.shots.End(battle, shot);
}
const Listed kind{ShotKind{.name = "ShotBezier", .read = ReadOwn<Bezier>, .move = Curve, .passesObstacles = true}};
}
}
