#include "battle/scene/BaseBattle.h"

namespace DAded {

// Strikes all whom it chooses, in one moment: those who are there when it has wound up. Where its row names a warning,
// it chooses before, and the first of them is marked.
static eng::Task<> StrikeAll(BaseBattle& battle, Cast cast) {
    const bool warns = cast.skill->WarningEffect;
    if (warns) {
        battle.targets.GetAttackTargets(battle, cast, cast.targets, false);
        cast.target = cast.targets.empty() ? FighterId{} : cast.targets.front();
    }
    co_await Prepare(battle, cast);
    if (!warns) battle.targets.GetAttackTargets(battle, cast, cast.targets, false);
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
