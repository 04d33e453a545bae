#include "meta/shop/TicketShop.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/SimTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/tables/ItemTables.h"

#include <cmath>

namespace ZavUroz::TicketShop {
namespace {
constexpr int ticketFilm = 3;  // ad_type_id

auto& Player() { return PlayerManager::Ins().PlayerData; }
}

int GetPrice() {
    const auto* ticket = TableManager::Ins().Row<ItemsCfg>(ItemId::Ticket);
    return ticket ? int(std::ceil(ticket->PurchasePrice * float(ForDiamonds))) : 0;
}

int GetPurchasesLeft() {
    return std::max(GameConfig::Ads::DiamondBuyTicketTimes - Player().BuyTicketWithDiamondTimes, 0);
}
int GetFilmsLeft() { return std::max(GameConfig::Ads::AdTicketTimes - Player().AdTicketTimes, 0); }

bool Buy(std::function<void()> left) {
    auto& ledger = SimDataManager::Ins();
    if (GetPurchasesLeft() == 0) return SimTools::Refuse("TIPS_PURCHASE_LIMIT"), false;
    const int price = GetPrice();
    const bool isPaid = price > 0 && ledger.Spend(ItemId::Diamond, price, Reason::DiamondBuyTicket);
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "buy_ticket_button"});
    if (!isPaid) {
        SimTools::Refuse("TIPS_PURCHASE_FAIL");
        SimTools::CheckResLackPop(ItemId::Diamond, SimTools::SubResCheck(ItemId::Diamond, price), std::move(left));
        return false;
    }
    ledger.Add(ItemId::Ticket, ForDiamonds, {Reason::DiamondBuyTicket});
    Player().BuyTicketWithDiamondTimes += 1;
    SimTools::ShowStringTipHud("TIPS_PURCHASE_SUCCESSFUL");
    return true;
}

eng::Task<bool> Watch() {
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_ticket_receive"});
    if (GetFilmsLeft() == 0) {
        SimTools::Refuse("ad_no_times");
        co_return false;
    }
    co_return co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("AD_WATCH_Common"), [] {
            Player().AdTicketTimes += 1;
            SimDataManager::Ins().Add(ItemId::Ticket, ForFilm, {Reason::AdBuyTicket});
            TASDK::Ins().Track(ta::AdPlaySuccess{.ad_type_id = ticketFilm});
        });
}

}
