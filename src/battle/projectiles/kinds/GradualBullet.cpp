#include "battle/projectiles/Paths.h"

// Flies straight, and strikes the harder the longer it has flown.
namespace DAded {
namespace {
struct Gradual {
    int DmgChangeSpeed{};  // of 10,000, for each second
};
FIELDS(Gradual, DmgChangeSpeed)

const Listed kind{
    ShotKind{.name = "GradualBullet", .read = ReadOwn<Gradual>, .move = [](BaseBattle& battle, Shot& shot, float dt) {
                 Fly(battle, shot, dt);
                 shot.addition = shot.age / 10000 * float(Own<Gradual>(shot).DmgChangeSpeed);
             }}};
}
}
