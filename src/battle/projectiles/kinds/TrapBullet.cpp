#include "battle/projectiles/Paths.h"

// A seed that is thrown, lies in wait, and calls a skill upon the first pest that steps on it.
namespace DAded {
namespace {
struct Trap {
    int SkillID{}, TargetPosition{};
};
FIELDS(Trap, SkillID, TargetPosition)

void Throw(BaseBattle& battle, Shot& shot) {
    const Fighter* target = battle.fighters.Get(shot.target);
    std::vector<Vec2> places;
    if (target) battle.targets.GetPositions(battle, shot.blow, Own<Trap>(shot).TargetPosition, 1, places);
    if (target) shot.goal = places.empty() ? target->at : places.front();
    shot.isAsleep = true;
    shot.memory = {0, 999999};
}

void Land(BaseBattle&, Shot& shot, float) {
    if (!shot.isAsleep) return;
    const Arc arc{shot.from, shot.goal, 6, .5f};
    Landing landing{shot.memory[0], shot.memory[1]};
    shot.at = arc.At(shot.age);
    if (landing.Has(std::abs(shot.at.y - shot.goal.y)) || shot.age >= arc.Seconds()) {
        shot.isAsleep = false;
        shot.at = shot.tail = shot.goal;
    }
    shot.memory = {landing.greatest, landing.least};
}

void Spring(BaseBattle& battle, Shot& shot, Fighter& target) {
    const bool isFirst = std::exchange(shot.memory[2], 1.f) == 0;
    if (shot.blow.skill->HurtType == 1 && !isFirst) return;  // somebody else has touched it
    const Fighter* caster = CasterOf(battle, shot);
    const int skill = Own<Trap>(shot).SkillID;
    if (!caster || caster->type != EntityType::HERO || !skill || !IsFoe(*caster, target)) return;
    OnDoNextSkill(battle, shot.blow, skill, target.id, {&shot.at, 1});
    shot.hits++;
    battle.shots.End(battle, shot);
}
const Listed kind{ShotKind{.name = "TrapBullet",
                           .read = ReadOwn<Trap>,
                           .launch = Throw,
                           .move = Land,
                           .touch = Spring,
                           .endsWithSkill = true,
                           .passesObstacles = true}};
}
}
