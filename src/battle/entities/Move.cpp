#include "battle/scene/BaseBattle.h"

#include <cmath>
#include <numbers>

namespace DAded {
namespace {
constexpr float tellEach = .5f;      // units of way after which a monster's skills hear how far it is to the wall
constexpr float randomWalkTime = 3;  // seconds until somebody who strolls has another idea
constexpr float whole = 10000;       // shares are of this
// Above these heights pests run: behind the bars at the top nothing happens. A boss runs until his face is seen.
constexpr float runsAbove = 6, bossRunsAbove = 4.6f, haste = 3;
// Nobody aims at who stands higher: all come down to here, also who only stands about or reaches the wall from afar.
constexpr float inSight = TargetFactory::sight - .2f;

void Stop(BaseBattle& battle, Fighter& monster) {
    monster.march.isOn = false;
    CheckRemove(battle, monster, EBuffRemoveType::MonsterExitState);
    LoopClip(monster, "idle");
}

void TellWallDistance(BaseBattle& battle, Fighter& monster, float way = tellEach) {
    March& march = monster.march;
    march.sinceTold += way;
    if (march.sinceTold < tellEach) return;
    march.sinceTold = 0;
    const Fighter* wall = battle.fighters.Wall(monster.camp);
    if (!wall) return;
    const float distance = std::abs(monster.at.y - wall->at.y);
    if (distance >= march.nearest) return;
    const float before = std::exchange(march.nearest, distance);
    if (!wall->IsDead()) Tell(battle, monster, {ConditionType::WallDistanceLessThan, &monster, {}, distance, before});
}

// Monsters only ever walk down. A step never leads past the line where they stop.
bool Walk(BaseBattle& battle, Fighter& monster, float line, float dt) {
    const bool isFar = monster.at.y > (monster.type == EntityType::Boss ? bossRunsAbove : runsAbove);
    const float step = std::min(SpeedOf(monster) * (isFar ? haste : 1) * dt, monster.at.y - line);
    if (step <= 0 && monster.at.y <= line) {
        TellWallDistance(battle, monster);  // he may have come to life there
        Stop(battle, monster);
        return false;
    }
    monster.at.y -= step;
    TellWallDistance(battle, monster, step);
    return true;
}

void Swing(const BaseBattle& battle, Fighter& monster, float dt) {
    const Sway* sway = monster.body ? monster.body->sway.get() : nullptr;
    if (!sway || sway->RoundTime <= 0 || SpeedOf(monster) <= 0) return;
    const auto place = [sway](float time) {
        return sway->Width * sway->Way.at(std::fmod(time / sway->RoundTime, 1.f));
    };
    float& time = monster.march.swayed;
    const float before = place(time);
    monster.at.x += place(time += dt) - before;
    monster.at.x = battle.map.CheckIsInMap(monster.at).x;
}

bool WalkToWall(BaseBattle& battle, Fighter& monster, float dt) {
    const Fighter* wall = battle.fighters.Wall(monster.camp);
    return wall &&
           Walk(battle, monster, std::min(wall->AnchorPosition().y + monster.march.arriveDistance, inSight), dt);
}

// As everybody, he only ever gets lower. Where his idea has led him he rests until he has another one.
void Stroll(BaseBattle& battle, Fighter& monster, float dt) {
    March& march = monster.march;
    march.timer -= dt;
    if (march.timer <= 0) {
        const Vec2 low = battle.map.CheckIsInMap({-1e6f, -1e6f}), high = battle.map.CheckIsInMap({1e6f, 1e6f});
        auto& random = eng::ins<eng::Random>();
        march.goal = {random.real(low.x, high.x), random.real(low.y, high.y)};
        march.timer = randomWalkTime;
        return;
    }
    if (std::abs(monster.at.y - march.goal.y) <= march.arriveDistance) return LoopClip(monster, "idle");
    LoopClip(monster, "walk");
    WalkToWall(battle, monster, dt);
}

// Who has come too near to the hero goes on as well: nobody walks up.
void KeepDistance(BaseBattle& battle, Fighter& monster, float dt) {
    const Fighter* hero = battle.fighters.Hero();
    const auto& own = monster.monster->MoveType;
    if (!hero || own.size() < 3) return;
    const float distance = (hero->AnchorPosition() - monster.at).length();
    if (distance > float(own[1]) && distance <= float(own[2])) return LoopClip(monster, "idle");
    LoopClip(monster, "walk");
    Walk(battle, monster, hero->AnchorPosition().y + monster.march.arriveDistance, dt);
}

// Into the hole, and round and round it. how: the distance that is near enough, how much faster than he walks, and how
// many degrees a second.
void FallIn(Fighter& monster, float dt) {
    const auto& [near, haste, turning] = monster.march.how;
    Vec2 away = monster.at - monster.march.goal;
    if (away.length() > near) {
        const float step = std::min(SpeedOf(monster) * haste * dt, away.length());
        away = away - away.unit() * step;
    }
    const float turn = turning * dt * std::numbers::pi_v<float> / 180;
    monster.at = monster.march.goal + Vec2{away.x * std::cos(turn) - away.y * std::sin(turn),
                                           away.x * std::sin(turn) + away.y * std::cos(turn)};
}

void Charge(BaseBattle& battle, Fighter& monster, float dt) {
    if (monster.AnchorPosition().y < monster.march.goal.y) return LetGo(battle, monster);
    const float step = 2 * SpeedOf(monster) * dt;
    monster.at.y -= step;
    TellWallDistance(battle, monster, step);
}

// What its own row leaves at 0, a summon has from its hero.
void Inherit(BaseBattle& battle, Fighter& summon) {
    const Fighter* hero = battle.fighters.Get(summon.summoner);
    if (!hero) return;
    double speed = hero->Value(AttrType::AtkSpeed) / whole * hero->Value(AttrType::SummonAtkSpeedPerAtkSpeed);
    for (const auto& own : summon.monster->Attribute) {
        if (own.size() < 2) continue;
        const auto type = AttrType(own[0]);
        if (type == AttrType::AtkSpeed)
            speed += own[1];
        else if (!own[1])
            summon.attributes.SetValue(type, hero->attributes.GetValueF(type));
    }
    summon.attributes.SetValue(AttrType::AtkSpeed, std::trunc(speed));
}
}

float SpeedOf(const Fighter& monster) {
    const float speed = float(monster.attributes.GetValueF(AttrType::Speed)) / whole;
    if (speed <= 0) return 0;
    double slower = std::floor((double(whole) - monster.Value(AttrType::SlowDownResist)) *
                               monster.Value(AttrType::SlowDown) / whole);
    if (const int each = monster.Value(AttrType::SlowDownRate); each >= 1) {  // for every twentieth of his life
        const double most = monster.Value(AttrType::MaxHP);
        const int steps = most > 0 ? int((most - monster.Value(AttrType::HP)) * 20 / most) : 0;
        slower += each * std::min(steps, monster.Value(AttrType::SlowDownRateCount));
    }
    return std::max(1 - float(slower) / whole, 0.f) * speed;
}

void UpdateArriveDistance(Fighter& monster) {
    float distance = 100;
    bool isArmed = false;
    for (const Skill& skill : monster.skills) {
        if (skill.isRemoved || skill.row->SkillActionType != 1 || skill.source == ESkillSourceType::SpecialSkill)
            continue;
        isArmed = true;
        if (skill.row->AttRange != 0) distance = std::min(distance, GetAttRange(monster, *skill.row));
    }
    monster.march.arriveDistance = isArmed ? distance : 0;
}

void Move(BaseBattle& battle, Fighter& fighter, float dt) {
    if (fighter.type == EntityType::Summon) return Inherit(battle, fighter);
    if (dt <= 0 || !CanWalk(fighter) || fighter.IsDead()) return;
    const EMoveType mode = fighter.march.mode;
    const bool isComing = fighter.at.y > inSight && mode < EMoveType::MoveToBlackHoleState;
    switch (isComing ? EMoveType::TracePlayer : mode) {
    case EMoveType::TracePlayer:
        if (WalkToWall(battle, fighter, dt)) Swing(battle, fighter, dt);
        return;
    case EMoveType::RandomMove: return Stroll(battle, fighter, dt);
    case EMoveType::Escape: return KeepDistance(battle, fighter, dt);
    case EMoveType::MoveToBlackHoleState: return FallIn(fighter, dt);
    case EMoveType::Adsorb:
        if (fighter.at.y <= fighter.march.goal.y) fighter.at = fighter.march.goal;
        return;
    case EMoveType::Charge: return Charge(battle, fighter, dt);
    default: LoopClip(fighter, "idle");
    }
}

// A hole is stronger than all else, and each pull remembers how he walked before.
void Pull(Fighter& monster, EMoveType mode, Vec2 to, std::array<float, 3> how) {
    March& march = monster.march;
    const bool isInHole = march.mode == EMoveType::MoveToBlackHoleState;
    if (march.mode != mode) {
        if (isInHole) return;
        const bool isPulled = march.mode == EMoveType::Adsorb || march.mode == EMoveType::Charge;
        if (!isPulled) march.before = march.mode;
        march.mode = mode;
    }
    march.goal = to;
    march.how = how == std::array<float, 3>{} ? std::array{.2f, 4.f, 15.f} : how;
}

void LetGo(BaseBattle& battle, Fighter& monster) {
    March& march = monster.march;
    const auto mode = march.mode;
    if (mode < EMoveType::MoveToBlackHoleState) return;
    march.mode = march.before;
    if (mode == EMoveType::MoveToBlackHoleState) SetState(battle, monster, StateType::Move);
}

eng::Task<> DoCharge(BaseBattle& battle, Fighter& fighter, Vec2 towards, float distance, float speed) {
    const Vec2 way = (towards - fighter.at).unit(), end = fighter.at + way * distance;
    const std::uint32_t stops = 1u << eng::layerNamed("Obstacle") | 1u << eng::layerNamed("Wall");
    while (battle.InBattle() && !fighter.IsDead() && (end - fighter.at).length() > .1f) {
        const float step = std::min(std::max(speed, 1.f) * eng::ins<eng::Time>().dt, (end - fighter.at).length());
        const Vec2 next = fighter.at + way * step;
        if (!eng::ins<eng::Physics>().hits({.from = fighter.at, .to = next, .mask = stops}).empty()) co_return;
        fighter.at = next;
        co_await eng::nextFrame();
    }
}

}
