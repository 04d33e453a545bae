#include "battle/scene/BaseBattle.h"

namespace DAded {

// Who is aimed at, or somebody else when he has fallen meanwhile.
static void FindLiving(BaseBattle& battle, Cast& cast) {
    constexpr int tries = 52;  // a choice by chance may meet the dead
    const auto isAlive = [&] {
        const Fighter* target = cast.targets.empty() ? nullptr : battle.fighters.Get(cast.targets.front());
        return target && target->isActive && !target->IsDead();
    };
    for (int i = 0; i < tries && !isAlive(); i++) {
        battle.targets.GetAttackTargets(battle, cast, cast.targets);
        if (cast.targets.empty()) break;
    }
    if (!isAlive()) cast.targets.clear();
    cast.target = cast.targets.empty() ? FighterId{} : cast.targets.front();
}

// Shoots at somebody alive, or not at all.
static eng::Task<> ShootAtTarget(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast);
    FindLiving(battle, cast);
    if (!cast.target) co_return;
    co_await battle.shots.Shoot(battle, cast);
    ShowReleaseEffects(battle, cast);
}

static const Listed target{SkillKind{.type = ESkillType::Targetentity, .body = ShootAtTarget}};
static const Listed blackHole{SkillKind{.type = ESkillType::BlackHole, .body = ShootAtTarget}};
static const Listed mark{SkillKind{.type = ESkillType::SpecialFlag, .body = ShootAtTarget}};
static const Listed weaponMark{SkillKind{.type = ESkillType::SpecialFlag_AddWeapon, .body = ShootAtTarget}};

}
