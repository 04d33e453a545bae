#include "battle/projectiles/Paths.h"

#include <cmath>
#include <numbers>

// Flies straight and weaves to both sides.
namespace DAded {
namespace {
struct Snake {
    float OffsetSpeed{5}, Amplitude{.5f};
};
FIELDS(Snake, OffsetSpeed, Amplitude)

const Listed kind{
    ShotKind{.name = "ShotSnake", .read = ReadOwn<Snake>, .move = [](BaseBattle& battle, Shot& shot, float dt) {
                 const auto& own = Own<Snake>(shot);
                 const float wave = std::sin(std::numbers::pi_v<float> * (.5f + shot.age * own.OffsetSpeed));
                 Fly(battle, shot, dt);
                 shot.at = shot.at + Vec2{-shot.way.y, shot.way.x} * (own.Amplitude * wave * FramesOf(dt));
             }}};
}
}
