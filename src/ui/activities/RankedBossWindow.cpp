#include "ui/activities/RankedBossWindow.h"

#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "framework/SceneManager.h"
#include "framework/WindowExample.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/Requests.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/battle/XScene.h"
#include "ui/challenges/BuyTriesWindow.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/challenges/RankRewardWindow.h"
#include "ui/challenges/RankWindow.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

namespace ZavUroz {
using Main::Module::Services::RankData;

WINDOW(ActiveDevil, "ActiveDevilWin", UILayer::Active, CacheTime::Once)
WINDOW(ActiveMix, "ActiveDevilWin", UILayer::Active, CacheTime::Once)

namespace {

OperationActivityManager& Events() { return OperationActivityManager::Ins(); }

std::string Say(const RankedBossManager& event, const char* number) {  // Active_Devil_04, Active_Mix_04
    return Text(event.Kind.Texts + std::string(number));
}

void ShowRewards(const RankedBossManager& event, int ownRank) {
    RankRewardTable table{.Title = Say(event, "11"), .Text = Say(event, "12"), .Label = Say(event, "13")};
    for (const auto& row : event.GetRewards(event.Data.GroupLevel))
        table.Rows.push_back(
            RewardOfRanks(row.Rank[0], row.Rank[1], ownRank, RewardTools::GetAllRewardShowListByDrop(row.Reward)));
    UIManager::Ins().ShowWindow<RankRewardPresenter>(std::move(table));
}

// Half-way through a round, also in a month without one.
template <class Presenter> void ShowSample(RankedBossManager& event) {
    BeginExample(event.Kind.Type);
    event.Data.TotalPoint = 4820;
    event.Data.MaxPoint = 1960;
    UIManager::Ins().ShowWindow<Presenter>();
}
const Listed nightSample{
    WindowExample{"ActiveDevil", [] { ShowSample<ActiveDevilPresenter>(ActiveDevilManager::Ins()); }}};
const Listed mixSample{WindowExample{"ActiveMix", [] { ShowSample<ActiveMixPresenter>(ActiveMixManager::Ins()); }}};

const Listed devils{
    ActivityWindow{EActivityType::ActiveDevil, "ActiveDevil", [] { return ActiveDevilManager::Ins().Join(); }}};
const Listed mix{ActivityWindow{EActivityType::ActiveMix, "ActiveMix", [] { return ActiveMixManager::Ins().Join(); }}};

}

std::string RankedBossPresenter::Package() const { return PackageOf(event_.Kind.Type, BasePersenter::Package()); }

void RankedBossPresenter::OnCreated() {
    view->money.ShowInsteadOfTickets(0);
    OnTap(*view->challenge, [this] { Challenge(); });
    OnTap(*view->ranks, [this] { return ShowRanks(); });
    subs_.push_back(RedDots::Ins().Changed.on([this] { Refresh(); }));
}

void RankedBossPresenter::OnOpened() {
    event_.Data.Tries.Renew();
    view->content->set("tabs", HasTabs());
    const auto* round = Events().GetRound(event_.Kind.Type);
    view->rules->visible = round != nullptr;
    if (round) {
        view->content->set("top/title", Text(round->ActiveName));
        ShowRulesOnTap(*view->rules, Text(round->ActiveRule));
    }
    auto& plate = view->content->get("top/clock");
    plate.visible = true;
    CountDown(
        view->content->get("top/clock/text_time"),
        {.Left = Until(Events().GetActivityEndTime(event_.Kind.Type)),
         .Words = [](std::int64_t left) { return Text("Common_Left_Time") + CommonTools::GetRemainFormatTime(left); },
         .Over = [&plate] { plate.visible = false; }});
    view->panel->set({{"text_damage_tag", Say(event_, "04")}, {"text_high_tag", Say(event_, "05")}});
    view->challenge->get("lab/icon").visible = false;  // tries cost nothing
    Refresh();
}

void RankedBossPresenter::Refresh() {
    view->panel->set({{"text_damage", *event_.Data.TotalPoint}, {"text_high_damage", *event_.Data.MaxPoint}});
    view->challenge->set("lab/title", TriesLeft(event_.Data.Tries.Left()));
}

void RankedBossPresenter::Challenge() {
    if (!CheckFormation()) return LeaveActivities();
    if (!CheckTries(event_.Data.Tries, event_.Kind.BuyReason, [this] { Refresh(); })) return;
    if (event_.Kind.Type == EActivityType::ActiveDevil) eng::ins<eng::Events>().send(EventConfig::OnDevilsChallenge);
    event_.Data.Tries.Use();
    LocalDataManager::Ins().CheckSave();  // nothing is written while he fights
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Devils, int(event_.Kind.Type));
}

eng::Task<> RankedBossPresenter::ShowRanks() {
    std::optional<RankData> ranks;
    co_await event_.Join();
    try {
        const auto cover = Prompts::Ins().Cover();
        ranks = co_await event_.GetRankList();
    } catch (const Service::ServerException& refused) {
        ShowRefusal(refused.ErrorCode, {}, "Error");
    }
    if (!ranks) co_return;
    UIManager::Ins().ShowWindow<RankPresenter>(
        RankBoard{.Title = Say(event_, "08"),
                  .EndLabel = Say(event_, "14"),
                  .End = Events().GetActivityEndTime(event_.Kind.Type),
                  .Ranks = *ranks,
                  .Rules = Say(event_, "10"),
                  .Rewards = [&event = event_](int own) { ShowRewards(event, own); }});
}

}
