#include "battle/projectiles/Paths.h"

// A beam held on the skill's first target, and on from there to others. When he is beaten it looks for the next one.
namespace DAded {
namespace {
struct HoldLaser {
    float LaserTotalTime{5};
    int OtherAtkCount{};  // how many beams go on from the first target
};
FIELDS(HoldLaser, LaserTotalTime, OtherAtkCount)

bool IsUp(const Fighter* fighter) { return fighter && fighter->isActive && !fighter->IsDead(); }

void Hold(BaseBattle& battle, Shot& shot, float dt) {
    auto& [length, isLink, hasLinks, unused] = shot.memory;
    const Fighter* caster = CasterOf(battle, shot);
    const Fighter* source = isLink != 0 ? battle.fighters.Get(shot.struck.front()) : caster;
    const Fighter* target = battle.fighters.Get(shot.target);
    if (!IsUp(target) && isLink == 0 && caster) {
        Skill* skill = FindSkill(*battle.fighters.Get(shot.blow.by), shot.blow.instance);
        if (skill && skill->row) {
            battle.targets.GetAttackTargets(battle, Cast{shot.blow}, skill->targets);
            shot.target = skill->targets.empty() ? FighterId{} : skill->targets.front();
            target = battle.fighters.Get(shot.target);
            hasLinks = 0;
        }
    }
    if (!IsUp(target) || !IsUp(source) || shot.age >= Own<HoldLaser>(shot).LaserTotalTime)
        return battle.shots.End(battle, shot);
    shot.tail = isLink != 0 ? source->HitPoint() : shot.from;
    const Vec2 way = target->HitPoint() - shot.tail;
    Head(shot, way);
    length = std::min(length + shot.speed * dt, way.length());
    shot.at = shot.tail + shot.way * length;
}

void Meet(BaseBattle& battle, Shot& shot, Fighter& target) {
    auto& [length, isLink, hasLinks, unused] = shot.memory;
    Fighter* caster = battle.fighters.Get(shot.blow.by);
    if (caster && target.id == shot.target) {
        Tell(battle, *caster, {.type = ConditionType::LaserHitMainTarget, .attacker = caster, .target = &target});
        const Skill* skill = FindSkill(*caster, shot.blow.instance);
        const std::size_t links =
            isLink == 0 && hasLinks == 0 && skill ? std::size_t(Own<HoldLaser>(shot).OtherAtkCount) : 0;
        for (std::size_t i = 1; i <= links && i < skill->targets.size(); i++) {
            hasLinks = 1;
            Shot& link = battle.shots.Add(battle, *shot.cfg, shot.blow, target.HitPoint(), shot.way, shot.speed,
                                          skill->targets[i]);
            link.struck.push_back(target.id);
            link.memory[1] = 1;
            link.isPulsing = true;
            link.age = shot.age;
            link.volley = shot.volley;
        }
    }
    OnHit(battle, shot, target);
}
const Listed kind{
    ShotKind{.name = "ShotHoldLaser", .read = ReadOwn<HoldLaser>, .launch = HoldOn, .move = Hold, .touch = Meet}};
}
}
