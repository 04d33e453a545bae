#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/TesselLog.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/ItemTables.h"

#include <fmt/format.h>

// Which parts of the game are open: the rows of SystemUnlockCfg.
using namespace ZavUroz;

namespace MainGame {

void PlayerManager::ReadUnlocks() {
    for (const auto& row : TableManager::Ins().Rows<SystemUnlockCfg>()) {
        const auto system = eng::named<PlayerSystemUnlock>(row.SystemUnlock);
        if (!system) {
            TesselLog::LogError(fmt::format("SystemUnlockCfg names no part of the game: {}", row.SystemUnlock));
            continue;
        }
        const auto place = static_cast<std::size_t>(*system);
        if (place >= systemUnlocks_.size()) systemUnlocks_.resize(place + 1);
        if (systemUnlocks_[place])
            TesselLog::LogError(fmt::format("SystemUnlockCfg表功能{}重复 (it has two rows)", row.SystemUnlock));
        systemUnlocks_[place] = &row;
    }
}

const SystemUnlockCfg* PlayerManager::SystemUnlock(PlayerSystemUnlock system) {
    if (systemUnlocks_.empty()) ReadUnlocks();
    const auto place = static_cast<std::size_t>(system);
    if (place < systemUnlocks_.size() && systemUnlocks_[place]) return systemUnlocks_[place];
    TesselLog::LogError(fmt::format("{}功能不在SystemUnlock表中，请检查 (it has no row)", eng::nameOf(system)));
    return nullptr;
}

bool PlayerManager::CheckUnlockCondition(int type, int parameter, SystemUnlockStruct& why) const {
    why.Type = SystemUnlockCondition(type);
    why.UnlockLv = 0;
    switch (why.Type) {
    case SystemUnlockCondition::Default: return true;
    case SystemUnlockCondition::PassLv: why.UnlockLv = parameter; return parameter <= CommonTools::GetCurPassLv();
    case SystemUnlockCondition::PlayerLv: why.UnlockLv = parameter; return PlayerData.Lv >= parameter;
    default: return false;
    }
}

bool PlayerManager::CheckSystemUnlock(PlayerSystemUnlock system, SystemUnlockStruct* why, bool isPushUnlock) {
    SystemUnlockStruct condition;
    const auto* row = SystemUnlock(system);
    bool isOpen = row && CheckUnlockCondition(row->Type1, row->Pram1, condition) &&
                  CheckUnlockCondition(row->Type2, row->Pram2, condition);
    if (row && isPushUnlock) isOpen = FuncPushManager::Ins().CheckFuncPushed(system) && isOpen;
    if (why) {
        if (row) condition.SystemName = row->SystemName;
        *why = std::move(condition);
    }
    if (!isOpen || PlayerData.SystemUnlockFlag->has(int(system))) return isOpen;

    PlayerData.SystemUnlockFlag.Edit()[int(system)] = true;
    TASDK::Ins().Track(ta::SystemUnlock{.system_name = row->SystemUnlock});
    return true;
}

bool PlayerManager::CheckSystemCanShow(PlayerSystemUnlock system) {
    if (CheckSystemUnlock(system, nullptr, true)) return true;
    const auto* row = SystemUnlock(system);
    SystemUnlockStruct unused;
    return row && row->ShowLockType != 0 && CheckUnlockCondition(row->ShowLockType, row->ShowLockPram, unused);
}

std::string PlayerManager::GetSystemUnlockIcon(PlayerSystemUnlock system) {
    const auto* row = SystemUnlock(system);
    return row ? row->Icon : "";
}

std::string PlayerManager::SystemUnlockHud(const SystemUnlockStruct& why, bool isShowHud, bool showSystemName) const {
    auto& texts = LanguageManager::Ins();
    Tip tip;
    tip.IsRefusal = true;
    const auto say = [&](const char* key, auto... values) {
        tip.LanguageId = key;
        tip.Content = eng::fill(texts.GetString(key), values...);
    };
    switch (why.Type) {
    case SystemUnlockCondition::PlayerLv:
        if (TableManager::Ins().Find<PlayerExpCfg>(why.UnlockLv))
            say("PROSPERITY_UNLOCK_SYSTEM", why.UnlockLv);
        else
            say("System_Closed");  // nobody can reach that level
        break;
    case SystemUnlockCondition::Build: say("EXPAND_NEED_NOENOUGH_TIPS", texts.GetString(why.NameKey)); break;
    case SystemUnlockCondition::PassLv: {
        const auto [chapter, level] = SimTools::GetBoxChapterLevel(why.UnlockLv);
        say("PASSMAIN_UNLOCK_SYSTEM", chapter, level);
        break;
    }
    default: break;
    }
    if (showSystemName && !why.SystemName.empty())
        tip.Content += " [color=#FFF600]" + texts.GetString(why.SystemName) + "[/color]";
    if (isShowHud && why.Type != SystemUnlockCondition::Default && Displays::Ins().ShowTip)
        Displays::Ins().ShowTip(tip);
    return tip.Content;
}

}
