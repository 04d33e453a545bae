#include "meta/items/TicketClock.h"

#include "data/sdk/TAEvents.h"
#include "framework/SceneManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/people/MailManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/DataManager.h"

namespace ZavUroz {
namespace {

using GameConfig::Level::RefreshTime;

int Missing() { return PlayerManager::Ins().GetTickLimit() - SimDataManager::Ins().GetResItemNum(ItemId::Ticket); }

}

void TicketClock::EnterScene(BaseScene* scene) { isBack_ = isBack_ || scene->Name == SceneConfig::SimSceneName; }

void TicketClock::SendOverflow(std::int64_t now) {
    constexpr int letter = 3001;  // EmailCfg
    auto& offline = PlayerManager::Ins().PlayerData.OfflineTime;
    const int missing = Missing(), since = missing > 0 ? SimDataManager::Ins().LevelDB.Timing : offline;
    offline = int(now);
    if (since <= 0 || since > now) return;
    const int grown = int((now - since) / RefreshTime), over = grown - missing;
    if (grown < 1 || over < DataManager::GlobalCfgs(GlobalConfig::OfflineEnergyMin).Int() ||
        SimDataManager::Ins().GetResItemNum(ItemId::Ticket) >=
            DataManager::GlobalCfgs(GlobalConfig::RetainEnergyMax).Int())
        return;
    ItemCounts tickets;
    tickets[ItemId::Ticket] = std::min(over, DataManager::GlobalCfgs(GlobalConfig::OfflineEnergyMax).Int());
    MailManager::Ins().CreateLocalMailFromID(letter, tickets);
}

int TicketClock::SecondsToNext() const {
    if (Missing() <= 0) return 0;
    if (!TimeManager::Ins().IsSet()) return RefreshTime;
    const std::int64_t next = SimDataManager::Ins().LevelDB.Timing + RefreshTime;
    return int(std::clamp<std::int64_t>(next - TimeManager::Ins().GetCurSeconds(), 1, RefreshTime));
}

void TicketClock::Update(float) {
    const auto& time = TimeManager::Ins();
    if (!time.IsSet() || !time.IsAppFocus || !SimTools::IsInCity()) return;
    const std::int64_t now = time.GetCurSeconds();
    if (std::exchange(isBack_, false)) SendOverflow(now);
    const int missing = Missing();
    if (missing <= 0) {
        fullAt_ = now;
        return;
    }
    // A period begins when the first one is missing. The clock may also have been put back.
    auto& since = SimDataManager::Ins().LevelDB.Timing;
    if (since == 0 || since < std::exchange(fullAt_, 0) || since > now) since = int(now);
    const int grown = int((now - since) / RefreshTime);
    if (grown < 1) return;
    since += grown * RefreshTime;
    SimDataManager::Ins().Add(ItemId::Ticket, std::min(grown, missing), {.reason = Reason::TimeRecoverTicket});
}

}
