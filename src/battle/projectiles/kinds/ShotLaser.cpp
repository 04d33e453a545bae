#include "battle/projectiles/Paths.h"

// A beam that grows out of its caster and goes no farther than the first foe it meets. It lasts as long as its volley.
namespace DAded {
namespace {
constexpr float kScreen = 2 * 9.6f * 16 / 9 * 1.25f;

struct Laser {
    bool FollowTarget{};  // reaches as far as its target, and strikes all on the way
    bool IsPacket{};      // flies on when its volley is over
    int AddedMaxDistance{};
};
FIELDS(Laser, FollowTarget, IsPacket, AddedMaxDistance)

void Grow(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<Laser>(shot);
    const Fighter* caster = CasterOf(battle, shot);
    const Fighter* target = battle.fighters.Get(shot.target);
    if (!caster || !caster->isActive) return battle.shots.End(battle, shot);
    float& length = shot.memory[0];
    if (own.IsPacket && !battle.shots.IsUnderWay(shot.volley)) {
        shot.at = shot.at + shot.way * (shot.speed * dt);
        shot.tail = shot.at - shot.way * length;
        return;
    }
    shot.tail = caster->AtkPoint();
    float most = kScreen + float(own.AddedMaxDistance);
    if (own.FollowTarget) {
        if (!target || target->IsDead()) return battle.shots.End(battle, shot);
        Head(shot, target->HitPoint() - shot.tail);
        most = (target->HitPoint() - shot.tail).length();
    } else {
        for (const Shot::Touch& touch : shot.inside)  // his own wall lets it pass
            if (const Fighter* met = battle.fighters.Get(touch.who); met && IsFoe(*caster, *met))
                most = std::min(most, (touch.point - shot.tail).length());
    }
    length = std::min(length + shot.speed * dt, most);
    shot.at = shot.tail + shot.way * length;
}
const Listed laser{ShotKind{.name = "ShotLaser", .read = ReadOwn<Laser>, .move = Grow}},
    mask{ShotKind{.name = "ShotLaserMask", .read = ReadOwn<Laser>, .move = Grow}},
    follow{ShotKind{.name = "ShotLaserFollow", .read = ReadOwn<Laser>, .move = Grow}};
}
}
