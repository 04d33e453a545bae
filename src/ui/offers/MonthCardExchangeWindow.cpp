#include "ui/offers/MonthCardExchangeWindow.h"

#include "data/sdk/TASDK.h"
#include "engine/text.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/MonthCardTool.h"
#include "ui/city/Arrival.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/offers/MonthCardWindow.h"

namespace ZavUroz {

WINDOW(MonthCardExchange, "MonthCardExchangeWin", UILayer::PopWin, CacheTime::Max)
WINDOW(MonthCardReward, "MonthCardRewardWin", UILayer::RewardWin, CacheTime::Max, {.waitsForOpen = 1})
static const Listed threeDays{WindowExample{"MonthCardReward", [] {
                                                constexpr std::int64_t day = 86400;
                                                MonthCardTool::UpdateMonthCardDeadline(MonthCardType::Diamond, 7 * day,
                                                                                       false);
                                                PlayerManager::Ins().PlayerData.LastMonthCardReceiveTime =
                                                    CommonTools::GetUtcTimeStamp() - 3 * day;
                                                UIManager::Ins().ShowWindow<MonthCardRewardPresenter>();
                                            }}};

static const Listed days{PopView{EnterGamePopView::MonthCardReward,
                                 [] { return int(MonthCardTool::CheckMonthCardCanReceive() > 0); },
                                 [] { return UIManager::Ins().ShowWindowAsync<MonthCardRewardPresenter>(); }}};

void MonthCardExchangePresenter::OnOpened() {
    const auto offer = MonthCardTool::GetExchange();
    view->panel->set({{"title_content", eng::fill(Text("VIP_exchange_02"), offer.Count)},
                      {"item", RewardTools::GetRewardShowById(offer.Item).Icon}});
    ShowPrice(view->panel->get<eng::ui::Component>("lab_price"), offer.Item, offer.Count, PriceStyle::HeldOfPrice);
    OnTap(view->panel->get("btn_receive"), [this] {
        const auto leave = [self = eng::Ref<MonthCardExchangePresenter>(this)] {
            if (self) self->Close();
            UIManager::Ins().HideWindow<MonthCardPresenter>();
        };
        if (MonthCardTool::Exchange(leave)) Close();
    });
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "vip_exchange"});
}

void MonthCardRewardPresenter::OnOpened() {
    const int days = MonthCardTool::CheckMonthCardCanReceive();
    view->panel->set("title_content", eng::fill(Text("VIP_day_reward_02"), days));
    view->panel->get<eng::ui::List>("days/list_reward")
        .setItems(RewardTools::CommonItemDict2RewardShowList(MonthCardTool::GetDayRewards(days)), FillGift);
    OnTap(view->panel->get("btn_receive"), [this, told = CommonTools::GetUtcTimeStamp()] {
        MonthCardTool::ClaimDays(told);
        Close();
    });
}

}
