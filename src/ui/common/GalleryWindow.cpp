#include "ui/common/GalleryWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/common/Times.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Moves.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(Gallery, "Gallery", UILayer::GMWin, CacheTime::Once)
EXAMPLE(Gallery, "cells")

void GalleryPresenter::OnOpened(std::string page) {
    const std::vector<std::string> pages{"buttons", "cells", "moves", "shop", "effects"};
    const auto tab = std::ranges::find(pages, page);
    view->content->get("tabs").visible = tab != pages.end();
    if (tab == pages.end()) return ShowPage(page);
    view->tabs.Show(
        pages, [this, pages](int chosen) { ShowPage(pages[std::size_t(chosen)]); }, int(tab - pages.begin()));
}

// ---- What moves ----

void GalleryPresenter::ShowMoves(eng::ui::Component& page) {
    CountDown(page.get("0/clock"),
              {.Left = Until(CommonTools::GetUtcTimeStamp() + 5), .Over = [&page] { page.set("0/clock", "Over!"); }});
    ShowPrice(page.get<eng::ui::Component>("0/cheap/price"), ItemId::Gold, 1);
    ShowPrice(page.get<eng::ui::Component>("0/dear/price"), ItemId::Diamond, 1000000, PriceStyle::HeldOfPrice);
    page.get("0/dear").click.set([] { SimTools::ExplainLack(ItemId::Diamond, 1000000); });
    auto& pops = page.get<eng::ui::List>("0/pops");
    pops.setItems(std::vector{100001, 100002, 100003, 100004}, [](eng::ui::Component& cell, int item) {
        FillReward(cell, RewardTools::GetRewardShowById(item, 10));
        ExplainOnTap(cell, item);
    });
    PopIn(pops, {.FirstMs = 300});
    claims_ = {1, 2, 3, 4};
    ShowClaims();
}

void GalleryPresenter::ShowClaims() {
    auto& list = view->content->get<eng::ui::List>("ActMain/moves/0/claims");
    list.setItems(claims_, [this, &list](eng::ui::Component& row, int claim, int place) {
        row.set({{"claimed", claim < 0}, {"card/title", fmt::format("Sample {}", std::abs(claim))}});
        row.get("card/btn_get").click.set([this, &list, claim, place] {
            view->tasks.start(SlideDown(list, place, [this, claim, place] {
                claims_.erase(claims_.begin() + place);
                claims_.push_back(-claim);
                ShowClaims();
                return int(claims_.size()) - 1;
            }));
        });
    });
}

void GalleryPresenter::ShowPage(const std::string& page) {
    auto& place = view->content->get<eng::ui::Component>("ActMain");
    auto& ui = eng::ins<eng::ui::Ui>();
    const bool isOther = page.find('/') != std::string::npos;  // any layout, with the samples that stand in it
    if (isOther) ui.loadPackage(page.substr(0, page.find('/')));
    auto* shown = ui.create((isOther ? "ui://" : "ui://Gallery/") + page);
    if (!shown) return;
    while (place.count()) place.at(0)->destroy();
    place.add(*shown);
    shown->x = (place.width - shown->width) / 2;
    if (page == "moves") return ShowMoves(*shown);
    if (auto* inner = shown->find<eng::ui::Component>("page")) shown = inner;

    std::vector<RewardShow> rewards;
    for (int i = 0; i < 15; i++) {
        RewardShow& reward = rewards.emplace_back();
        bool isHero = i % 5 == 4;
        reward.Type = isHero ? RewardType::Hero : RewardType::Item;
        reward.Icon = isHero ? "Carrot" : fmt::format("item_10000{}", 1 + i % 4);
        reward.Number = i % 4 == 3 ? 0 : 7 * (i * i * i * i + 1);
        reward.Quality = 1 + i % 6;
        reward.QualityLv = isHero ? 1 + i / 5 : 0;
        reward.Selected = i == 6;
        reward.ShowMask = i == 7;
        reward.RedDot = i == 8;
        reward.Rarity = i == 11 ? 100 : 0;
    }
    for (auto* name : {"rewards", "row"})
        if (auto* list = shown->find<eng::ui::List>(name)) list->setItems(rewards, FillReward);
    auto goods = [&](const char* section, const char* title, std::size_t count) {
        auto* place = shown->find<eng::ui::Component>(section);
        if (!place) return;
        place->set("title", title);
        place->get<eng::ui::List>("goods").setItems(
            std::vector(rewards.begin(), rewards.begin() + count),
            [](eng::ui::Component& item, const RewardShow& show) {
                FillReward(item.get<eng::ui::Component>("reward"), show);
                item.set({{"btn_buy/state", show.Quality % 4}, {"btn_buy/text_num", show.Quality * 20}});
            });
    };
    goods("daily", "Today's harvest", 5);
    goods("diamonds", "Diamonds", 9);

    std::vector<HeroShow> heroes{{.Icon = "Carrot", .QualityLv = 1, .Level = 12, .CanGrow = true},
                                 {.Icon = "Bramble@2", .Quality = 2, .Level = 48, .Family = 2, .IsSelected = true},
                                 {.Icon = "Chilli@3", .Quality = 4, .Level = 100, .Family = 3, .RedDot = true},
                                 {.Icon = "Leek", .Quality = 2, .Shape = 4, .State = HeroShow::State::NotOwned},
                                 {.Icon = "Common/anybody", .Quality = 3, .Shape = 0, .State = HeroShow::State::Asked},
                                 {.Icon = "Onion", .Quality = 2, .Lock = "Level 12"},
                                 {.Icon = "Tulip", .Quality = 2, .Banner = "Planted"},
                                 {.State = HeroShow::State::EmptyPlace},
                                 {.Icon = "Lemon@3", .Quality = 3, .Level = 7, .Shape = 9, .IsRare = true}};
    if (auto* list = shown->find<eng::ui::List>("heroes")) list->setItems(heroes, FillHero);
    for (auto& hero : heroes) hero.State = HeroShow::State::NotOwned;
    if (auto* list = shown->find<eng::ui::List>("missing")) list->setItems(heroes, FillHero);
}

}
