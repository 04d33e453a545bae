#include "battle/scene/BaseBattle.h"

namespace DAded {

// A blow without a shot: it lands on whom the cast was meant for.
static eng::Task<> StrikeTarget(BaseBattle& battle, Cast cast) {
    co_await Prepare(battle, cast);
    ShowReleaseEffects(battle, cast, true);
    if (Fighter* target = battle.fighters.Get(cast.target)) Strike(battle, cast, *target);
}

static const Listed assign{SkillKind{.type = ESkillType::AssignTarget, .body = StrikeTarget}};

}
