#include "ui/campaign/MainLevelPatrolWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/Define.h"
#include "meta/player/Patrol.h"
#include "meta/player/RedDot.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/offers/GetTicketWindow.h"
#include "ui/offers/MonthCardWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(MainLevelPatrol, "MainLevelPatrol", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

void MainLevelPatrolPresenter::OnOpened() {
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "level_clean"});
    OnTap(*view->film, [this] { return Watch(); });
    OnTap(*view->confirm, [this] { PatrolBtnClick(); });
    OnTap(view->act->get("times/loader_add"), [this] {  // with the diamond card they go as often as he likes
        UIManager::Ins().ShowWindow<MonthCardPresenter>();
        Close();
    });
    ShowHeroes();
    SetView();
    changed_ = RedDots::Ins().Changed.on([this] { SetView(); });  // paid, rested, or richer
}

void MainLevelPatrolPresenter::ShowHeroes() {
    constexpr std::size_t most = 4;
    std::vector<int> heroes;
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero && heroes.size() < most) heroes.push_back(int(hero->Cid));
    view->heroes->setItems(heroes, [](eng::ui::Component& item, int hero) {
        item.set("icon", DAded::XCommonTools::HeroFigure(hero, "r"));
    });
}

void MainLevelPatrolPresenter::SetView() {
    const auto finds = Patrol::GetFinds();
    view->sure->setItems(finds.sure, FillGift);
    view->lucky->visible = !finds.lucky.empty();
    view->lucky->get<eng::ui::List>("list_lucky").setItems(finds.lucky, FillGift);

    const auto price = Patrol::GetPrice();
    const bool isTickets = price.id == ItemId::Ticket, isLimited = Patrol::IsLimited();
    view->act->set({{"vip", !isLimited},
                    {"film", Patrol::IsFilmLeft()},
                    {"times/text_times_count", fmt::format("{}/{}", Patrol::GetTimesLeft(), Patrol::GetTimesADay())},
                    {"btn_confirm/state", isTickets && isLimited && Patrol::GetTimesLeft() == 0}});
    ShowPrice(view->act->get<eng::ui::Component>("btn_confirm/price"), price.id, price.count);
}

// ---- Off they go ----

void MainLevelPatrolPresenter::PatrolBtnClick() {
    const auto answer = Patrol::Pay();
    if (answer == Patrol::Answer::Gone) view->act->transition("leave").play();
    if (answer != Patrol::Answer::TooFewTickets) return;
    UIManager::Ins().ShowWindow<GetTicketPresenter>();
    Close();
}

eng::Task<> MainLevelPatrolPresenter::Watch() {
    if (co_await Patrol::Watch()) view->act->transition("leave").play();
}

}
