#include "battle/projectiles/Paths.h"

// A beam that grows out of its caster and goes no farther than the first foe it meets. It lasts as long as its volley.
namespace DAded {
namespace {
constexpr float kScreen = 2 * 9.6f * 16 / 9 * 1.25f;

struct Laser {
    bool IsPacket{};  // flies on when its volley is over, unless it has struck somebody
    int AddedMaxDistance{};
};
FIELDS(Laser, IsPacket, AddedMaxDistance)

// One that follows reaches as far as its target, and strikes all on the way.
template <bool follows> void Grow(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<Laser>(shot);
    const Fighter* caster = CasterOf(battle, shot);
    const Fighter* target = battle.fighters.Get(shot.target);
    if (!caster || !caster->isActive) return battle.shots.End(battle, shot);
    float& length = shot.memory[0];
    const auto emitter = battle.shots.EmitterOf(battle, shot);
    const bool isLoose = shot.volley && !emitter;
    shot.isPulsing = !follows && !isLoose;
    if (isLoose) {
        if (!own.IsPacket) return battle.shots.End(battle, shot);
        shot.emitter = -1;  // the next one may leave
        shot.at = shot.at + shot.way * (shot.speed * dt);
        shot.tail = shot.at - shot.way * length;
        return;
    }
    if (emitter) {  // it turns with its volley
        shot.from = emitter->at;
        Head(shot, eng::heading(emitter->turn));
    }
    shot.tail = shot.from;
    float most = kScreen + float(own.AddedMaxDistance);
    if (follows) {
        if (!target || target->IsDead()) return battle.shots.End(battle, shot);
        Head(shot, target->HitPoint() - shot.tail);
        most = (target->HitPoint() - shot.tail).length();
    } else {
        for (const Shot::Touch& touch : shot.inside) most = std::min(most, (touch.point - shot.tail).length());
    }
    length = std::min(length + shot.speed * dt, most);
    shot.at = shot.tail + shot.way * length;
}

void Burn(BaseBattle& battle, Shot& shot, Fighter& target) {
    OnHit(battle, shot, target);
    if (Own<Laser>(shot).IsPacket && battle.shots.IsUnderWay(shot.volley)) battle.shots.End(battle, shot);
}

template <bool follows = false> ShotKind LaserKind(std::string_view name) {
    return {.name = name, .read = ReadOwn<Laser>, .launch = HoldOn, .move = Grow<follows>, .touch = Burn};
}
const Listed laser{LaserKind("ShotLaser")}, mask{LaserKind("ShotLaserMask")},
    follow{LaserKind<true>("ShotLaserFollow")};
}
}
