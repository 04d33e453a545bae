#include "battle/projectiles/Paths.h"

#include <cmath>

// Effects and things of the map that strike whoever is inside when they begin, or in pulses.
namespace DAded {
void LetGoOfFoe(BaseBattle& battle, Shot& shot, Fighter& target) {
    const Fighter* caster = CasterOf(battle, shot);
    if (caster && IsFoe(*caster, target)) LeaveArea(battle, shot.blow, target);
}

namespace {
void Still(BaseBattle&, Shot&, float) {}

struct Thrown {
    float ColliderTime{.2f};        // seconds in which it strikes
    float DelayTime{}, Interval{};  // before the first pulse, and between two
    int Times{1};
};
FIELDS(Thrown, ColliderTime, DelayTime, Interval, Times)

void Pulse(BaseBattle&, Shot& shot, float) {
    const auto& own = Own<Thrown>(shot);
    const float since = shot.age - own.DelayTime, each = own.ColliderTime + own.Interval;
    const bool wasAsleep = std::exchange(shot.isAsleep, since < 0 || since >= each * float(own.Times) ||
                                                            std::fmod(since, each) >= own.ColliderTime);
    if (wasAsleep && !shot.isAsleep) shot.struck.clear();
}

// Who comes later is spared, but he who was struck stays inside until he leaves, or until it is gone.
const Listed thrown{ShotKind{.name = "ThrownBullet",
                             .read = ReadOwn<Thrown>,
                             .move = Still,
                             .touch =
                                 [](BaseBattle& battle, Shot& shot, Fighter& target) {
                                     if (shot.age < Own<Thrown>(shot).ColliderTime) StrikeOnce(battle, shot, target);
                                 },
                             .leave = LetGoOfFoe}};
const Listed pulsing{ShotKind{.name = "DelayPeriodBullet",
                              .read = ReadOwn<Thrown>,
                              .launch = [](BaseBattle&, Shot& shot) { shot.isAsleep = true; },
                              .move = Pulse,
                              .touch = StrikeOnce,
                              .leave = LetGoOfFoe}};

// Things of the map strike who steps on them; elites know better.
const Listed element{ShotKind{.name = "BattleElementTrigger",
                              .move = Still,
                              .touch =
                                  [](BaseBattle& battle, Shot& shot, Fighter& target) {
                                      if (target.type == EntityType::Monster || target.type == EntityType::Boss)
                                          Strike(battle, shot.blow, target, 0, shot.crit);
                                  },
                              .leave =
                                  [](BaseBattle& battle, Shot& shot, Fighter& target) {
                                      if (target.IsMonster()) LeaveArea(battle, shot.blow, target);
                                  }}};

void StrikeFoe(BaseBattle& battle, Shot& shot, Fighter& target) {
    const Fighter* caster = CasterOf(battle, shot);
    if (caster && IsFoe(*caster, target)) Strike(battle, shot.blow, target, 0, shot.crit);
}

// A beam from its place to above its target, wherever he goes: each one who comes in is struck.
const Listed wiring{ShotKind{.name = "LaserWiringBullet",
                             .move =
                                 [](BaseBattle& battle, Shot& shot, float) {
                                     constexpr Vec2 above{0, 2};
                                     const Fighter* target = battle.fighters.Get(shot.target);
                                     if (target && target->isActive) shot.goal = target->at + above;
                                     shot.tail = shot.from;
                                     shot.at = shot.goal;
                                 },
                             .touch = StrikeFoe,
                             .leave = LetGoOfFoe}};

// A weapon in somebody's hand. It strikes whoever it meets while he attacks.
const Listed melee{ShotKind{.name = "MeleeWeapon",
                            .move =
                                [](BaseBattle& battle, Shot& shot, float) {
                                    const Fighter* holder = CasterOf(battle, shot);
                                    if (!holder || !holder->isActive) return battle.shots.End(battle, shot);
                                    shot.isAsleep = !holder->isAttacking;
                                    shot.at = shot.tail = holder->AtkPoint();
                                },
                            .touch = StrikeFoe,
                            .leave = LetGoOfFoe}};

// A pest's cloud. Only the first hero breathes it.
const Listed cloud{
    ShotKind{.name = "WuRanBullet", .move = Still, .touch = [](BaseBattle& battle, Shot& shot, Fighter& target) {
                 const Fighter* caster = CasterOf(battle, shot);
                 if (caster && caster->IsMonster() && &target == battle.fighters.Hero())
                     Strike(battle, shot.blow, target, 0, shot.crit);
             }}};

// Zones that open after a while, all at once: round, or as long and high as their file says.
struct Repel {
    float DelayTime{5}, Range{3}, SizeX{}, SizeY{};
};
FIELDS(Repel, DelayTime, Range, SizeX, SizeY)

void Open(BaseBattle&, Shot& shot, float) {
    const auto& own = Own<Repel>(shot);
    const Vec2 half = own.SizeX > 0 ? Vec2{own.SizeX / 2, own.SizeY / 2} : Vec2{own.Range, own.Range};
    shot.isAsleep = shot.age < own.DelayTime;
    shot.radius = std::min(half.x, half.y);
    const Vec2 end = half - Vec2{shot.radius, shot.radius};
    shot.tail = shot.from - end;
    shot.at = shot.from + end;
}

ShotKind Zone(std::string_view name) {
    return {.name = name,
            .read = ReadOwn<Repel>,
            .launch = [](BaseBattle&, Shot& shot) { shot.isAsleep = true; },
            .move = Open,
            .touch = StrikeOnce};
}
const Listed circle{Zone("CircleRepelTrigger")}, box{Zone("BoxRepelTrigger")};
}
}
