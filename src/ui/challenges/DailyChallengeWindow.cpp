#include "ui/challenges/DailyChallengeWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/LevelTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/battle/XScene.h"
#include "ui/challenges/BuyTriesWindow.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/challenges/SweepPopWindow.h"
#include "ui/common/CityEntry.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using PathDF::Common, PathDF::XCommon;
using namespace GameConfig::DailyChallengeConfig;

WINDOW(DailyChallenge, "DailyChallengeWin", UILayer::PopWin, CacheTime::Max)

namespace {

Countdown UntilTomorrow() {
    return {
        .Left = [] { return TimeManager::Ins().GetSeconds2NextDay(); },
        .Words = [](std::int64_t left) { return eng::fill(Text("SHOP_REFRESH_TIME"), left / 3600, left / 60 % 60); }};
}

const Listed card{ChallengeCard{.View = ChallengeView::FightDay,
                                .Tries = [] { return TriesLeft(DailyChallengeManager::Ins().Data.ChallengeTimes); },
                                .Clock = UntilTomorrow,
                                .Open = [] { UIManager::Ins().ShowWindow<DailyChallengePresenter>(); }}};
const Listed way{
    CityEntry{.System = PlayerSystemUnlock::FightDay, .Open = [] { EnterChallenge(ChallengeView::FightDay); }}};

}

void DailyChallengePresenter::OnCreated() {
    OnTap(*view->challenge, [this] { Challenge(); });
    view->baskets.Take = [this](int box, eng::Vec3 from) {
        if (!DailyChallengeManager::Ins().ReceiveBox(box, from)) return;
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        RedDots::Ins().Renew();
        ShowBoxes();
    };
    Expose("ShowConfirm", [this] { view->tasks.start(ShowConfirm()); });
    for (const char* part : {"GetChallengeBtnGuide", "GetStartChallengeBtnGudie"})
        NamePart(part, [this]() -> eng::ui::Node* { return &*view->challenge; });
    NamePart("GetChallengeBuffGuide", [this]() -> eng::ui::Node* { return &*view->buffs; });
    for (const char* shown : {"OnChallengeBtnClickGuide", "OnChallengeBuffClickGuide", "StartChallengeBtnClickGudie"})
        Expose(shown, [] {});
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] {
        if (IsLoadDone()) Refresh();  // else the day is made when he looks
    });
}

void DailyChallengePresenter::OnOpened() {
    CountDown(*view->time, UntilTomorrow());
    Refresh();
}

void DailyChallengePresenter::Refresh() {
    DailyChallengeManager::Ins().CheckContent();
    ShowDay();
    ShowBoxes();
    ShowChallenge();
}

// The last pest of the day leads the others, and the sky shows what the cards say.
void DailyChallengePresenter::ShowDay() {
    const auto& today = DailyChallengeManager::Ins().Data;
    const auto* place = TableManager::Ins().Row<MapTitleCfg>(today.MapLevelID);
    const auto* boss =
        today.MonsterList->empty() ? nullptr : TableManager::Ins().Row<XMonsterCfg>(today.MonsterList->back());
    if (place) view->day->set("loader_map", XCommon + place->Picture);
    if (boss) {
        constexpr float largest = 1.6f;  // XMonsterCfg.Scale of who fills his place
        auto& leader = view->day->get("graph_boss");
        leader.scaleX = leader.scaleY = boss->Scale / largest;
        view->day->set("graph_boss/icon", XCommon + boss->MonsterModel);
    }
    std::vector<const SkillListCfg*> cards;
    for (int id : *today.BuffList)
        if (const auto* row = TableManager::Ins().Row<SkillListCfg>(id); row && cards.size() < 2) cards.push_back(row);
    view->buffs->setItems(cards, [this](eng::ui::Component& cell, const SkillListCfg* row, int i) {
        cell.set({{"bad", i}, {"icon", Common + row->SkillIcon}, {"title", DAded::XCommonTools::CardText(*row)}});
        view->day->set(i ? "sky_bad" : "sky_good", Common + row->SkillIcon);
    });
}

void DailyChallengePresenter::ShowBoxes() {
    const auto& daily = DailyChallengeManager::Ins();
    const auto& row = daily.GetCurDifficultyCfg();
    view->day->set("text_score", *daily.Data.Score);
    BasketBar::Score score{
        .Now = daily.Data.Score, .From = row.RewardWave.empty() ? 0 : row.RewardWave[0], .Box = row.BoxIcon};
    for (int box = 0; box < std::min(std::ssize(row.RewardWave), std::ssize(row.Reward)); box++) {
        score.Most = row.RewardWave[std::size_t(box)];
        score.Baskets.push_back({.At = score.Most,
                                 .State = daily.GetBoxState(box),
                                 .Drop = row.Reward[std::size_t(box)],
                                 .Name = Text("FIGHT_DAY_REWARD_WAVE")});
    }
    view->baskets.Show(score);
}

void DailyChallengePresenter::ShowChallenge() {
    const auto& daily = DailyChallengeManager::Ins();
    const auto state = daily.GetState();
    const bool isSold = state == DailyChallengeState::Purchasable;
    const std::string tries = state == DailyChallengeState::Challengeable
                                  ? fmt::format(" {}/{}", *daily.Data.ChallengeTimes, FreeDailyChallengTimes)
                                  : "";
    view->challenge->set("title", Text(isSold ? "FIGHT_DAY_TIMES_BUY_TITLE" : "FIGHT_DAY_STRAT") + tries);
    ShowPrice(view->challenge->get<eng::ui::Component>("lab"), isSold ? ExtraCostId : ItemId::Ticket,
              isSold ? ExtraCostCount : TicketCost);
    view->challenge->grey = state == DailyChallengeState::UnChallengeable;
}

// ---- Into battle ----

void DailyChallengePresenter::Challenge() {
    auto& daily = DailyChallengeManager::Ins();
    if (daily.GetState() == DailyChallengeState::Purchasable) return SellTry();
    if (daily.GetState() != DailyChallengeState::Challengeable || SimTools::ExplainLack(ItemId::Ticket, TicketCost))
        return;
    const int best = daily.CalScoreByWave(daily.Data.MaxLayerWeekly);
    if (daily.Data.MaxLayerWeekly < 1) return Fight();
    const auto sweep = [this] {
        DailyChallengeManager::Ins().Sweep();
        RedDots::Ins().Renew();
        Refresh();
    };
    UIManager::Ins().ShowWindow<SweepPopPresenter>(eng::fill(Text("Skip_Fight_Daily"), best), std::function(sweep),
                                                   std::function([this] { Fight(); }));
}

// For a lesson that wants him to know the price before he begins.
eng::Task<> DailyChallengePresenter::ShowConfirm() {
    const std::string title = Text("FIGHT_DAY_FIRST_FIGHT_TITLE"),
                      text = eng::fill(Text("FIGHT_DAY_FIRST_FIGHT_TIPS"), TicketCost);
    if ((co_await ShowConfirmDialog(title, text, false)).Confirmed) Challenge();
}

void DailyChallengePresenter::SellTry() {
    const auto buy = [this] {
        if (DailyChallengeManager::Ins().BuyTry()) ShowChallenge();
    };
    UIManager::Ins().ShowWindow<BuyTriesPresenter>(TriesOffer{.Item = ExtraCostId,
                                                              .Price = ExtraCostCount,
                                                              .Buy = buy,
                                                              .Watch = [this] { view->tasks.start(WatchForTry()); },
                                                              .Title = "FIGHT_DAY_TIMES_BUY_TITLE",
                                                              .Question = "FIGHT_DAY_TIMES_BUY_TEXT"});
}

eng::Task<> DailyChallengePresenter::WatchForTry() {
    if (co_await DailyChallengeManager::Ins().WatchForTry()) ShowChallenge();
}

void DailyChallengePresenter::Fight() {
    if (!CheckFormation()) return Close();
    if (!DailyChallengeManager::Ins().Challenge(DailyChallengeManager::Way::Fight)) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::DailyChallenge);
}

}
