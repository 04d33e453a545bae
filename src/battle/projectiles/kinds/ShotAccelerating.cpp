#include "battle/projectiles/Paths.h"

#include <cmath>

// Flies straight, faster and faster.
namespace DAded {
namespace {
struct Accelerating {
    bool IsExponential{};
    float AccelFactor{}, SpeedLimit{};  // a frame; 0: no limit
};
FIELDS(Accelerating, IsExponential, AccelFactor, SpeedLimit)

const Listed kind{ShotKind{.name = "ShotAccelerating",
                           .read = ReadOwn<Accelerating>,
                           .launch = [](BaseBattle&, Shot& shot) { shot.memory[0] = shot.speed; },
                           .move =
                               [](BaseBattle& battle, Shot& shot, float dt) {
                                   const auto& own = Own<Accelerating>(shot);
                                   if (own.IsExponential)
                                       shot.speed *= std::pow(1 + own.AccelFactor, FramesOf(dt));
                                   else
                                       shot.speed += own.AccelFactor * shot.memory[0] * FramesOf(dt);
                                   if (own.SpeedLimit != 0) shot.speed = std::min(shot.speed, own.SpeedLimit);
                                   Fly(battle, shot, dt);
                               }}};
}
}
