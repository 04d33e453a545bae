#include "ui/challenges/BuyTriesWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/Define.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(BuyTries, "BuyTriesWin", UILayer::PopWin, CacheTime::Once, {.deafFor = .5f})
EXAMPLE(BuyTries, TriesOffer{.Item = ItemId::Diamond, .Price = 30, .Buy = [] {}, .Watch = [] {}})

void BuyTriesPresenter::OnOpened(TriesOffer offer) {
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { Close(); });  // it brings new tries
    view->content->set({{"ActMain/title", Text(offer.Title)}, {"ActMain/question", Text(offer.Question)}});
    ShowPrice(view->buy->get<eng::ui::Component>("price"), offer.Item, offer.Price);
    OnTap(*view->buy, [this, offer] {
        offer.Buy();
        Close();
    });
    view->film->visible = bool(offer.Watch);
    OnTap(*view->film, [this, offer] {
        offer.Watch();
        Close();
    });
}

bool CheckTries(DayTries& tries, std::string_view reason, std::function<void()> bought, std::function<void()> left) {
    if (tries.Left() > 0) return true;
    if (!tries.IsOnSale()) return SimTools::Refuse("PVP_03"), false;
    UIManager::Ins().ShowWindow<BuyTriesPresenter>(
        TriesOffer{.Item = ItemId::Diamond,
                   .Price = tries.Price(),
                   .Buy = [&tries, why = std::string(reason), bought = std::move(bought), left = std::move(left)] {
                       if (tries.Buy(why))
                           bought();
                       else if (left)
                           SimTools::ExplainLack(ItemId::Diamond, tries.Price(), left);
                   }});
    return false;
}

}
