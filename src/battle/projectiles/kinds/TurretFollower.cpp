#include "battle/scene/BaseBattle.h"

#include <cmath>

// Stays where it was put and turns to whoever is nearest.
namespace DAded {
namespace {
struct TurretFollower {
    float TargetingSpeed{10};
    int RecalculationFPS{1};  // how often a second it looks for somebody nearer; 0: always
};
FIELDS(TurretFollower, TargetingSpeed, RecalculationFPS)

FighterId Nearest(const BaseBattle& battle, const Shot& shot) {
    const Fighter* nearest = nullptr;
    for (const Group group : {Group::Monsters, Group::Bosses})
        for (const Fighter* each : battle.fighters.All(group))
            if (each->isActive && !each->IsDead() &&
                (!nearest || (each->at - shot.at).length() < (nearest->at - shot.at).length()))
                nearest = each;
    return nearest ? nearest->id : FighterId{};
}

const Listed kind{ShotKind{
    .name = "TurretFollower", .read = ReadOwn<TurretFollower>, .move = [](BaseBattle& battle, Shot& shot, float dt) {
        const auto& own = Own<TurretFollower>(shot);
        auto& sinceLook = shot.memory[0];
        sinceLook += dt;
        const Fighter* target = battle.fighters.Get(shot.target);
        if (!target || target->IsDead() || sinceLook * float(own.RecalculationFPS) >= 1 || !own.RecalculationFPS) {
            shot.target = Nearest(battle, shot);
            target = battle.fighters.Get(shot.target);
            sinceLook = 0;
        }
        shot.tail = shot.at;
        if (!target) return;
        const float left = std::remainder(eng::angleOf(target->at - shot.at) - eng::angleOf(shot.way), 360.f);
        Head(shot, eng::heading(eng::angleOf(shot.way) + left * std::min(1.f, dt * own.TargetingSpeed)));
    }}};
}
}
