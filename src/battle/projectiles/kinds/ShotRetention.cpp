#include "battle/projectiles/Paths.h"

// Slows down, stays, and strikes all who touch it again and again: HurtInterval says how often.
namespace DAded {
namespace {
struct Retention {
    float Deceleration{1};  // units a second, each second
};
FIELDS(Retention, Deceleration)

const Listed kind{ShotKind{.name = "ShotRetention",
                           .read = ReadOwn<Retention>,
                           .move =
                               [](BaseBattle&, Shot& shot, float dt) {
                                   const float speed = shot.speed - shot.age * Own<Retention>(shot).Deceleration;
                                   shot.at = shot.at + shot.way * (std::max(speed, 0.f) * dt);
                               },
                           .touch =
                               [](BaseBattle& battle, Shot& shot, Fighter& target) {
                                   const Fighter* caster = CasterOf(battle, shot);
                                   if (!caster || !IsFoe(*caster, target) || target.Value(AttrType::Conceal) >= 1)
                                       return;
                                   shot.hits++;
                                   Strike(battle, shot.blow, target, 0, shot.crit);
                               }}};
}
}
