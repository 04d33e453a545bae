#include "battle/scene/BaseBattle.h"

namespace DAded {

// Its effects come down again and again, each time on somebody else, or always in one place.
static eng::Task<> Repeat(BaseBattle& battle, Cast cast) {
    const auto& params = cast.skill->TypeParams;  // how often, and the pause in ms
    const bool isAtTarget = cast.skill->SkillPosition == 1;
    if (cast.skill->SkillPosition != 2) cast.place = {};  // it may follow a skill, and still mean somewhere else
    for (int i = 0; i < int(params[0]); i++) {
        cast.target = {};
        cast.targets.clear();
        if (isAtTarget) FindLiving(battle, cast);
        if (!isAtTarget || cast.target) {
            const Vec2 place = EffectPlace(battle, cast);
            for (int effect : cast.skill->SkillEffect)
                if (effect > 0) battle.effects.ShowEffect(battle, effect, place, &cast);
        }
        co_await eng::delay(int(params[1]));
    }
}

static eng::Task<> Rain(BaseBattle& battle, Cast cast) {
    co_await Prepare(battle, cast);
    Fighter* caster = battle.fighters.Get(cast.by);
    if (!cast.skill->SkillEffect.empty() && cast.skill->TypeParams.size() >= 2)
        battle.fighters.Start(*caster, Repeat(battle, cast));  // the cast is over earlier
}

static const Listed continuous{SkillKind{.type = ESkillType::ContinuousSkill, .body = Rain, .showsEffects = false}};

}
