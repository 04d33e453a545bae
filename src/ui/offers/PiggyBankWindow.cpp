#include "ui/offers/PiggyBankWindow.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/common/TimeManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/PiggyBank.h"
#include "meta/tables/DataManager.h"
#include "ui/city/Arrival.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"

#include <cmath>
#include <fmt/format.h>

namespace ZavUroz {

WINDOW(PiggyBank, "PiggyBankWin", UILayer::PopWin, CacheTime::Once, {.deafFor = .5f})
static const Listed full{WindowExample{"PiggyBank", [] {
                                           PiggyBank::AddBattle(50);
                                           UIManager::Ins().ShowWindow<PiggyBankPresenter>(true);
                                       }}};

namespace {

constexpr int places = 8;  // on the wheel

const Listed pop{PopView{.Kind = EnterGamePopView::PiggyBank,
                         .Due = [] { return int(TimeManager::Ins().IsSet() && PiggyBank::IsWheelDue()); },
                         .Show = [] { return UIManager::Ins().ShowWindowAsync<PiggyBankPresenter>(true); },
                         .IsOffer = true}};
const Listed entry{CityEntry{.System = PlayerSystemUnlock::PiggyBank,
                             .Side = ECityListType::Left,
                             .Open = [] { UIManager::Ins().ShowWindow<PiggyBankPresenter>(false); },
                             .IsOffered = [] { return PiggyBank::GetState() == PiggyBankState::Ing; },
                             .SecondsLeft = PiggyBank::GetSecondsLeft,
                             .IsLively = true,
                             .IsNeverLocked = true}};

}

void PiggyBankPresenter::OnOpened(bool isTurning) {
    CountDown(view->bank->get("plate/text_time"), {.Left = PiggyBank::GetSecondsLeft,
                                                   .Words = Told("Potato_10004"),
                                                   .Over = [this] { view->bank->get("plate").visible = false; }});
    OnTap(view->bank->get("btn_buy"), [this]() -> eng::Task<> {
        auto& pig = view->bank->get("PigView/pig");
        const eng::Vec2 middle = pig.toRoot({pig.width / 2, pig.height / 2});
        if (co_await PiggyBank::Buy({middle.x, middle.y, 0})) Close();
    });
    OnTap(view->bank->get("btn_giveup"), [this] {
        PiggyBank::GiveUp();
        Close();
    });
    OnTap(*view->start, [this] { return Turn(); });
    RefreshView();
    if (isTurning) view->tasks.start(ShowWheel());
    TASDK::Ins().Track(ta::OpenWindow{fmt::format("pig_recharge_{}", *PiggyBank::Data().CId)});
}

void PiggyBankPresenter::RefreshView() {
    const int now = PiggyBank::Data().DiamondNum, full = PiggyBank::GetFullDiamond();
    const auto* row = TableManager::Ins().Find<PiggyBankCfg>(*PiggyBank::Data().CId);
    if (!row) return;
    const int span = full - row->StartDiamond, percent = span > 0 ? (now - row->StartDiamond) * 100 / span : 100;
    view->bank->set({{"isFull", now >= full},
                     {"filling/lab_res/plate/title", now},
                     {"textBase", row->StartDiamond},
                     {"textEnd", full},
                     {"filling/bar_value", percent},
                     {"btn_buy/title", GiftPackTool::MoneyText(row->PriceId)}});
    view->bank->get("filling/lab_res").x = view->bank->get("filling").width * float(percent) / 100;
    view->bank->get("btn_buy").grey = now != full;
    view->bank->get("btn_giveup").visible = now >= full;
}

// ---- The wheel ----

// First he sees how full it is.
eng::Task<> PiggyBankPresenter::ShowWheel() {
    constexpr int lookMs = 1000;
    enum { Shown = 1, Coming };
    const Ints printed = DataManager::GlobalCfgs(GlobalConfig::PiggyTurntable).Ints();
    for (int i = 0; i < std::min<int>(places, int(printed.size())); i++)
        view->wheel->set(fmt::format("text_{}/title", i), fmt::format("{}×", printed[std::size_t(i)]));
    view->bank->get("btn_close").touchable = false;  // until the bank has grown
    view->content->set("wheel", Coming);
    co_await eng::delay(lookMs);
    view->content->set("wheel", Shown);
    view->content->transition("Wheel").play();
}

// What it brings is his when it stops. If the game ends before, it comes again and brings the same.
eng::Task<> PiggyBankPresenter::Turn() {
    constexpr float turnSeconds = 3, flySeconds = 1, step = 360.f / places, rounds = 720;
    constexpr int shownMs = 3000, stages = 3;
    view->start->visible = false;
    const int factor = PiggyBank::GetNextFactor();
    const Ints printed = DataManager::GlobalCfgs(GlobalConfig::PiggyTurntable).Ints();
    std::vector<int> fitting;
    for (int i = 0; i < std::min<int>(places, int(printed.size())); i++)
        if (printed[std::size_t(i)] == factor) fitting.push_back(i);
    auto& look = eng::ins<eng::LookRandom>();
    const int place = fitting.empty() ? 0 : fitting[std::size_t(look.number(0, int(fitting.size())))];
    SoundManager::Ins().PlayEft(SoundNameDefine::TurnAnim);
    auto& arrow = view->wheel->get("arrow");
    const auto light = [this, &arrow] {  // wherever it points
        const int passed = int(std::lround(arrow.turn / step)) % places;
        for (int i = 0; i < places; i++) view->wheel->set(fmt::format("text_{}/lit", i), i == passed);
    };
    co_await eng::turnBy(arrow, rounds + step * float(place) + look.real(-step / 4, step / 4), turnSeconds)
        .onStep(light)
        .finished();
    PiggyBank::Grow();
    for (int i = 0; i <= std::min(PiggyBank::GetStage(factor), stages - 1); i++)
        view->content->transition(fmt::format("cheer_{}", i)).play();
    SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
    co_await eng::delay(shownMs);

    const auto placeOf = [&badge = *view->factor](const eng::ui::Node& target) {
        return target.toRoot({target.width / 2, target.height / 2}) - eng::Vec2{badge.width / 2, badge.height / 2};
    };
    const eng::Vec2 from = placeOf(view->wheel->get(fmt::format("text_{}", place)));
    view->factor->set("title", fmt::format("{}×", factor));
    view->factor->x = from.x, view->factor->y = from.y;
    view->factor->visible = true;
    view->content->set("wheel", 0);
    eng::ins<eng::ui::Ui>().dropEcho();  // now he can give it up, and has not seen that
    co_await eng::moveTo(*view->factor, placeOf(view->bank->get("PigView/pig")), flySeconds)
        .ease(eng::Ease::QuadInOut)
        .finished();
    view->factor->visible = false;
    RefreshView();
    auto& end = view->bank->get("textEnd");
    co_await eng::scaleTo(end, {1.5f, 1.5f}, 0.2f).repeat(2, true).finished();
    view->bank->get("btn_close").touchable = true;
}

}
