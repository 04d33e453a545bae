#include "battle/scene/BaseBattle.h"

namespace DAded {
namespace {
constexpr int flightMs = 450, dartMs = 150;

// Who strikes from afar throws something: it is seen on its way, and hurts when it is there.
eng::Task<> Throw(BaseBattle& battle, Cast cast) {
    Fighter* caster = battle.fighters.Get(cast.by);
    const Fighter* target = battle.fighters.Get(cast.target);
    if (!caster || !target || cast.skill->SkillEffect.empty()) co_return;
    const bool isHelper = caster->type == EntityType::Summon;  // so quick that nobody waits for him
    for (int thing : cast.skill->SkillEffect)
        battle.effects.Show({.kind = Cue::Effect,
                             .id = thing,
                             .at = caster->AtkPoint(),
                             .to = AimAt(*target, *caster),
                             .number = (isHelper ? dartMs : flightMs) / 1000.});
    if (isHelper) co_return;
    if (Skill* own = FindSkill(*caster, cast.instance)) own->clip -= flightMs;  // he lowers his arm meanwhile
    co_await eng::delay(flightMs);
}

// A blow without a shot: it lands on whom the cast was meant for.
eng::Task<> StrikeTarget(BaseBattle& battle, Cast cast) {
    co_await Prepare(battle, cast);
    ShowReleaseEffects(battle, cast, true);
    co_await Throw(battle, cast);
    if (Fighter* target = battle.fighters.Get(cast.target)) Strike(battle, cast, *target);
}

const Listed assign{SkillKind{.type = ESkillType::AssignTarget, .body = StrikeTarget, .showsEffects = false}};
}
}
