#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"

#include <fmt/format.h>

namespace DAded {

BaseBattle* BattleManager::CreateBattle(CombatType type, int level) {
    battle_.reset();
    const BattleKind* found{};
    for (const auto* kind = Listed<BattleKind>::first; kind; kind = kind->next)
        if (kind->type == type && (kind->level == level || (!kind->level && !found))) found = kind;
    if (found)
        battle_ = found->make(level);
    else
        eng::log(eng::Level::Error, fmt::format("战斗创建未实现 (there is no battle of the kind {})", int(type)));
    return battle_.get();
}

BaseBattle* BattleManager::Battle() const { return battle_.get(); }

void BattleManager::Update(float dt) {
    if (battle_) battle_->Frame(dt);
}

void BattleManager::FixedUpdate(float dt) {
    if (battle_) battle_->FixedStep(dt);
}

void BattleManager::ExitScene(BaseScene*) {
    if (battle_) battle_->Leave();
    battle_.reset();
    // They were meant for that one.
    eng::ins<FastForward>().isOn = eng::ins<DamageMeter>().isShown = eng::ins<HelpLines>().areShown = false;
    eng::ins<ShootingRange>() = {};
}

}
