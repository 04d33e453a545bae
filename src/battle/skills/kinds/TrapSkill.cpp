#include "battle/scene/BaseBattle.h"

namespace DAded {

static eng::Task<> LayTraps(BaseBattle& battle, Cast cast) {
    co_await Prepare(battle, cast);
    co_await battle.shots.Shoot(battle, cast);
    ShowReleaseEffects(battle, cast);
}

// No lifesteal, no last stand, no thorns: who steps into it is hurt and gets its buffs.
static void Snap(BaseBattle& battle, const Blow& blow, Fighter& target, float addition, ESkillCrit crit) {
    const Damage damage = Process(battle, blow, *battle.fighters.Get(blow.by), target, addition, crit);
    if (damage.hurt > 0) Hurt(battle, blow, target, damage.hurt, damage.type);
    GiveBuffs(battle, blow, &target);
}

static const Listed trap{SkillKind{
    .type = ESkillType::AreaBuff, .body = LayTraps, .hit = Snap, .needsTarget = false, .buffsTheStruck = true}};

}
