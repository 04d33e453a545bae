#include "battle/scene/BaseBattle.h"

namespace DAded {

// The volley leaves its main target, towards the others.
static eng::Task<> ShootFromTarget(BaseBattle& battle, Cast cast) {
    co_await Prepare(battle, cast);
    const Fighter* main = battle.fighters.Get(cast.target);
    if (!main) co_return;
    const Vec2 from = main->AnchorPosition();
    const Fighter* wall = battle.fighters.Wall();
    const FighterId except = cast.target;
    battle.targets.SelectTargets(battle, cast, {.at = wall ? wall->at : Vec2{}, .except = {&except, 1}}, cast.targets);
    cast.target = cast.targets.empty() ? FighterId{} : cast.targets.front();
    co_await battle.shots.Shoot(battle, cast, from);
    ShowReleaseEffects(battle, cast, true);
}

static const Listed pumpkin{SkillKind{.type = ESkillType::PumpkinBulletSkill, .body = ShootFromTarget}};

}
