#include "ui/offers/FirstRechargeWindow.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/FirstRecharge.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/PayTool.h"
#include "ui/battle/XCommonTools.h"
#include "ui/city/Arrival.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"
#include "ui/offers/FlyHome.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(FirstRecharge, "FirstChargeWin", UILayer::PopWin, CacheTime::Once, {.deafFor = .5f})

namespace {

const std::vector<FirstRechargeCfg>& Steps() { return TableManager::Ins().Rows<FirstRechargeCfg>(); }

int IsDue() {
    return PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::FirstRecharge) && FirstRecharge::CanPop();
}

const Listed pop{PopView{.Kind = EnterGamePopView::FirstRecharge,
                         .Due = IsDue,
                         .Show = [] { return UIManager::Ins().ShowWindowAsync<FirstRechargePresenter>(); },
                         .IsOffer = true,
                         .IsOnce = true}};
const Listed entry{CityEntry{.System = PlayerSystemUnlock::FirstRecharge,
                             .Side = ECityListType::Left,
                             .Open = [] { UIManager::Ins().ShowWindow<FirstRechargePresenter>(); },
                             .IsOffered = FirstRecharge::IsOffered,
                             .IsLively = true}};
const Listed present{RedDot{PlayerSystemUnlock::FirstRecharge, FirstRecharge::CheckFirstRechargeReceive}};

std::string WordsOf(int step, int day) {
    switch (FirstRecharge::StateOf(step, day)) {
    case FirstRechargeState::CanReceive: return Text("FirstRecharge_state02");
    case FirstRechargeState::Received: return Text("FirstRecharge_state01");
    case FirstRechargeState::Lock: break;
    }
    return FirstRecharge::IsBought(step)
               ? Text(fmt::format("FirstRecharge_day0{}_get", FirstRecharge::DaysUntil(step, day) + 1))
               : "";
}

}

void FirstRechargePresenter::OnCreated() {
    changed_ = RedDots::Ins().Changed.on([this] {  // a day may have begun
        if (IsLoadDone()) ShowDays();
    });
}

void FirstRechargePresenter::OnOpened() {
    FirstRecharge::ResetShowTime();
    std::vector<std::string> prices;
    for (const auto& step : Steps()) {
        prices.push_back(GiftPackTool::MoneyText(step.MoneyTemplateId));
        for (const int drop : step.Reward)
            presents_[drop] = RewardTools::CommonItemDict2RewardShowList(RewardTools::RollDrop(drop).items);
    }
    view->steps.Show(prices, [this](int step) { SwitchPriceView(step); });
    OnTap(*view->buy, [this]() -> eng::Task<> {
        const auto& step = Steps()[std::size_t(step_)];
        if (co_await PayTool::Ins().Pay(step.MoneyTemplateId, std::to_string(step.ID))) ShowDays();
    });
    OnTap(view->body->get("paper/btn_close"), [this] { return Leave(); });
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "first_recharge"});
}

// Who comes with a step: the first hero in it.
std::string FirstRechargePresenter::HeroOf(const FirstRechargeCfg& step) {
    for (const int drop : step.Reward)
        for (const auto& present : presents_[drop])
            if (present.Type == RewardType::Hero) return DAded::XCommonTools::HeroFigure(present.Id);
    return "Pip";
}

void FirstRechargePresenter::SwitchPriceView(int place) {
    step_ = place;
    const auto& step = Steps()[std::size_t(place)];
    view->body->set({{"step", place % 3},
                     {"stage/text_title_des", Text(step.Description)},
                     {"stage/hero/icon", HeroOf(step)},
                     {"paper/btn_buy/title", GiftPackTool::MoneyText(step.MoneyTemplateId)}});
    view->body->transition("land").play();
    ShowDays();
}

void FirstRechargePresenter::ShowDays() {
    const auto& step = Steps()[std::size_t(step_)];
    view->buy->visible = !FirstRecharge::IsBought(step.ID);
    for (int i = 0; i < std::ssize(Steps()); i++)
        view->steps.SetRedDot(i, FirstRecharge::CanReceive(Steps()[std::size_t(i)].ID));
    view->pages->setItems(Steps(), [this](eng::ui::Component& page, const FirstRechargeCfg& each) {
        Fill(page.get<eng::ui::List>("list_day"), each);
    });
    SlideTo(*view->pages, step_, !IsLoadDone());
}

void FirstRechargePresenter::Fill(eng::ui::List& days, const FirstRechargeCfg& step) {
    days.setItems(step.Reward, [this, id = step.ID](eng::ui::Component& cell, int drop, int day) {
        constexpr int pages[]{1, 0, 2};  // by FirstRechargeState
        const auto state = FirstRecharge::StateOf(id, day);
        cell.set({{"status", pages[int(state)]},
                  {"text_day", Text(fmt::format("FirstRecharge_day0{}", day + 1))},
                  {"state/title", WordsOf(id, day)}});
        const auto& rewards = presents_[drop];
        cell.get<eng::ui::List>("rewards").setItems(rewards, [&](eng::ui::Component& place, const RewardShow& reward) {
            place.set("isThird", rewards.size() > 2);
            FillPrize(place.get<eng::ui::Component>("cell"), reward);
        });
        OnTap(cell, [this, id, day, state] {
            if (FirstRecharge::Receive(id, day))
                ShowDays();
            else if (state == FirstRechargeState::Lock && FirstRecharge::IsBought(id))
                SimTools::Refuse("FirstRecharge_07");
        });
    });
}

eng::Task<> FirstRechargePresenter::Leave() {
    co_await FlyIntoButton(*view->body, PlayerSystemUnlock::FirstRecharge);
    Close();
}

}
