#include "battle/projectiles/Paths.h"

#include <cmath>

// What lies on the ground, or goes with its caster: it strikes who comes in, and tells the skill who leaves.
namespace DAded {
namespace {
constexpr float kEndless = 999;  // a FlyTime from here on: until the skill is gone

struct Area {
    bool FollowOwner{};
};
FIELDS(Area, FollowOwner)

// Whom an area may strike, by the skill's TargetType. Elites step over what lies in wait for foes.
bool IsMeant(const SkillRow& skill, const Fighter& caster, const Fighter& target) {
    const auto counts = [](const Fighter& who) {
        return who.IsMonster() || who.type == EntityType::HERO || who.type == EntityType::WALL;
    };
    const auto isElite = [](const Fighter& who) { return who.type == EntityType::Elite; };
    switch (skill.TargetType) {
    case 1: return IsFoe(caster, target) && counts(caster) && counts(target) && !isElite(caster) && !isElite(target);
    case 2: return caster.id == target.id;
    case 3: return !IsFoe(caster, target) && counts(caster) && counts(target);
    default: return true;
    }
}

void Lie(BaseBattle& battle, Shot& shot, float) {
    const Fighter* caster = CasterOf(battle, shot);
    if (Own<Area>(shot).FollowOwner) {
        if (!caster || caster->IsDead()) return battle.shots.End(battle, shot);
        shot.at = shot.tail = caster->AtkPoint();
    }
    const float most = shot.cfg->FlyTime;
    if (most < kEndless && shot.age * 2 >= most) battle.shots.End(battle, shot);  // two clocks add up
}

void Enter(BaseBattle& battle, Shot& shot, Fighter& target) {
    const Fighter* caster = CasterOf(battle, shot);
    if (!caster || !shot.blow.skill || !IsMeant(*shot.blow.skill, *caster, target)) return;
    if (target.Value(AttrType::Conceal) >= 1 || IsOutOfReach(*shot.blow.skill, target)) return;
    shot.hits++;
    Strike(battle, shot.blow, target, 0, shot.crit);
}

// Also those whom it can no longer strike: they have dug in meanwhile, or flown up.
void Part(BaseBattle& battle, Shot& shot, Fighter& target) {
    const Fighter* caster = CasterOf(battle, shot);
    if (caster && shot.blow.skill && IsMeant(*shot.blow.skill, *caster, target)) LeaveArea(battle, shot.blow, target);
}

void CoverField(BaseBattle& battle, Shot& shot, float dt) {
    constexpr Vec2 half{5.4f, 9.6f};
    shot.tail = {-half.x, 0};
    shot.at = {half.x, 0};
    shot.radius = half.y;
    Lie(battle, shot, dt);
}

void Sprout(BaseBattle& battle, Shot& shot) {
    if (Fighter* caster = battle.fighters.Get(shot.blow.by)) PlayClip(*caster, "attack");
}

ShotKind AreaKind(std::string_view name, void (*move)(BaseBattle&, Shot&, float) = Lie,
                  void (*launch)(BaseBattle&, Shot&) = {}) {
    return {.name = name,
            .read = ReadOwn<Area>,
            .launch = launch,
            .move = move,
            .touch = Enter,
            .leave = Part,
            .endsWithSkill = true};
}
const Listed area{AreaKind("ShootArea")}, frozen{AreaKind("ShotScreenFrozen", CoverField)},
    spike{AreaKind("ShotSpike", Lie, Sprout)};
}
}
