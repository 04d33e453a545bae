#include "battle/scene/BaseBattle.h"
#include "meta/common/TimeManager.h"
#include "meta/player/PlayerManager.h"

#include <fmt/format.h>

namespace DAded {
constexpr float stampEach = 60;  // seconds

BaseBattle* BattleManager::CreateBattle(CombatType type, int level) {
    battle_.reset();
    const BattleKind* found{};
    for (const auto* kind = Listed<BattleKind>::first; kind; kind = kind->next)
        if (kind->type == type && (kind->level == level || (!kind->level && !found))) found = kind;
    if (found)
        battle_ = found->make(level);
    else
        eng::log(eng::Level::Error, fmt::format("There is no battle of the kind {}", int(type)));
    return battle_.get();
}

BaseBattle* BattleManager::Battle() const { return battle_.get(); }

void BattleManager::Update(float dt) {
    if (!battle_) return;
    battle_->Frame(dt);
    if (dt <= 0) return;
    sinceStamp_ += eng::ins<eng::Time>().realDt;
    if (sinceStamp_ < stampEach) return;
    sinceStamp_ -= stampEach;
    PlayerManager::Ins().PlayerData.OfflineTime.Note(int(TimeManager::Ins().GetCurSeconds()));
}

void BattleManager::FixedUpdate(float dt) {
    if (battle_) battle_->FixedStep(dt);
}

void BattleManager::ExitScene(BaseScene*) {
    if (battle_) battle_->Leave();
    battle_.reset();
}

}
