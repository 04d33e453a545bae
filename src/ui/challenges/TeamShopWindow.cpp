#include "ui/challenges/TeamShopWindow.h"

#include "meta/common/SimTools.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/TeamShop.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/shop/PurchaseConfirmWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(TeamShop, "TeamShopWin", UILayer::PopWin, CacheTime::Once)

std::string NewIn(std::int64_t seconds) {
    return fmt::format("{}[color=#D26300]{}[/color]", Text("Common_Refresh_Time"),
                       CommonTools::GetRemainFormatTime(seconds));
}

void TeamShopPresenter::OnOpened() {
    SetShops();
    CountDown(view->panel->get("title_time"),
              {.Left = TeamShop::SecondsToRefresh, .Words = NewIn, .Over = [this] { OnOpened(); }});
}

void TeamShopPresenter::SetShops() {
    TeamShop::Renew();
    auto gifts = GiftPackTool::GetGiftCfg(int(EGiftType::TeamShop), true, true);
    std::erase_if(gifts, [](const GiftStruct& gift) { return gift.RwdDic.empty(); });  // a table may leave it to luck
    if (!gifts.empty())
        view->panel->set("purse/text", SimDataManager::Ins().GetResItemNum(GiftPackTool::PriceOf(*gifts[0].Config).Id));
    view->goods->setItems(gifts, [this](eng::ui::Component& cell, const GiftStruct& gift) {
        enum State { Endless, Limited, SoldOut = 3 };
        const auto price = GiftPackTool::PriceOf(*gift.Config);
        const State state = !gift.Config->LimitNum ? Endless : gift.ResidueNum > 0 ? Limited : SoldOut;
        cell.set({{"state", state}, {"text_limit", eng::fill(Text("Common_Limit_Buy"), gift.ResidueNum)}});
        ShowPrice(cell.get<eng::ui::Component>("price"), price.Id, price.Count);
        const auto& [id, count] = *gift.RwdDic.begin();
        const auto show = RewardTools::GetRewardShowById(id, count);
        FillReward(cell.get<eng::ui::Component>("reward"), show);
        ExplainOnTap(cell.get<eng::ui::Component>("reward"), id);
        cell.set("text_name", show.Name);
        if (state == SoldOut)
            cell.click.clear();
        else
            OnTap(cell, [this, gift] { return ClickShop(gift); });
    });
}

eng::Task<> TeamShopPresenter::ClickShop(GiftStruct gift) {
    const auto price = GiftPackTool::PriceOf(*gift.Config);
    if (SimDataManager::Ins().GetResItemNum(price.Id) < price.Count) {
        SimTools::Refuse("Tips_item_error_1");
        co_return;
    }
    const auto& [id, count] = *gift.RwdDic.begin();
    if (!co_await ConfirmPurchase(RewardTools::GetRewardShowById(id, count), {price.Id, price.Count})) co_return;
    if (TeamShop::Renew()) co_return SetShops();  // it was another week's offer
    co_await GiftPackTool::Buy(*gift.Config, "", {Reason::TeamShopExchange, Reason::WheelDrawExchangeReceive});
    SetShops();
}

}
