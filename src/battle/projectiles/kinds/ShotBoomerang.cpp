#include "battle/projectiles/Paths.h"

// Flies out, may wait where its target stood, and comes back to its thrower.
namespace DAded {
namespace {
constexpr float kCaught = .1f, kNear = .4f;

struct Boomerang {
    float ReturnSpeed{1.2f}, returnLimit{60};  // ticks
    bool ReturnLimitAutoScale{}, IsStayAtTheTargetPoint{};
    Vec2 standbyPos{0, 7};
};
FIELDS(Boomerang, ReturnSpeed, returnLimit, ReturnLimitAutoScale, IsStayAtTheTargetPoint, standbyPos)

void Throw(BaseBattle& battle, Shot& shot) {
    const Fighter* target = battle.fighters.Get(shot.target);
    shot.goal = target ? target->at : Own<Boomerang>(shot).standbyPos;
}

void Return(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<Boomerang>(shot);
    float& isWaiting = shot.memory[0];
    const float limit =
        own.returnLimit * (own.ReturnLimitAutoScale && shot.speed > 0 ? own.returnLimit / shot.speed : 1);
    if (FramesOf(shot.age) < limit) {
        if (isWaiting != 0) return;
        shot.at = shot.at + shot.way * (shot.speed * dt);
        if (own.IsStayAtTheTargetPoint && (shot.goal - shot.at).length() <= kNear * eng::ins<eng::Time>().scale)
            isWaiting = 1;
        return;
    }
    const Fighter* home = CasterOf(battle, shot);
    if (!home || !home->isActive) return battle.shots.End(battle, shot);
    const Vec2 back = home->AtkPoint() - shot.at;
    Head(shot, back);
    shot.at = shot.at + back.unit() * std::min(shot.speed * own.ReturnSpeed * dt, back.length());
    if ((home->AtkPoint() - shot.at).length() < kCaught) battle.shots.End(battle, shot);
}

const Listed kind{ShotKind{.name = "ShotBoomerang", .read = ReadOwn<Boomerang>, .launch = Throw, .move = Return}};
const Listed derive{ShotKind{
    .name = "ShotBoomerangDerive", .read = ReadOwn<Boomerang>, .launch = Throw, .move = Return, .leave = LetGoOfFoe}};
}
}
