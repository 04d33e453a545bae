#include "battle/projectiles/Paths.h"

// Pushed things. They keep their way until a wall throws them back, and some are pushed again and again.
namespace DAded {
namespace {
struct Burst {
    int BurstFrequency{45};  // ticks
    float InitialBurst{1};
};
FIELDS(Burst, BurstFrequency, InitialBurst)

const Listed straight{ShotKind{.name = "ShotLinearPhysics", .comesBack = true}},
    bouncy{ShotKind{.name = "ShotBouncyPhysics", .bounces = true, .comesBack = true}};
const Listed spindrift{ShotKind{.name = "ShotSpindrift", .move = [](BaseBattle&, Shot& shot, float dt) {
                                    shot.at = shot.at + shot.way * (shot.speed * dt);  // it neither waits nor turns
                                }}};
const Listed burst{ShotKind{.name = "ShotBurstPhysics",
                            .read = ReadOwn<Burst>,
                            .launch =
                                [](BaseBattle&, Shot& shot) {
                                    shot.memory = {shot.speed / 10, 0};
                                    shot.speed *= Own<Burst>(shot).InitialBurst;
                                },
                            .move =
                                [](BaseBattle& battle, Shot& shot, float dt) {
                                    auto& [push, ticks, x, y] = shot.memory;
                                    if ((ticks += FramesOf(dt)) >= float(Own<Burst>(shot).BurstFrequency)) {
                                        ticks = 0;
                                        shot.speed += push;
                                    }
                                    Fly(battle, shot, dt);
                                }}};
}
}
