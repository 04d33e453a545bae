#include "meta/player/PlayerDB.h"

#include "data/TableManager.h"
#include "meta/common/Times.h"
#include "meta/modes/Define.h"
#include "meta/tables/ShopTables.h"

#include <algorithm>

namespace MainGame {
using ZavUroz::GameConfig::CombatSpeed;

void PlayerDB::SwitchSpeed() { SpeedIndex = (GetSpeedIndex() + 1) % int(std::size(CombatSpeed)); }
int PlayerDB::GetSpeedIndex() const { return std::clamp(*SpeedIndex, 0, int(std::size(CombatSpeed)) - 1); }
float PlayerDB::GetCurShowSpeed() const { return CombatSpeed[GetSpeedIndex()].shown; }
float PlayerDB::GetCurTimeSpeed() const { return CombatSpeed[GetSpeedIndex()].timeScale; }

// There was one offer for the first purchase, and one month card for videos and diamonds.
bool PlayerDB::OnCompatible(const eng::Json&, int oldVer) {
    constexpr int offer = 1;
    auto& bought = NewFirstRechargeBuyIds.Edit();
    auto& boughtAt = NewFirstRechargeBuyTime.Edit();
    auto& received = NewFirstRechargeReceive.Edit();
    const auto add = [](std::vector<int>& list, int value) {
        if (!std::ranges::count(list, value)) list.push_back(value);
    };
    if (IsFirstRecharge) {
        add(bought, offer);
        boughtAt[offer] = FirstRechargeTime;
        received[offer] = FirstRechargeReceive;
    }
    if (IsPotatoGiftBuy == 1 || std::ranges::count(bought, offer)) {
        add(bought, offer);
        if (!boughtAt.has(offer)) boughtAt[offer] = CommonTools::Date2TimeList(CommonTools::GetUtcTimeStamp());
        const auto* row = TableManager::Ins().Find<ZavUroz::FirstRechargeCfg>(offer);
        for (int day = 0; row && day < int(row->Reward.size()); day++) add(received[offer], day);
    }
    if (oldVer <= 2 && MonthCardDeadline > 0) AdMonthCardDeadline = MonthCardDeadline;
    return true;
}

}
