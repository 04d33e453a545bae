#include "battle/BattleConfig.h"
#include "battle/scene/BaseBattle.h"

namespace DAded {

// Two bursts at the place where the target stood. The second one goes on when the target has fallen, but the cast is
// over then, and the next one can come.
static eng::Task<> ShootBeams(BaseBattle& battle, Cast cast) {
    Fighter& caster = *battle.fighters.Get(cast.by);
    const FighterId main = cast.targets.empty() ? FighterId{} : cast.targets.front();
    if (const Fighter* target = battle.fighters.Get(main)) cast.aim = target->HitPoint();
    BeginAttack(battle, cast);
    co_await PrepareAndShoot(battle, cast);
    co_await EndOfClip(battle, cast);

    const eng::Answer<> second;
    battle.fighters.Start(caster, eng::passOn(PrepareAndShoot(battle, cast), second));
    co_await eng::until([&battle, main, second] {
        const Fighter* target = battle.fighters.Get(main);
        return second.given() || !target || target->IsDead();
    });
}

// On soft ones each hit makes the next one harder.
static void Burn(BaseBattle& battle, const Blow& blow, Fighter& target, float addition, ESkillCrit crit) {
    Settle(battle, blow, target, addition, crit);
    if (target.IsDead())
        RemoveCount(target, blow.skill->ID, hurtRamp);
    else if (target.Value(AttrType::SkillDmgInc) > 0)
        CountOf(target, blow.skill->ID, hurtRamp) += GameConfig::SkillDmgIncConfig::IncValue;
}

static const Listed laser{SkillKind{.type = ESkillType::Laser, .body = ShootBeams, .hit = Burn, .waitsForClip = false}};

}
