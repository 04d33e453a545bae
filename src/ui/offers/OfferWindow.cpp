#include "ui/offers/OfferWindow.h"

#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Moves.h"
#include "ui/offers/CityOffers.h"
#include "ui/offers/FlyHome.h"

namespace ZavUroz {

static OfferShow LemonsForAnHour() {
    auto offer = PushedPackShow(1);
    offer.Left = [] { return std::int64_t(3600); };
    offer.IsGone = {};
    return offer;
}

WINDOW(Offer, "OfferWin", UILayer::PopWin, CacheTime::Once, {.deafFor = .5f})
EXAMPLE(Offer, LemonsForAnHour())

void OfferPresenter::OnOpened(OfferShow offer) {
    if (offer.Boxes.empty()) return Close();
    view->body->set({{"title/title", offer.Title}, {"text_line", offer.Line}, {"stage/worth/title", offer.Worth}});
    view->body->get("text_line").visible = !offer.Line.empty();
    view->body->get("stage/worth").visible = !offer.Worth.empty();

    view->contents->setItems(offer.Boxes, [](eng::ui::Component& content, const OfferShow::Box& box) {
        content.set("text_num", box.Line);
        content.get("text_num").visible = !box.Line.empty();
        content.get<eng::ui::List>("list_rewards").setItems(box.Rewards, FillPrize);
    });
    PopIn(view->contents->item(0)->get<eng::ui::List>("list_rewards"));
    view->body->get("boxes").visible = offer.Boxes.size() > 1;
    std::vector<std::string> prices;
    for (const auto& box : offer.Boxes) prices.push_back(box.Money);
    view->boxes.Show(prices, [this, offer](int box) { ShowBox(offer, box); });

    CountDown(view->body->get("plate/text_time"),
              {.Left = offer.Left, .Words = offer.Words, .Over = [this] { view->body->get("plate").visible = false; }});
    KeepTrue(*view->body, [this, offer] {
        if (offer.IsGone && offer.IsGone()) Close();
    });
    OnTap(*view->buy, [this, offer]() -> eng::Task<> {
        if (co_await offer.Buy(view->boxes.Chosen())) Close();
    });
    const auto leave = [this, offer]() -> eng::Task<> {
        if (offer.Button) co_await FlyIntoButton(*view->body, *offer.Button);
        Close();
    };
    OnTap(view->body->get("btn_close"), leave);
    OnTap(view->content->get("btn_mask"), leave);
}

// A hero who is in it stands there himself.
void OfferPresenter::ShowBox(const OfferShow& offer, int chosen) {
    const auto& box = offer.Boxes[std::size_t(chosen)];
    const auto isHero = [](const RewardShow& each) {
        return RewardTools::GetRewardTypeById(each.Id) == RewardType::Hero;
    };
    const auto hero = std::ranges::find_if(box.Rewards, isHero);
    view->body->set("stage/picture/icon",
                    hero == box.Rewards.end() ? PathDF::Common + offer.Picture : PictureOf(*hero));
    SlideTo(*view->contents, chosen, !IsLoadDone());
    view->buy->set("title", box.Money);
    const bool isForItem = box.Money.empty() && box.Price.id;
    view->buy->get("price").visible = isForItem;
    if (isForItem) ShowPrice(view->buy->get<eng::ui::Component>("price"), box.Price.id, box.Price.count);
    view->buy->set("old/title", box.OldPrice);
    view->buy->get("old").visible = !box.OldPrice.empty();
}

}
