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
    if (!TimeManager::Ins().IsSet() || now < Next()) return false;
    RefreshTime() = std::to_string(CommonTools::NextWeek(now));
    GiftPackTool::GiftTimesReset(int(EGiftType::TeamShop), 0);
    return true;
}

std::int64_t SecondsToRefresh() { return std::max<std::int64_t>(Next() - TimeManager::Ins().GetCurSeconds(), 0); }

}
