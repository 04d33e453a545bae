#include "ui/activities/WheelDrawWindow.h"

#include "engine/device/device.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/activities/LuckyWheel.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/Numbers.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/activities/WheelDrawExchangeWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/PopUpWindow.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/common/Text.h"

#include <cmath>
#include <fmt/format.h>

namespace ZavUroz {

WINDOW(WheelDraw, "WheelDrawWin", UILayer::Active, CacheTime::Max)

namespace {

constexpr const char* skips = "SKIP_WHEELDRAW_ANIM";

const Listed window{ActivityWindow{EActivityType::DragonTreasure, "WheelDraw"}};
const Listed example{WindowExample{"WheelDraw", [] {
                                       BeginExample(EActivityType::DragonTreasure);
                                       UIManager::Ins().ShowWindow<WheelDrawPresenter>();
                                   }}};

LuckyWheel& Wheel() { return LuckyWheel::Ins(); }
bool IsSkipping() { return eng::ins<eng::Prefs>().number(skips) == 1; }

}

std::string WheelDrawPresenter::Package() const {
    return PackageOf(EActivityType::DragonTreasure, BasePersenter::Package());
}

void WheelDrawPresenter::OnCreated() {
    OnTap(*view->once, [this] { return Turn(1); });
    OnTap(*view->five, [this] { return Turn(5); });
    OnTap(*view->skip, [this] {
        eng::ins<eng::Prefs>().set(skips, !IsSkipping());
        view->skip->set("state", IsSkipping());
    });
    OnTap(view->paper->get("btn_return"), [this] { Close(); });
    OnTap(view->paper->get("btn_exchange"), [] { UIManager::Ins().ShowWindow<WheelDrawExchangePresenter>(); });
    view->presents.Take = [this](int place, eng::Vec3) {
        const auto got = Wheel().GetPresents().Take(place);
        if (!got.empty()) ShowRewardPop(got, {}, Text("reward_tips"));
        Refresh();
    };
}

void WheelDrawPresenter::OnOpened() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::DragonTreasure);
    const auto* wheel = LuckyWheel::Round();
    if (!round || !wheel) return Close();
    view->content->set("tabs", HasTabs());
    view->mask->visible = false;
    view->money.ShowInsteadOfTickets(wheel->Consume.at(0).id);
    view->act->set("title/title", Text(round->ActiveName));
    view->skip->set("state", IsSkipping());
    ShowRulesOnTap(view->paper->get("btn_notice"), Text(round->ActiveRule));
    ShowTimeLeft(view->paper->get("clock/text_time"), EActivityType::DragonTreasure, false);
    view->paper->get("next").whileSeen([this] {
        const auto left = Wheel().GetSecondsToFree();
        auto& next = view->paper->get<eng::ui::Component>("next");
        if (next.alpha > 0 && !left) ShowPrices();
        next.alpha = left ? 1 : 0;
        next.set("text_free_time", Text("SHOP__BOX_FREETIME1") + CommonTools::GetRemainFormatTime(left));
    });
    FillPrize(view->paper->get<eng::ui::Component>("best"), RewardTools::GetRewardShowById(wheel->FinalReward));
    view->paper->set("btn_exchange/icon", RewardTools::GetRewardShowById(wheel->ExchangeItem).Icon);
    ShowPlaces();
    Refresh();
}

void WheelDrawPresenter::ShowPlaces() {
    const auto places = LuckyWheel::GetPlaces();
    view->places->setItems(
        places, [this, count = places.size()](eng::ui::Component& place, const RewardShow& reward, int index) {
            constexpr float fromRim = 107;
            const float angle = float(index) / float(count) * 2 * std::numbers::pi_v<float>;
            const float radius = view->disc->width / 2 - fromRim;
            place.x = view->disc->width / 2 + radius * std::sin(angle) - place.width / 2;
            place.y = view->disc->height / 2 - radius * std::cos(angle) - place.height / 2;
            place.set({{"quality", reward.Quality},
                       {"best", reward.Id == LuckyWheel::Round()->FinalReward},
                       {"icon", reward.Icon},
                       {"title", CommonTools::FormatNum(reward.Number)}});
            OnTap(place, [&place, id = reward.Id] { ShowPrize(id, place); });
        });
}

void WheelDrawPresenter::Refresh() {
    const auto* round = LuckyWheel::Round();
    if (!round) return;
    const int luck = Wheel().Data.LuckyValue, turns = Wheel().Data.DrawCount;
    view->paper->set({{"luck", round->LuckLimit > 0 ? luck * 100.0 / round->LuckLimit : 100},
                      {"luck/title", fmt::format("{}/{}", luck, round->LuckLimit)},
                      {"text_point_num", fmt::format("{}{}", Text("Dragon_Treasure_03"), turns)}});
    view->presents.Show(Wheel().GetPresents());
    ShowPrices();
}

void WheelDrawPresenter::ShowPrices() {
    const auto price = Wheel().GetPrice(1), ofFive = Wheel().GetPrice(5);
    view->once->set("free", price.count == 0);
    ShowPrice(view->once->get<eng::ui::Component>("price"), price.id, price.count);
    ShowPrice(view->five->get<eng::ui::Component>("price"), ofFive.id, ofFive.count);
}

// ---- Turning ----

eng::Task<> WheelDrawPresenter::Turn(int times) {
    const auto patience = ResourcesBar::Wait();
    const auto turns = Wheel().Turn(times);
    if (turns.empty()) co_return;
    const auto tabs = LockTabs();
    view->mask->visible = true;
    ShowPrices();
    if (const auto& last = turns.back().Places; !IsSkipping() && !last.empty()) co_await Run(last);
    std::vector<RewardShow> won;
    for (const auto& turn : turns)
        for (const auto& reward : turn.Rewards) RewardTools::RewardShowsMerge(won, reward);
    ShowRewardPop(won, {}, Text("reward_tips"));
    view->mask->visible = false;
    Refresh();
}

// A light runs once around the wheel, and then, each time after another round, to what was won.
eng::Task<> WheelDrawPresenter::Run(const std::vector<int>& won) {
    constexpr int stepMs = 85, wonMs = 505, many = 5, flashes = 5;
    const int count = view->places->itemCount();
    const auto place = [this](int at) -> eng::ui::Component& { return *view->places->item(at); };
    SoundManager::Ins().PlayBgm(SoundNameDefine::TurnAnim, true);
    const eng::Defer music{[] { SoundManager::Ins().PlayBgm(SoundNameDefine::BackgroundMusic, true); }};
    view->wheel->set("lemon", PathDF::XCommon + std::string("Lemon@lh"));
    if (won.size() >= many) {
        for (int i = 0; i < count; i++) place(i).transition("flashing").play(flashes);
        co_await place(0).transition("flashing").finished();
    }
    int at = 0;
    const auto step = [&] { place(at = (at + 1) % count).transition("light").play(); };
    for (int round = 0; round <= std::ssize(won); round++) {
        do {
            step();
            co_await eng::delay(stepMs, eng::Clock::Real);
        } while (at);
        if (!round) continue;
        for (step(); at != won[std::size_t(round - 1)]; step()) co_await eng::delay(stepMs, eng::Clock::Real);
        SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
        place(at).set("won", true);
        place(at).transition("select").play(2);
        co_await eng::delay(wonMs, eng::Clock::Real);
    }
    for (int i = 0; i < count; i++) place(i).set("won", false);
    view->wheel->set("lemon", PathDF::XCommon + std::string("Lemon@w"));
}

}
