#include "ui/activities/SeasonPassWindow.h"

#include "data/sdk/TASDK.h"
#include "engine/device/device.h"
#include "engine/time.h"
#include "framework/WindowExample.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/activities/SeasonPassManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/shop/GiftPackTool.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/city/Arrival.h"
#include "ui/common/Cells.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using enum SeasonPassLevel;

WINDOW(SeasonPass, "SeasonPassWin", UILayer::Active, CacheTime::Once, {.deafFor = .5f})

namespace {

const Listed window{ActivityWindow{EActivityType::SeasonPass, "SeasonPass"}};
const Listed example{WindowExample{"SeasonPass", [] {
                                       BeginExample(EActivityType::SeasonPass);
                                       UIManager::Ins().ShowWindow<SeasonPassPresenter>();
                                   }}};

constexpr struct {
    SeasonPassLevel row;
    const char *button, *film;
} passes[] = {{SeasonPassBase, "btn_second", "film_second"}, {SeasonPassPremium, "btn_third", "film_third"}};

SeasonPassManager& Pass() { return SeasonPassManager::Ins(); }

// What he leaves is gone when the season ends. In its last days he is warned, and led there once a day.
constexpr const char* remindedOn = "season_end";  // game day
bool IsLate(std::int64_t left) {
    constexpr std::int64_t lastDays = 3 * 86400;
    return left > 0 && left < lastDays;
}
int IsEnding() {
    const auto& clock = TimeManager::Ins();
    return clock.IsSet() && IsLate(SeasonPassManager::GetSecondsLeft()) && Pass().HasRewards() &&
           eng::ins<eng::Prefs>().number(remindedOn) != clock.GetCurDaysUtc8();
}
eng::Task<> Remind() {
    eng::ins<eng::Prefs>().set(remindedOn, TimeManager::Ins().GetCurDaysUtc8());
    for (const auto& show : OperationActivityManager::Ins().Shows())
        if (std::ranges::count(show.ActivityTypes, EActivityType::SeasonPass))
            co_return EnterActivityGroup(show.GroupId);
}
const Listed reminder{PopView{EnterGamePopView::SeasonEnd, IsEnding, Remind}};

// 0 winter, which begins in December, and so on
int SeasonOf(const ActiveCenterCfg& round) {
    return eng::parseDate(round.Time, "yyyyMMddHHmm").value_or(eng::Date{}).month % 12 / 3;
}

}

std::string SeasonPassPresenter::Package() const {
    return PackageOf(EActivityType::SeasonPass, BasePersenter::Package());
}

void SeasonPassPresenter::OnCreated() {
    changed_ = RedDots::Ins().Changed.on([this] {
        if (IsLoadDone()) Refresh();
    });
    OnTap(*view->all, [this] {
        Pass().ReceiveAll();
        Refresh();
    });
    for (const auto& pass : passes) {
        OnTap(view->paper->get(pass.button), [this, row = pass.row]() -> eng::Task<> {
            if (co_await Pass().Buy(row)) Refresh();
        });
        OnTap(view->paper->get(pass.film), [this, row = pass.row]() -> eng::Task<> {
            co_await Pass().Watch(row);
            Refresh();
        });
    }
}

void SeasonPassPresenter::OnOpened() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::SeasonPass);
    const auto levels = SeasonPassManager::GetLevels();
    if (!round || levels.empty()) return Close();
    view->money.ShowInsteadOfTickets(0);
    view->content->set({{"tabs", HasTabs()}, {"season", SeasonOf(*round)}});
    view->act->set({{"title/title", Text(round->ActiveName)}, {"text_des", Text(round->ActiveDis)}});
    std::string rules = Text(round->ActiveRule);
    if (const auto* season = OperationActivityManager::Ins().FindShow(GroupOf(*round)))
        rules += "<br>" + Text(season->GroupRule);
    ShowRulesOnTap(view->act->get("btn_rule"), rules);
    ShowTimeLeft(view->act->get("probar/text_time"), EActivityType::SeasonPass);
    const auto warn = [words = Told("SeasonPass_tag6")](std::int64_t left) { return IsLate(left) ? words(left) : ""; };
    CountDown(view->act->get("end/text_end"), {.Left = SeasonPassManager::GetSecondsLeft, .Words = warn});
    for (const auto& pass : passes)
        view->paper->set(fmt::format("{}/title", pass.button),
                         GiftPackTool::MoneyText(SeasonPassManager::GetMoney(pass.row)));
    Refresh();

    // What can be claimed is seen at once, or else how far he is.
    const auto hasReward = [](const SeasonPassCfg* level) {
        return std::ranges::any_of(std::array{SeasonPassFree, SeasonPassBase, SeasonPassPremium}, [&](auto row) {
            return Pass().GetState(*level, row) == SeasonPassState::CanReceive;
        });
    };
    auto first = std::ranges::find_if(levels, hasReward);
    if (first == levels.end()) first = std::ranges::find(levels, int(Pass().Data.SeasonCurLv), &SeasonPassCfg::Level);
    if (first != levels.end()) view->levels->show(int(first - levels.begin()), false, true);
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "pass_active"});
}

void ShowSeasonLevel(eng::ui::Component& place) {
    const auto experience = Pass().GetExperience();
    const double share = experience.Needed > 0 ? std::min(1., double(experience.Held) / experience.Needed) : 0;
    place.set({{"probar", share * 100},
               {"probar/text_value", fmt::format("{}/{}", experience.Held, experience.Needed)},
               {"badge/text_lv", int(Pass().Data.SeasonCurLv)}});
}

void SeasonPassPresenter::Refresh() {
    ShowSeasonLevel(*view->act);
    bool hasFilms = false;
    for (const auto& pass : passes) {
        const bool isBought = Pass().IsBought(pass.row);
        view->paper->set(fmt::format("{}/state", pass.button), isBought);
        view->paper->get(pass.button).grey = isBought;
        const auto films = SeasonPassManager::GetFilms(pass.row);
        view->paper->set(fmt::format("{}/title", pass.film), fmt::format("🎬 {}/{}", films.Seen, films.Needed));
        const bool isOffered = films.Needed && !isBought && SeasonPassManager::GetSecondsLeft();
        view->paper->get(pass.film).visible = isOffered;
        hasFilms |= isOffered;
    }
    view->paper->set("films", hasFilms);
    const bool isDue = Pass().HasRewards();
    view->all->set("due", isDue);
    view->all->grey = !isDue;
    view->act->get("end").visible = isDue;
    const auto levels = SeasonPassManager::GetLevels();
    view->levels->setItems(
        levels, [this, last = int(levels.size()) - 1](eng::ui::Component& row, const SeasonPassCfg* level, int place) {
            FillLevel(row, *level, place == 0, place == last);
        });
}

void SeasonPassPresenter::FillLevel(eng::ui::Component& row, const SeasonPassCfg& level, bool isFirst, bool isLast) {
    const int now = Pass().Data.SeasonCurLv;
    row.set({{"state", level.Level > now}, {"badge/text_level", level.Level}});
    // The golden line ends at the badge of the level that he has; with the last one it is whole.
    const float begin = float(level.Level) - (isFirst ? 1 : .5f), end = float(level.Level) + (isLast ? 0 : .5f);
    row.get("line_bar").scaleY = std::clamp((float(now) - begin) / (end - begin), 0.f, 1.f);

    for (const auto track : {SeasonPassFree, SeasonPassBase, SeasonPassPremium}) {
        const auto state = Pass().GetState(level, track);
        enum Look { Claim, NotBought, NotReached, Claimed };
        const Look look = !Pass().IsBought(track)                ? NotBought
                          : state == SeasonPassState::Lock       ? NotReached
                          : state == SeasonPassState::CanReceive ? Claim
                                                                 : Claimed;
        constexpr float room = 266;
        auto& rewards = row.get<eng::ui::List>(fmt::format("list_{}", int(track)));
        rewards.setItems(SeasonPassManager::GetRewards(level, track),
                         [this, look, track, &level](eng::ui::Component& cell, IdAndCount reward) {
                             auto show = RewardTools::GetRewardShowById(reward.id, reward.count);
                             show.ShowMask = look == Claimed;
                             FillReward(cell.get<eng::ui::Component>("reward"), show);
                             cell.set("state", look);
                             cell.click.set([this, look, track, &level] {
                                 if (look == NotBought) SimTools::Refuse("SeasonPass_tag10");
                                 if (look == NotReached) SimTools::Refuse("SeasonPass_tag11");
                                 if (look != Claim) return;
                                 Pass().Receive(level, track);
                                 Refresh();
                             });
                         });
        FitInto(room, rewards);
    }
}

}
