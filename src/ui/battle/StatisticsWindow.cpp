#include "ui/battle/StatisticsWindow.h"

#include "battle/scene/BaseBattle.h"
#include "ui/battle/XCommonTools.h"

namespace DAded {

WINDOW(Statistics, "X_StatisticsWin", UILayer::PopWin, CacheTime::Once)

void StatisticsPresenter::OnOpened() {
    const auto* battle = BattleManager::Ins().Battle();
    const auto deeds = XCommonTools::GetStatisticsData(battle ? battle->result : BattleResult{});
    view->paper->set("statistics", deeds.heroes.empty());
    XCommonTools::ShowStatistics(*view->heroes, deeds);
}

}
