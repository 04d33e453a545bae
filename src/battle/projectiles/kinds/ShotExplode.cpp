#include "battle/projectiles/Paths.h"

// A blast that stands and strikes everybody once. Nothing protects from it but being unbeatable.
namespace DAded {
void StrikeOnce(BaseBattle& battle, Shot& shot, Fighter& target) {
    const Fighter* caster = CasterOf(battle, shot);
    if (!caster || !IsFoe(*caster, target) || std::ranges::find(shot.struck, target.id) != shot.struck.end()) return;
    shot.struck.push_back(target.id);
    shot.hits++;
    Strike(battle, shot.blow, target, 0, shot.crit);
}

static const Listed explode{ShotKind{.name = "ShotExplode",
                                     .move = [](BaseBattle&, Shot&, float) {},
                                     .touch =
                                         [](BaseBattle& battle, Shot& shot, Fighter& target) {
                                             if (target.Value(AttrType::Unbeatable) <= 0 &&
                                                 (target.type == EntityType::HERO || target.IsMonster()))
                                                 StrikeOnce(battle, shot, target);
                                         }}};
}
