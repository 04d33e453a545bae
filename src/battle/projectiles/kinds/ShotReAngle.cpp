#include "battle/projectiles/Paths.h"

#include <cmath>

// Flies straight, and after a while in another direction.
namespace DAded {
namespace {
struct ReAngle {
    bool VerticalOrientation{}, AutoEmbellish{};
    int Embellish{}, AutoEmbellishSpeed{}, ReAngleTime{};  // degrees; ticks
    Vec2 AutoEmbellishRange{};
};
FIELDS(ReAngle, VerticalOrientation, AutoEmbellish, Embellish, AutoEmbellishSpeed, ReAngleTime, AutoEmbellishRange)

const Listed kind{
    ShotKind{.name = "ShotReAngle",
             .read = ReadOwn<ReAngle>,
             .launch =
                 [](BaseBattle&, Shot& shot) {
                     shot.memory = {shot.turn, 0};
                 },
             .move =
                 [](BaseBattle& battle, Shot& shot, float dt) {
                     const auto& own = Own<ReAngle>(shot);
                     auto& [launched, hasTurned, x, y] = shot.memory;
                     Fly(battle, shot, dt);
                     if (hasTurned != 0 || FramesOf(shot.age) < float(own.ReAngleTime)) return;
                     hasTurned = 1;
                     float more = float(own.Embellish);
                     if (own.AutoEmbellish) {  // it swings to and fro all the time
                         const float swing =
                             std::fmod(float(battle.now) / 1000 * float(own.AutoEmbellishSpeed) * FramesOf(dt), 2.f);
                         const Vec2 range = own.AutoEmbellishRange;
                         more = std::trunc(range.x + (range.y - range.x) * (swing <= 1 ? swing : 2 - swing));
                     }
                     const float upright = own.VerticalOrientation ? 90 : 0;
                     const float was = std::fmod(launched - upright + 720, 360.f);
                     Head(shot, eng::heading((was < 180 ? -more : more) + upright));
                 }}};
}
}
