#include "battle/projectiles/Paths.h"

// Beams with a length of their own: one grows and then turns, one sweeps over the field, one shows itself late.
namespace DAded {
namespace {
struct RotateLaser {
    float IncreaseSpeed{.1f}, TargetLength{5}, RotateSpeed{30}, RotateTime{4};
};
FIELDS(RotateLaser, IncreaseSpeed, TargetLength, RotateSpeed, RotateTime)

void GrowAndTurn(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<RotateLaser>(shot);
    float& length = shot.memory[0];
    if (length < own.TargetLength)
        length = std::min(length + own.IncreaseSpeed * dt, own.TargetLength);
    else
        Head(shot, eng::rotated(shot.way, own.RotateSpeed * dt));
    shot.tail = shot.from;
    shot.at = shot.from + shot.way * length;
    const float seconds = own.TargetLength / own.IncreaseSpeed + own.RotateTime;
    if (shot.age * 2 >= seconds) battle.shots.End(battle, shot);  // two clocks add up
}

struct HoldBigLaser {
    float LaserStartAngle{45}, LaserEndAngle{135}, DurationAnglePerFrame{1}, Length{14};
};
FIELDS(HoldBigLaser, LaserStartAngle, LaserEndAngle, DurationAnglePerFrame, Length)

void Sweep(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<HoldBigLaser>(shot);
    const Fighter* caster = CasterOf(battle, shot);
    const float to = own.LaserEndAngle - own.LaserStartAngle,
                behind = caster && caster->camp == ECamp::Opponent ? 180 : 0;
    float& turned = shot.memory[0];
    if (battle.InBattle()) turned += own.DurationAnglePerFrame * FramesOf(dt);
    Head(shot, eng::heading(own.LaserStartAngle + behind + std::min(turned, std::abs(to)) * (to < 0 ? -1.f : 1.f)));
    shot.tail = shot.from;
    shot.at = shot.from + shot.way * own.Length;
    if (turned >= std::abs(to)) battle.shots.End(battle, shot);
}

struct LaserSelf {
    float DelayTime{1}, Length{6};
};
FIELDS(LaserSelf, DelayTime, Length)

void Wait(BaseBattle&, Shot& shot, float) {
    shot.isAsleep = shot.age < Own<LaserSelf>(shot).DelayTime;
    shot.tail = shot.from;
    shot.at = shot.from + shot.way * Own<LaserSelf>(shot).Length;
}

const Listed turning{ShotKind{.name = "ShotRotateLaser", .read = ReadOwn<RotateLaser>, .move = GrowAndTurn}};
const Listed sweeping{ShotKind{.name = "ShotHoldBigLaser", .read = ReadOwn<HoldBigLaser>, .move = Sweep}};
const Listed late{ShotKind{.name = "ShotLaserSelf", .read = ReadOwn<LaserSelf>, .move = Wait}};
}
}
