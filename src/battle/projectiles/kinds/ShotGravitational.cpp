#include "battle/projectiles/Paths.h"

// What is thrown in an arc. One strengthens the wall where it lands, one may leave a hole that pulls pests in.
namespace DAded {
namespace {
constexpr float kLanded = .2f, kWallLanded = .5f;

struct Gravitational {
    bool IsUseCustomParabola{true};  // else it falls freely
    float GravityScale{1}, ThrowHeightRate{.5f};
    bool IsBlackHole{};                          // it may leave a hole where it lands
    int BlackHoleRate{}, BlackHoleEffectId{88};  // of 100
};
FIELDS(Gravitational, IsUseCustomParabola, GravityScale, ThrowHeightRate, IsBlackHole, BlackHoleRate, BlackHoleEffectId)

void Aim(BaseBattle& battle, Shot& shot) {
    const Fighter* target = battle.fighters.Get(shot.target);
    if (target) shot.goal = target->HitPoint();
    shot.memory = {0, 999999};
}

// An arc begins in its thrower's hand. What falls freely is thrown up and aside first.
void Toss(BaseBattle& battle, Shot& shot) {
    Aim(battle, shot);
    if (Own<Gravitational>(shot).IsUseCustomParabola) {
        if (const Fighter* caster = CasterOf(battle, shot)) shot.from = shot.at = caster->AtkPoint();
        return;
    }
    const Vec2 push = shot.way * shot.speed + Vec2{shot.way.x < 0 ? -8.f : 8.f, 5};
    shot.speed = push.length();
    Head(shot, push);
}

// Along its arc; true: it is there.
bool Arch(Shot& shot, float speed, float height) {
    const Arc arc{shot.from, shot.goal, speed, height};
    const bool isThere = shot.age >= arc.Seconds();
    const Vec2 next = isThere ? shot.goal : arc.At(shot.age);
    Head(shot, next - shot.at);
    shot.at = next;
    return isThere;
}

void ToTheWall(BaseBattle& battle, Shot& shot, float dt) {
    if (!Own<Gravitational>(shot).IsUseCustomParabola) {
        const Vec2 fall = shot.way * shot.speed - Vec2{0, Own<Gravitational>(shot).GravityScale * dt};
        Head(shot, fall);
        shot.speed = fall.length();
        shot.at = shot.at + fall * dt;
        return;
    }
    if (!Arch(shot, 4, 2) && (shot.goal - shot.at).length() >= kWallLanded) return;
    battle.shots.End(battle, shot);
    Fighter* caster = battle.fighters.Get(shot.blow.by);
    if (!caster) return;
    for (const auto type : {ConditionType::WallAddHPAtk, ConditionType::WallAddShieldAtk})
        Tell(battle, *caster, {.type = type, .attacker = caster, .target = battle.fighters.Wall(caster->camp)});
}

void LeaveHole(BaseBattle& battle, Shot& shot) {
    const auto& own = Own<Gravitational>(shot);
    if (!own.IsBlackHole || eng::ins<eng::Random>().number(0, 101) > own.BlackHoleRate) return;
    battle.effects.ShowEffect(battle, own.BlackHoleEffectId, shot.at, &shot.blow);
}

const Listed toTheWall{ShotKind{
    .name = "ShotGravitational", .read = ReadOwn<Gravitational>, .launch = Toss, .move = ToTheWall, .comesBack = true}};
const Listed bullet{ShotKind{.name = "ShotGravitationalBullet",
                             .read = ReadOwn<Gravitational>,
                             .launch = Aim,
                             .move =
                                 [](BaseBattle& battle, Shot& shot, float) {
                                     Follow(battle, shot);
                                     if (Arch(shot, 6, Own<Gravitational>(shot).ThrowHeightRate) ||
                                         (shot.goal - shot.at).length() < kLanded)
                                         battle.shots.End(battle, shot);
                                 },
                             .end = LeaveHole}};
const Listed longer{ShotKind{.name = "ShotGravitationalBulletLong",
                             .read = ReadOwn<Gravitational>,
                             .launch = Aim,
                             .move = [](BaseBattle& battle, Shot& shot, float) {
                                 Follow(battle, shot);
                                 Landing landing{shot.memory[0], shot.memory[1]};
                                 const bool isThere = Arch(shot, 6, .5f);
                                 const bool hasLanded = landing.Has(std::abs(shot.at.y - shot.goal.y)) || isThere;
                                 shot.memory = {landing.greatest, landing.least};
                                 if (!hasLanded) return;
                                 if (Fighter* target = battle.fighters.Get(shot.target)) OnHit(battle, shot, *target);
                                 battle.shots.End(battle, shot);
                             }}};
}
}
