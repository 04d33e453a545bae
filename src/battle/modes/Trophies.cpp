#include "battle/modes/Trophies.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"

#include <cmath>

namespace DAded {

void Trophies::AddDrop(BaseBattle& battle, const Fighter& dead) {
    const bool isLastWave = battle.waves.CurrentWaveIndex + 1 >= std::ssize(battle.waves.All);
    // They would buy nothing; and in the night of the imps each pest pays its price
    const bool hasCoins = !isLastWave && battle.BattleData.BattleType != CombatType::Devils;
    for (const auto& [id, count] : RewardTools::RollDrop(dead.monster->Drop).items) {
        const auto* row = TableManager::Ins().Find<DropCfg>(id);
        if (!hasCoins && id == DataManager::GlobalCfgs(GlobalConfig::AddMoneyDropId).Int()) continue;
        if (row && row->Type == int(EDropType::XRandomBox) &&
            !PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::XEquipBox))
            continue;
        if (!row) drops[id] += count;
        battle.drops.Spawn(battle, id, row ? count : 1, dead.at, isLastWave && dead.type == EntityType::Boss);
    }
}

void Trophies::AddReward(BaseBattle& battle, int id, int count) {
    constexpr int nothing = 2222;
    if (id == nothing) return;
    if (id != DataManager::GlobalCfgs(GlobalConfig::AddMoneyDropId).Int()) {
        drops[id] += count;
        return;
    }
    battle.player.SilverCoin += count;  // no skill hears of it
    battle.player.TotalSliverCoin += count;
}

void Trophies::AddExp(BaseBattle& battle, const eng::OrderedMap<int, int>& left, int exp) const {
    const Fighter* hero = battle.fighters.Hero();
    const double gain = 10000 + (hero ? hero->Value(AttrType::ExpGain) : 0);
    for (const auto& [id, count] : left) {
        const auto* row = TableManager::Ins().Find<DropCfg>(id);
        if (row && row->Type == int(EDropType::DAdedCoin))
            ChangeUpgradeExp(battle, int(std::floor(gain * exp / 10000)));
    }
}

bool Trophies::AddDrop(int id, float chance, int count) {
    if (chance < eng::ins<eng::Random>().real(1, 10000)) return false;
    drops[id] += count;
    return true;
}

}
