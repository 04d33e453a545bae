#include "ui/offers/MonthCardWindow.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ShopTables.h"
#include "ui/city/Arrival.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/offers/MonthCardExchangeWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(AdMonthCard, "AdMonthCardWin", UILayer::PopWin, CacheTime::Once, {.deafFor = .5f})
WINDOW(MonthCard, "MonthCardWin", UILayer::PopWin, CacheTime::Once, {.deafFor = .5f})

namespace {

constexpr std::pair<MonthCardDurationType, const char*> buttons[]{{MonthCardDurationType::Week, "btn_week"},
                                                                  {MonthCardDurationType::Month, "btn_month"},
                                                                  {MonthCardDurationType::Season, "btn_season"}};

const MoneyTemplateCfg* PriceRow(MonthCardType type, MonthCardDurationType duration) {
    const auto* card = MonthCardTool::RowOf(type, duration);
    return card && card->PriceId.size() > 1 ? TableManager::Ins().Row<MoneyTemplateCfg>(card->PriceId[1]) : nullptr;
}

const Listed filmEntry{CityEntry{.System = PlayerSystemUnlock::AdMonthCard, .Side = ECityListType::Left, .Open = [] {
                                     UIManager::Ins().ShowWindow<AdMonthCardPresenter>();
                                 }}};
const Listed diamondEntry{CityEntry{.System = PlayerSystemUnlock::MonthCard, .Side = ECityListType::Left, .Open = [] {
                                        UIManager::Ins().ShowWindow<MonthCardPresenter>();
                                    }}};

MainGame::PlayerDB& Player() { return PlayerManager::Ins().PlayerData; }

// Each introduces itself when it has opened while he plays.
const Listed<PopView> offers[]{
    Listed{PopView{.Kind = EnterGamePopView::MonthCard,
                   .Due = [] { return int(FuncPushManager::Ins().IsCardNew(PlayerSystemUnlock::MonthCard)); },
                   .Show = [] { return UIManager::Ins().ShowWindowAsync<MonthCardPresenter>(); },
                   .IsOffer = true,
                   .IsOnce = true}},
    Listed{PopView{.Kind = EnterGamePopView::AdMonthCard,
                   .Due = [] { return int(FuncPushManager::Ins().IsCardNew(PlayerSystemUnlock::AdMonthCard)); },
                   .Show = [] { return UIManager::Ins().ShowWindowAsync<AdMonthCardPresenter>(); },
                   .IsOffer = true,
                   .IsOnce = true}},
};

}

std::string PriceOfCard(MonthCardType type, MonthCardDurationType duration) {
    const auto* price = PriceRow(type, duration);
    return price ? GiftPackTool::SumText(price->Price) : "";
}

void CardPresenter::OnOpened() {
    for (const auto& [duration, button] : buttons)
        OnTap(view->body->get<eng::ui::Button>(fmt::format("{}/btn", button)),
              [this, duration] { return Buy(duration); });
    RefreshView();
}

void CardPresenter::RefreshView() {
    for (const auto& [duration, button] : buttons) {
        const auto* card = MonthCardTool::RowOf(type_, duration);
        if (!card) continue;
        auto& place = view->body->get<eng::ui::Component>(button);
        place.get("btn").grey = MonthCardTool::IsForEver(type_);
        place.set(
            {{"text_class", Text(card->TitleKey)},
             {"btn/title", PriceOfCard(type_, duration)},
             {"text_info", card->BuyReward.id ? fmt::format("{}{}", Text("VIP_tag_01"), card->BuyReward.count) : ""}});
    }
    const std::int64_t end = type_ == MonthCardType::AD ? Player().AdMonthCardDeadline : Player().MonthCardDeadline;
    const bool isActive = Until(end)() > 0;
    view->body->set({{"state", isActive}, {"plate/text_active", Text(isActive ? "Q7_Vip_Tip2" : "Q7_Vip_Tip1")}});
    const auto words = [end](std::int64_t left) {
        return end == forEver ? Text("VIP_btn_04") : CommonTools::GetRemainFormatTime(left);
    };
    CountDown(view->body->get("plate/text_countdown"), {.Left = Until(end), .Words = words});
}

eng::Task<> CardPresenter::Buy(MonthCardDurationType duration) {
    const auto* price = PriceRow(type_, duration);
    if (!price) co_return;
    if (MonthCardTool::IsForEver(type_)) co_return SimTools::Refuse("VIP_for_ever");
    if (!co_await PayTool::Ins().Pay(price->ID, std::to_string(int(duration)))) co_return;
    Player().MonthCardRechargeAmount += price->Price;
    RefreshView();
}

void MonthCardPresenter::OnOpened() {
    CardPresenter::OnOpened();
    const auto* card = MonthCardTool::RowOf(MonthCardType::Diamond, MonthCardDurationType::Week);
    if (!card) return Close();
    view->body->get<eng::ui::List>("days/list_effect1")
        .setItems(RewardTools::CommonItemDict2RewardShowList(MonthCardTool::GetDayRewards(1)), FillGift);
    view->body->set({{"list_effect2/tickets/title", fmt::format("{}+{}", Text("VIP_reward_02"), card->GainParagram3)},
                     {"list_effect2/patrol/title", Text("VIP_reward_03")},
                     {"list_effect2/baskets/title",
                      fmt::format("{}+{}%", Text("VIP_reward_04"), eng::number(card->GainParagram1 / 100., 1))}});
    auto& exchange = view->body->get<eng::ui::Component>("btn_exchange");
    exchange.set("red_dot", MonthCardTool::CanExchange());
    OnTap(exchange, [this]() -> eng::Task<> {
        co_await UIManager::Ins().ShowWindowAsync<MonthCardExchangePresenter>();
        view->body->set("btn_exchange/red_dot", MonthCardTool::CanExchange());
        RefreshView();
    });
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "vip_recharge"});
}

}
