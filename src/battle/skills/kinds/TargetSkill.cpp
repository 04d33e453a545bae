#include "battle/scene/BaseBattle.h"

namespace DAded {

// Shoots at somebody alive, or not at all.
static eng::Task<> ShootAtTarget(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast);
    FindLiving(battle, cast);
    if (Skill* own = FindSkill(*battle.fighters.Get(cast.by), cast.instance))
        own->targets = cast.targets;  // an answer stays with them until the first has fallen
    if (!cast.target) co_return;
    co_await battle.shots.Shoot(battle, cast);
    ShowReleaseEffects(battle, cast);
}

static const Listed target{SkillKind{.type = ESkillType::Targetentity, .body = ShootAtTarget}};
static const Listed blackHole{SkillKind{.type = ESkillType::BlackHole, .body = ShootAtTarget}};
static const Listed mark{SkillKind{.type = ESkillType::SpecialFlag, .body = ShootAtTarget}};
static const Listed weaponMark{SkillKind{.type = ESkillType::SpecialFlag_AddWeapon, .body = ShootAtTarget}};

}
