#include "battle/projectiles/Paths.h"

#include <cmath>

// A slow orb that drags along whoever it touches, and calls a skill where it leaves the field.
namespace DAded {
namespace {
constexpr Vec2 kField{5.4f, 9.6f};

struct Orb {
    int SkillID{};
};
FIELDS(Orb, SkillID)

bool CanBeHeld(const BaseBattle& battle, const Shot& shot, const Fighter& target) {
    const Fighter* caster = CasterOf(battle, shot);
    return caster && IsFoe(*caster, target) && target.IsMonster() && target.type != EntityType::Boss &&
           target.Value(AttrType::Conceal) < 1 && !target.IsDead();
}

const Listed kind{ShotKind{.name = "ShootAesorb",
                           .read = ReadOwn<Orb>,
                           .move =
                               [](BaseBattle& battle, Shot& shot, float dt) {
                                   shot.at = shot.at + shot.way * (shot.speed * dt);
                                   for (const Shot::Touch& held : shot.inside)
                                       if (Fighter* each = battle.fighters.Get(held.who);
                                           each && CanBeHeld(battle, shot, *each))
                                           Pull(*each, EMoveType::Adsorb, shot.at);
                                   if (std::abs(shot.at.x) <= kField.x && std::abs(shot.at.y) <= kField.y) return;
                                   if (const int skill = Own<Orb>(shot).SkillID)
                                       OnDoNextSkill(battle, shot.blow, skill, {}, {&shot.at, 1});
                                   battle.shots.End(battle, shot);
                               },
                           .touch =
                               [](BaseBattle& battle, Shot& shot, Fighter& target) {
                                   if (CanBeHeld(battle, shot, target)) Pull(target, EMoveType::Adsorb, shot.at);
                               },
                           .leave =
                               [](BaseBattle& battle, Shot&, Fighter& target) {
                                   if (target.march.mode == EMoveType::Adsorb) LetGo(battle, target);
                               }}};
}
}
