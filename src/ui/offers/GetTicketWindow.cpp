#include "ui/offers/GetTicketWindow.h"

#include "data/sdk/TASDK.h"
#include "meta/common/TimeManager.h"
#include "meta/items/Define.h"
#include "meta/shop/TicketShop.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(GetTicket, "GetTicketWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = 1})

void GetTicketPresenter::OnCreated() {
    const auto refresh = [this] {
        if (IsLoadDone()) Refresh();
    };
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, refresh);
    more_ = eng::ins<eng::Events>().on(EventConfig::OnTicketChange, refresh);  // also for a film that pays late
}

void GetTicketPresenter::OnOpened() {
    Refresh();
    OnTap(*view->buy, [this] {
        if (TicketShop::Buy([this] { Close(); })) Close();
    });
    OnTap(*view->film, [this] { return Watch(); });
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "ad_ticket_window"});
}

void GetTicketPresenter::Refresh() {
    const auto left = [](int times) { return fmt::format("{}{}", Text("Common_LeftTime"), times); };
    view->content->set({{"ActMain/title_quantity", fmt::format("x{}", TicketShop::ForFilm)},
                        {"ActMain/title_quantity_ad", fmt::format("x{}", TicketShop::ForDiamonds)},
                        {"ActMain/diamond_text_tag", left(TicketShop::GetPurchasesLeft())},
                        {"ActMain/ad_text_tag", left(TicketShop::GetFilmsLeft())}});
    ShowPrice(view->buy->get<eng::ui::Component>("price"), ItemId::Diamond, TicketShop::GetPrice());
    view->film->grey = TicketShop::GetFilmsLeft() == 0;
}

eng::Task<> GetTicketPresenter::Watch() {
    if (co_await TicketShop::Watch()) Close();
}

}
