#include "battle/scene/BaseBattle.h"

namespace DAded {

// Strikes all whom it has chosen, in one moment. It chooses before it winds up, so that each of them is warned.
static eng::Task<> StrikeAll(BaseBattle& battle, Cast cast) {
    battle.targets.GetAttackTargets(battle, cast, cast.targets, false);
    co_await Prepare(battle, cast);
    ShowReleaseEffects(battle, cast, true);
    for (FighterId id : cast.targets)
        if (Fighter* target = battle.fighters.Get(id)) Strike(battle, cast, *target);
    Fighter* caster = battle.fighters.Get(cast.by);
    if (Skill* own = caster ? FindSkill(*caster, cast.instance) : nullptr)
        own->targets = cast.targets;  // where the effects of its next cast appear
}

static const Listed select{SkillKind{.type = ESkillType::SelectTargets,
                                     .body = StrikeAll,
                                     .needsTarget = false,
                                     .waitsForClip = false,
                                     .buffsTheStruck = true}};

}
