#include "battle/scene/BaseBattle.h"
#include "meta/common/GameConfig.h"

namespace DAded {

// From one to the next, a little harder each time, and nobody twice.
static eng::Task<> Chain(BaseBattle& battle, Cast cast, int most) {
    constexpr int gap = 100;  // ms between two strikes
    const Fighter& caster = *battle.fighters.Get(cast.by);
    const Fighter* wall = battle.fighters.Wall();
    const int bolt = cast.skill->SkillEffect.empty() ? 0 : cast.skill->SkillEffect.front();
    Vec2 from = wall ? wall->at : caster.at, boltFrom = caster.AtkPoint();
    FighterIds struck;
    for (int i = 0; i < most && battle.InBattle(); i++) {
        battle.targets.SelectTargets(
            battle, cast, {.at = from, .isFromWall = false, .tappedFirst = i == 0, .except = struck}, cast.targets);
        Fighter* target = cast.targets.empty() ? nullptr : battle.fighters.Get(cast.targets.front());
        if (!target) co_return;
        struck.push_back(target->id);
        from = target->HitPoint();
        if (bolt) battle.effects.Show({.kind = Cue::Effect, .id = bolt, .at = boltFrom, .to = from});
        boltFrom = from;
        const double addition = i * caster.Value(AttrType::CatapultDmgInc) / GameConfig::PERCENT_W;
        Strike(battle, cast, *target, float(addition));
        co_await eng::delay(gap);
    }
}

static eng::Task<> Thunder(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast);
    Fighter& caster = *battle.fighters.Get(cast.by);
    const auto& filter = cast.skill->FilterCondition;
    const int most = (filter.size() > 1 ? filter[1] : 0) + caster.Value(AttrType::BulletCatapultCount);
    battle.fighters.Start(caster, Chain(battle, cast, most));  // the cast is over earlier
}

static const Listed thunder{SkillKind{.type = ESkillType::Thunder, .body = Thunder, .showsEffects = false}};

}
