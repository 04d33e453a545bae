#include "meta/items/TicketClock.h"

#include "data/sdk/TAEvents.h"
#include "meta/common/GameConfig.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/player/PlayerManager.h"

namespace ZavUroz {
namespace {

using GameConfig::Level::RefreshTime;

int Missing() {
    return MainGame::PlayerManager::Ins().GetTickLimit() - SimDataManager::Ins().GetResItemNum(ItemId::Ticket);
}

}

int TicketClock::SecondsToNext() const {
    if (Missing() <= 0) return 0;
    if (!TimeManager::Ins().IsSet()) return RefreshTime;
    const std::int64_t next = SimDataManager::Ins().LevelDB.Timing + RefreshTime;
    return int(std::clamp<std::int64_t>(next - TimeManager::Ins().GetCurSeconds(), 1, RefreshTime));
}

void TicketClock::Update(float) {
    const auto& time = TimeManager::Ins();
    if (!time.IsSet() || !time.IsAppFocus) return;
    const std::int64_t now = time.GetCurSeconds();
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
    SimDataManager::Ins().Add(ItemId::Ticket, std::min(grown, missing),
                              {.reason = Tessel::SDK::Analytics::TAEvents::NewResChangeReason::TimeRecoverTicket});
}

}
