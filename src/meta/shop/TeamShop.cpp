#include "meta/shop/TeamShop.h"

#include "engine/text.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/shop/GiftPackTool.h"

namespace ZavUroz::TeamShop {

namespace {
auto& RefreshTime() { return TeamUpManager::Ins().Data.ShopRefreshTime; }
std::int64_t Next() { return std::int64_t(eng::parseReal(*RefreshTime())); }
}

bool Renew() {
    const std::int64_t now = TimeManager::Ins().GetCurSeconds();
    const std::int64_t next = CommonTools::NextWeek(now);
    if (!TimeManager::Ins().IsSet() || (now < Next() && Next() <= next)) return false;  // or the clock was ahead
    RefreshTime() = std::to_string(next);
    GiftPackTool::GiftTimesReset(int(EGiftType::TeamShop), 0);
    return true;
}

std::int64_t SecondsToRefresh() { return std::max<std::int64_t>(Next() - TimeManager::Ins().GetCurSeconds(), 0); }

}
