#include "battle/projectiles/Paths.h"

// Shots that send shots of their own: one as soon as it flies, or all the way; one when it has become slow.
namespace DAded {
namespace {
constexpr float kBursts = 5, kOver = 2;  // speeds

struct Exploding {
    std::string Pattern{};  // a volley
    int ExplodeTimer{1}, SlowdownRate{1};
    bool shootOnce{true};  // else again and again, at the volley's rate
};
FIELDS(Exploding, Pattern, ExplodeTimer, SlowdownRate, shootOnce)

void Emit(BaseBattle& battle, Shot& shot, const eng::PicturePtr& picture = {}) {
    shot.memory[0] = shot.age;
    battle.shots.Fire(battle, Own<Exploding>(shot).Pattern, shot.blow, shot.at, shot.way, picture);
}

bool IsDueAgain(BaseBattle& battle, const Shot& shot) {
    const VolleyCfg* volley = battle.shots.VolleyFile(Own<Exploding>(shot).Pattern);
    return volley && FramesOf(shot.age - shot.memory[0]) >= volley->ShotRate;
}

void Slow(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<Exploding>(shot);
    Fly(battle, shot, dt);
    if (shot.isOver || FramesOf(shot.age) < float(own.ExplodeTimer) * 5) return;
    shot.speed -= dt * float(own.SlowdownRate) * shot.speed / 2;
    if (shot.speed < kOver) return battle.shots.End(battle, shot);
    if (shot.speed < kBursts && (!std::exchange(shot.isUnseen, true) || IsDueAgain(battle, shot))) Emit(battle, shot);
}

const Listed exploding{ShotKind{.name = "ShotExploding", .read = ReadOwn<Exploding>, .move = Slow}};

void EmitAtOnce(BaseBattle& battle, Shot& shot) {
    shot.colour = {};  // the volley's picture goes on to what it sends, its colour to nobody
    Emit(battle, shot, shot.picture);
}

void EmitOnItsWay(BaseBattle& battle, Shot& shot, float dt) {
    Fly(battle, shot, dt);
    if (!Own<Exploding>(shot).shootOnce && IsDueAgain(battle, shot)) Emit(battle, shot, shot.picture);
}

const Listed emitting{
    ShotKind{.name = "ShotEmitPattern", .read = ReadOwn<Exploding>, .launch = EmitAtOnce, .move = EmitOnItsWay}};
}
}
