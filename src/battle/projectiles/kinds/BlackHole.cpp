#include "battle/projectiles/Paths.h"

// Pulls in whoever is near until it closes, and then its skill may strike there.
namespace DAded {
namespace {
constexpr float kClosing = .5f;  // seconds before its end in which it strikes

struct BlackHole {
    float Range{3}, MinGlissadeDis{.2f}, GlissadeSpeedRate{4}, GlissadeAngleRate{15};
    int EffectFinishSkillId{};
};
FIELDS(BlackHole, Range, MinGlissadeDis, GlissadeSpeedRate, GlissadeAngleRate, EffectFinishSkillId)

void Open(BaseBattle& battle, Shot& shot) {
    const auto& own = Own<BlackHole>(shot);
    shot.isAsleep = true;  // it touches nobody
    battle.targets.SelectRangTargets(battle, shot.at, own.Range, shot.struck);
    for (FighterId id : shot.struck)
        if (Fighter* each = battle.fighters.Get(id); each && each->Value(AttrType::AdsorbResistances) < 1)
            Pull(*each, EMoveType::MoveToBlackHoleState, shot.at,
                 {own.MinGlissadeDis, own.GlissadeSpeedRate, own.GlissadeAngleRate});
}

void Close(BaseBattle& battle, Shot& shot) {
    for (FighterId id : shot.struck)
        if (Fighter* each = battle.fighters.Get(id); each && each->march.mode == EMoveType::MoveToBlackHoleState)
            LetGo(battle, *each);
}

const Listed kind{ShotKind{.name = "BlackHoleThrownBullet",
                           .read = ReadOwn<BlackHole>,
                           .launch = Open,
                           .move =
                               [](BaseBattle& battle, Shot& shot, float) {
                                   const int skill = Own<BlackHole>(shot).EffectFinishSkillId;
                                   if (!skill || shot.memory[0] != 0 || shot.age < shot.cfg->FlyTime - kClosing) return;
                                   shot.memory[0] = 1;
                                   OnDoNextSkill(battle, shot.blow, skill, {}, {&shot.at, 1});
                               },
                           .end = Close}};
}
}
