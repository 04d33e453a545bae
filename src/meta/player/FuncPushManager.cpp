#include "meta/player/FuncPushManager.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/CommonTables.h"

namespace ZavUroz {

static bool IsAnnounced(const SystemUnlockCfg& row) { return row.IsPopView && eng::ins<CommonConfig>().isGreeted; }

FuncPushManager::FuncPushManager() : data_(LocalDataManager::Ins().GetData<FuncPushData>()) {}

void FuncPushManager::Init() {
    for (const auto card : {PlayerSystemUnlock::MonthCard, PlayerSystemUnlock::AdMonthCard})
        if (IsCardNew(card)) knownCards_.insert(card);
}

bool FuncPushManager::CheckFuncPushed(PlayerSystemUnlock system) {
    auto& player = PlayerManager::Ins();
    const auto* row = player.SystemUnlock(system);
    if (!row) return false;
    if (IsAnnounced(*row)) return data_.FuncPush->has(row->SystemUnlock);
    if (player.CheckSystemUnlock(system)) SaveData(system);
    return true;
}

bool FuncPushManager::IsCardNew(PlayerSystemUnlock card) const {
    return !knownCards_.contains(card) && PlayerManager::Ins().CheckSystemUnlock(card, nullptr, true);
}

std::vector<PlayerSystemUnlock> FuncPushManager::GetFuncUnlockData() {
    std::vector<PlayerSystemUnlock> due;
    for (const auto& row : TableManager::Ins().Rows<SystemUnlockCfg>()) {
        const auto system = eng::named<PlayerSystemUnlock>(row.SystemUnlock);
        if (system && PlayerManager::Ins().CheckSystemUnlock(*system) && !CheckFuncPushed(*system))
            due.push_back(*system);
    }
    return due;
}

void FuncPushManager::SaveData(PlayerSystemUnlock system) {
    const std::string name(eng::nameOf(system));
    if (data_.FuncPush->has(name)) return;
    data_.FuncPush.Edit()[name] = true;
    eng::ins<eng::Events>().send(EventConfig::SystemUnlockFirst, {name});
    if (system == PlayerSystemUnlock::Task7Day) PlayerManager::Ins().SetSevenUnlockTime(true);
}

}
