#include "ui/offers/AdMonthCardWindow.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/Times.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ShopTables.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

struct Offer {
    int row;  // MonthlyCardCfg
    MonthCardDurationType duration;
    const char* button;
};
constexpr Offer offers[]{{1, MonthCardDurationType::Week, "btn_week"},
                         {2, MonthCardDurationType::Month, "btn_month"},
                         {3, MonthCardDurationType::Season, "btn_season"}};

const MoneyTemplateCfg* PriceRow(int row) {
    const auto* card = Tessel::TableManager::Ins().Row<MonthlyCardCfg>(row);
    return card && card->PriceId.size() > 1 ? Tessel::TableManager::Ins().Row<MoneyTemplateCfg>(card->PriceId[1])
                                            : nullptr;
}

const Tessel::Listed entry{CityEntry{.System = PlayerSystemUnlock::AdMonthCard,
                                     .Side = ECityListType::Left,
                                     .Open = [] { Tessel::UIManager::Ins().ShowWindow<AdMonthCardPresenter>(); }}};

}

WINDOW(AdMonthCard, "AdMonthCardWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Once)

std::string PriceOfCard(int row) {
    const auto* price = PriceRow(row);
    return price ? fmt::format("${:.2f}", price->Price) : "";
}

void AdMonthCardPresenter::OnOpened() {
    for (const Offer& offer : offers)
        OnTap(view->body->get<eng::ui::Button>(std::string(offer.button) + "/btn"),
              [this, row = offer.row] { return Buy(row); });
    RefreshView();
    ShowTime();
}

void AdMonthCardPresenter::RefreshView() {
    for (const Offer& offer : offers) {
        const auto* card = Tessel::TableManager::Ins().Row<MonthlyCardCfg>(offer.row);
        if (!card) continue;
        const std::string button = offer.button;
        view->body->set(
            {{button + "/text_class", Text(card->TitleKey)},
             {button + "/btn/title", PriceOfCard(offer.row)},
             {button + "/text_info", card->BuyReward.size() > 1 ? fmt::format("+{}", card->BuyReward[1]) : ""}});
    }
}

void AdMonthCardPresenter::ShowTime() {
    const std::int64_t end = MainGame::PlayerManager::Ins().PlayerData.AdMonthCardDeadline;
    const bool isActive = Until(end)() > 0;
    view->body->set({{"state", isActive}, {"plate/text_active", Text(isActive ? "Q7_Vip_Tip2" : "Q7_Vip_Tip1")}});
    const auto words = [end](std::int64_t left) {
        return end == MainGame::forEver ? Text("VIP_btn_04")
               : left                   ? MainGame::CommonTools::GetRemainFormatTime(left)
                                        : "";
    };
    CountDown(view->body->get("plate/text_countdown"), {.Left = Until(end), .Words = words, .Over = [this, isActive] {
                                                            if (isActive) ShowTime();
                                                        }});
}

eng::Task<> AdMonthCardPresenter::Buy(int row) {
    const auto* price = PriceRow(row);
    if (!price) co_return;
    const int duration = int(offers[row - 1].duration);
    if (co_await Main::Utility::Tool::PayTool::Ins().Pay(price->ID, std::to_string(duration))) ShowTime();
}

}
