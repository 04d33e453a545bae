#include "battle/scene/BaseBattle.h"

namespace DAded {

// Straight volleys. They look for nobody: a tracked one without a target sends nothing.
static eng::Task<> ShootAhead(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast);
    co_await battle.shots.Shoot(battle, cast);
    ShowReleaseEffects(battle, cast);
}

static bool OnlyHeroesAndPests(const Fighter& owner, const SkillRow&) {
    return owner.type == EntityType::HERO || owner.IsMonster();
}

static const Listed tracked{SkillKind{
    .type = ESkillType::Trajectory, .body = ShootAhead, .beginsItself = OnlyHeroesAndPests, .needsTarget = false}};
static const Listed ahead{SkillKind{
    .type = ESkillType::DirShoot, .body = ShootAhead, .beginsItself = OnlyHeroesAndPests, .needsTarget = false}};

}
