#include "meta/player/FuncPushManager.h"

#include "data/LocalDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/CommonTables.h"

namespace ZavUroz {
using MainGame::PlayerManager;

FuncPushManager::FuncPushManager() : data_(Tessel::LocalDataManager::Ins().GetData<FuncPushData>()) {}
FuncPushManager& FuncPushManager::Ins() { return eng::ins<FuncPushManager>(); }

bool FuncPushManager::CheckFuncPushed(PlayerSystemUnlock system) {
    auto& player = PlayerManager::Ins();
    const auto* row = player.SystemUnlock(system);
    if (!row) return false;
    if (row->IsPopView) return data_.FuncPush->has(row->SystemUnlock);
    if (player.CheckSystemUnlock(system)) SaveData(system);
    return true;
}

void FuncPushManager::SaveData(PlayerSystemUnlock system) {
    const std::string name(eng::nameOf(system));
    if (data_.FuncPush->has(name)) return;
    data_.FuncPush.Edit()[name] = true;
    eng::ins<eng::Events>().send(EventConfig::SystemUnlockFirst, {name});
    if (system == PlayerSystemUnlock::Task7Day) PlayerManager::Ins().SetSevenUnlockTime(true);
}

}
