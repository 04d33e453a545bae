#include "battle/scene/BaseBattle.h"

namespace DAded {

// A monster runs at the wall and does what follows where it arrives. Whoever throws it out of its way ends that.
static eng::Task<> RunAtWall(BaseBattle& battle, Cast cast) {
    Fighter& monster = *battle.fighters.Get(cast.by);
    if (!monster.IsMonster()) {
        eng::log(eng::Level::Error, "冲锋单位不是怪物! (only monsters charge)");
        co_return;
    }
    co_await Prepare(battle, cast);
    const Fighter* wall = battle.fighters.Wall();
    const auto& next = cast.skill->NextId;
    const SkillRow* follows = next.size() >= 2 ? battle.skills.Row(next[1], monster) : nullptr;
    if (!wall) co_return;
    const float range = follows ? GetAttRange(monster, *follows) : 0;
    Pull(monster, EMoveType::Charge, wall->AnchorPosition() + Vec2{0, range});
    while (monster.state == StateType::Move && !monster.IsDead()) {
        if (monster.march.mode == EMoveType::Charge) {
            LoopClip(monster, "rush");
            co_await eng::nextFrame();
            continue;
        }
        LoopClip(monster, "walk");
        const auto& own = monster.monster->SkillID;
        for (Skill& skill : monster.skills)
            if (!own.empty() && skill.row->ID == own[0]) Restart(battle, skill);
        const Vec2 place = monster.AnchorPosition();
        OnShootFinished(battle, cast, {&place, 1});
        co_return;
    }
}

static const Listed charge{SkillKind{.type = ESkillType::Charge, .body = RunAtWall}};

}
