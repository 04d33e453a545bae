#include "ui/battle/BagAdWindows.h"

#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "framework/WindowExample.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/tables/DataManager.h"
#include "ui/battle/XCommonTools.h"
#include "ui/offers/MonthCardWindow.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(BagAdRefresh, "X_BagAdRefreshWin", UILayer::PopWin, CacheTime::Once)
EXAMPLE(BagAdRefresh, &Fought(), std::make_shared<bool>())
WINDOW(BagAdPop, "X_BagAdPopWin", UILayer::PopWin, CacheTime::Once)
EXAMPLE(BagAdPop, &Fought(), 3, [](bool) {})

eng::Task<bool> WatchInBattle(const BaseBattle& battle, EAdFor what, std::string textKey, std::function<void()> grant) {
    auto ifItLasts = [life = battle.bag.Life(), grant = std::move(grant)] {
        if (!life.expired()) grant();
    };
    return XCommonTools::GetForAd(what, std::move(textKey), std::move(ifItLasts));
}

void BagAdRefreshPresenter::OnOpened(BaseBattle* battle, std::shared_ptr<bool> isWanted) {
    const int most = DataManager::GlobalCfgs(GlobalConfig::GridAdRefreshMaxTimes).Int();
    view->action->set({{"text_remainTimes", fmt::format("{}{}/{}", LanguageManager::Ins().GetString("Fight_Main_19"),
                                                        battle->bag.VideosLeft(), most)},
                       {"film", CheckCombatAd()},
                       {"btn_submit/n7", CheckCombatAd()}});
    view->banner->visible = CheckCombatAd() && !MonthCardTool::IsMonthCardValid(MonthCardType::AD);
    view->card->set("title", PriceOfCard(MonthCardType::AD, MonthCardDurationType::Week));
    OnTap(*view->card, [this] {
        Close();
        UIManager::Ins().ShowWindow<AdMonthCardPresenter>();
    });
    OnTap(*view->close, [this] { Close(); });
    OnTap(*view->submit, [this, isWanted] {
        *isWanted = true;
        Close();
    });
}

void BagAdPopPresenter::OnOpened(BaseBattle* battle, int itemSize, std::function<void(bool)> answer) {
    SpecialItemCfg bed;
    bed.ItemSize = itemSize;
    const RoleEntity role{.SpecialItemCfg = &bed};
    constexpr float step = 110;
    const auto [left, right] = std::ranges::minmax(role.Shape(), {}, &eng::Int2::x);
    const float middle = (view->shape->width - step * float(left.x + right.x + 1)) / 2;
    int next = 0;
    for (const eng::Int2 cell : role.Shape()) {
        auto& tile = view->shape->get(fmt::format("cell_{}", next++));
        tile.visible = true;
        tile.x = middle + step * float(cell.x);
        tile.y = step * float(cell.y);
    }
    OnTap(*view->close, [this, answer] {
        answer(false);
        Close();
    });
    OnTap(*view->submit, [this, battle, answer]() -> eng::Task<> {
        TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_grid"});
        if (co_await WatchInBattle(*battle, EAdFor::Cells, "AD_WATCH_Grid", [answer] { answer(true); })) Close();
    });
}

}
