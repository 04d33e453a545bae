#include "ui/challenges/ArenaWindow.h"

#include "data/Prompts.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "framework/WindowExample.h"
#include "meta/common/Numbers.h"
#include "meta/common/Requests.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/AFKTool.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/LevelTables.h"
#include "meta/tables/ModeTables.h"
#include "ui/battle/XScene.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/challenges/RankRewardWindow.h"
#include "ui/challenges/RankSettlementWindow.h"
#include "ui/challenges/RankWindow.h"
#include "ui/challenges/SweepPopWindow.h"
#include "ui/common/CityEntry.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using Main::Module::Services::ArenaService, Main::Module::Services::RankData, CommonTools::FormatNum,
    CommonTools::GetRemainFormatTime, PathDF::Common, PathDF::XCommon;

WINDOW(RankArena, "RankArenaWin", UILayer::PopWin, CacheTime::Max)

namespace {

ArenaManager& Arena() { return ArenaManager::Ins(); }

std::string IconOf(const ArenaManager::Tier& tier) { return Common + tier.rank_group_icon; }

std::vector<RewardShow> GiftsOf(const std::vector<Main::Module::Services::Item>& items) {
    std::vector<RewardShow> gifts;
    for (const auto& item : items) gifts.push_back(RewardTools::GetRewardShowById(item.item_id, item.item_num));
    return gifts;
}

// ---- The way in ----

eng::Task<> ShowSample() {
    if (co_await Arena().Prepare()) UIManager::Ins().ShowWindow<RankArenaPresenter>();
}
const Listed sample{WindowExample{"RankArena", [] { eng::App::current().tasks.start(ShowSample()); }}};

eng::Task<> TellWeek() {
    const auto week = co_await Arena().TakeWeekResult();
    if (!week) co_return;
    RankSettlement told{
        .Title = Text("ArenaFunctionName"), .Result = Text("ArenaSettlement_01"), .Label = Text("ArenaSettlement_04")};
    if (week->Rank) {
        told.Result = fmt::format("{}[color=#27C2C2]{}[/color]", Text("ArenaSettlement_02"), week->Rank);
        told.Mail = Text("ArenaSettlement_03");
    }
    if (const auto* tier = Arena().GetTier(week->Tier)) {
        told.Icon = IconOf(*tier);
        told.Name = Text(tier->rank_group_name);
    }
    co_await UIManager::Ins().ShowWindowAsync<RankSettlementPresenter>(told);
    if (week->Rank)
        TASDK::Ins().Track(ta::ArenaResultGroup{
            .arena_damage = week->Damage, .arena_rank = week->Rank, .arena_group = week->Tier, .arena_reward = {}});
}

eng::Task<> TellSeason() {
    if (!Arena().TakeSeasonResult()) co_return;
    const auto& season = *Arena().GetSeason();
    RankSettlement told{.Title = Text("ArenaSettlement_05"), .Result = Text("ArenaSettlement_06")};
    const auto* tier = season.on_season ? Arena().GetTier(season.rank_group) : nullptr;
    if (tier)
        told = {.Title = told.Title,
                .Label = Text("ArenaSettlement_07"),
                .Icon = IconOf(*tier),
                .Name = Text(tier->rank_group_name),
                .Mail = Text("ArenaSettlement_08")};
    if (tier)
        TASDK::Ins().Track(
            ta::ArenaResultSeason{.arena_damage = Arena().GetDamage(),
                                  .arena_rank = Arena().GetGroup() ? Arena().GetGroup()->rank : 0,
                                  .arena_group = tier->rank_group,
                                  .arena_reward = AFKTool::ReportOf<ta::ArenaReward>(GiftsOf(tier->season_rewards))});
    co_await UIManager::Ins().ShowWindowAsync<RankSettlementPresenter>(told);
}

eng::Task<> Enter() {
    if (!co_await Arena().Prepare() || !SimTools::IsInCity()) co_return;
    UIManager::Ins().ShowWindow<RankArenaPresenter>();
    co_await TellWeek();
    co_await TellSeason();
}

std::int64_t SeasonLeft() {
    const auto& season = Arena().GetSeason();
    return season && !Arena().IsSeasonEnd() ? Until(season->show_end_time)() : 0;
}
std::string SeasonWords(std::int64_t left) {
    if (left) return Text("ArenaMain_01") + GetRemainFormatTime(left);
    return Arena().IsSeasonEnd() || Arena().GetSeason() ? Text("ArenaTip_06") : "--:--:--";
}

const Listed card{ChallengeCard{.View = ChallengeView::Arena,
                                .Tries = [] { return TriesLeft(Arena().Data.Tries.Left()); },
                                .Clock = [] { return Countdown{.Left = SeasonLeft, .Words = SeasonWords}; },
                                .Open = [] { eng::App::current().tasks.start(Enter()); }}};
const Listed way{CityEntry{.System = PlayerSystemUnlock::Arena, .Open = [] { EnterChallenge(ChallengeView::Arena); }}};

}

void RankArenaPresenter::OnCreated() {
    view->challenge->get("lab/icon").visible = false;  // tries cost nothing
    OnTap(*view->challenge, [this] { Challenge(); });
    OnTap(*view->ranks, [this] { return ShowRanks(); });
    OnTap(*view->rewards, [this] { ShowRewards(); });
    OnTap(*view->rules, [] {
        if (const auto& season = Arena().GetSeason())
            UIManager::Ins().ShowWindow<CommonRulesPresenter>(
                eng::fill(Text("ArenaRule_02"), season->season_id, season->duration));
    });
    view->baskets.Take = [this](int place, eng::Vec3) {
        Arena().ReceiveBox(Arena().GetBoxes().at(std::size_t(place)));
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        ShowBoxes();
    };
    focus_ = eng::ins<eng::Events>().on(EventConfig::AppFocusState, [this] {
        if (IsLoadDone() && Arena().DropIfOver()) Over();
    });
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] {
        if (!IsLoadDone()) return;
        if (state_ == EArenaState::OutOfTickets) return Close();  // what he has waited for is over
        Refresh();
    });
}

void RankArenaPresenter::OnOpened() {
    Refresh();
    const auto& season = Arena().GetSeason();
    const auto& group = Arena().GetGroup();
    const auto clock = [this](const char* name, std::int64_t end, auto words) {
        view->panel->set(name, "");
        if (!end) return;  // the server has not told
        Countdown left{.Left = Until(end), .Words = words};
        if (left.Left() > 0) left.Over = [this] { Over(); };  // the last week ends before its season
        CountDown(view->panel->get(name), std::move(left));
    };
    clock("text_season_time", season ? season->show_end_time : 0, SeasonWords);
    clock("text_settlement_time", group ? group->settlement_end_time : 0, [this](std::int64_t left) {
        return state_ == EArenaState::SeasonEnd ? fmt::format("[color=#FF0000]{}[/color]", Text("ArenaSettlement_05"))
                                                : Text("ArenaMain_02") + GetRemainFormatTime(left);
    });
}

// The server's answers change what stands here. The end of a week or a season also reaches who has no tries left.
void RankArenaPresenter::OnUpdate(float) {
    if (!IsLoadDone()) return;
    const bool isNext = phase_ != Arena().GetPhase();
    if (isNext || damage_ != Arena().GetDamage()) Refresh();
    if (!isNext || phase_ == EArenaState::Normal) return;
    state_ = phase_;
    ShowChallenge();
}

// A new week or season begins.
void RankArenaPresenter::Over() {
    Arena().Forget();
    Close();
}

void RankArenaPresenter::Refresh() {
    state_ = Arena().CalArenaState();
    phase_ = Arena().GetPhase();
    damage_ = Arena().GetDamage();
    ShowGuest();
    ShowBoxes();
    ShowChallenge();
}

void RankArenaPresenter::ShowGuest() {
    const auto* level = TableManager::Ins().Find<ArenaLevelCfg>(Arena().GetCurrentLevel());
    const auto* boss = level ? TableManager::Ins().Row<XMonsterCfg>(level->BossID) : nullptr;
    for (const char* part : {"boss", "plate", "snort"}) view->content->get(part).visible = boss != nullptr;
    if (boss)
        view->content->set({{"boss/icon", XCommon + boss->MonsterModel}, {"plate/text_level_name", Text(level->Name)}});
    const auto* tier = Arena().GetTier();
    view->panel->set({{"rank_icon", tier ? IconOf(*tier) : ""},
                      {"text_group", tier ? Text(tier->rank_group_name) : ""},
                      {"text_damage", FormatNum(damage_)}});
}

void RankArenaPresenter::ShowBoxes() {
    const int fights = Arena().Data.ArenaSeasonChallengeCount;
    BasketBar::Score score{.Now = fights, .IsEven = true, .Box = "box03"};
    for (const auto& box : Arena().GetBoxes())
        score.Baskets.push_back({.At = box.ChallengeTimes,
                                 .State = Arena().GetBoxState(box),
                                 .Drop = box.Reward,
                                 .Name = eng::fill(Text("ArenaMain_04"), box.ChallengeTimes)});
    view->panel->set("text_combatTimes", eng::fill(Text("ArenaMain_03"), fights));
    view->baskets.Show(score);
}

void RankArenaPresenter::ShowChallenge() {
    const bool isOver = state_ == EArenaState::SeasonEnd;
    view->challenge->set("title", Text(isOver ? "Common_End" : "ArenaMain_05"));
    view->challenge->grey = state_ != EArenaState::Normal;
    const auto& group = Arena().GetGroup();
    Countdown clock{.Left = [] { return std::int64_t{}; }, .Words = [](std::int64_t) { return std::string(); }};
    if (state_ == EArenaState::Normal)
        clock.Words = [](std::int64_t) { return TriesLeft(Arena().Data.Tries.Left()); };
    else if (!isOver) {
        clock.Words = [](std::int64_t left) { return GetRemainFormatTime(left) + Text("ArenaMain_09"); };
        clock.Left = Until(group ? group->settlement_end_time : 0);
        if (state_ == EArenaState::OutOfTickets) clock.Left = [] { return TimeManager::Ins().GetSeconds2NextDay(); };
    }
    CountDown(*view->hint, std::move(clock));
}

// ---- What can be done here ----

static const char* WhyNot(EArenaState state) {
    switch (state) {
    case EArenaState::OutOfTickets: return "ArenaTip_03";
    case EArenaState::PreSettlement:
    case EArenaState::Settlement: return "ArenaTip_01";
    default: return "ArenaMain_08";
    }
}

void RankArenaPresenter::Challenge() {
    if (!CheckFormation()) return Close();
    if (state_ != EArenaState::Normal) return SimTools::Refuse(WhyNot(state_));
    const std::int64_t best = Arena().Data.MaxDamageWeekly;
    if (best < 1) return Fight();
    TASDK::Ins().Track(
        ta::StartChallengeChapter{.level_type = "arena",
                                  .challenge_way = 2,
                                  .chapter_id = SimDataManager::Ins().LevelDB.CurrentLevel,
                                  .tickets_remaining = SimDataManager::Ins().GetResItemNum(ItemId::Ticket),
                                  .hero_combination = HeroRoleManager::Ins().GetHeroCidAndLvList()});
    const auto sweep = [this] {
        Arena().Sweep();
        Refresh();
    };
    UIManager::Ins().ShowWindow<SweepPopPresenter>(eng::fill(Text("Skip_Fight_Arena"), best),
                                                   std::function<void()>(sweep),
                                                   std::function<void()>([this] { Fight(); }));
}

void RankArenaPresenter::Fight() {
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Arena);
}

// The best tier first.
void RankArenaPresenter::ShowRewards() {
    RankRewardTable table{
        .Title = Text("ArenaReward_04"), .Text = Text("ArenaReward_05"), .Label = Text("ArenaReward_06")};
    const auto& season = Arena().GetSeason();
    const auto& group = Arena().GetGroup();
    for (const auto& tier : season ? season->rank_group_config : std::vector<ArenaManager::Tier>{})
        table.Rows.insert(table.Rows.begin(), {.Icon = IconOf(tier),
                                               .Gifts = GiftsOf(tier.season_rewards),
                                               .IsOwn = group && group->rank_group == tier.rank_group});
    UIManager::Ins().ShowWindow<RankRewardPresenter>(std::move(table));
}

static void ShowWeekRewards(const ArenaManager::Tier& tier, int ownRank) {
    RankRewardTable table{
        .Title = Text("ArenaReward_01"), .Text = Text("ArenaReward_02"), .Label = Text("ArenaReward_03")};
    int first = 1;
    for (std::size_t i = 0; i < tier.settlement_rewards.size(); i++) {
        const int last = i < tier.settlement_rank.size() ? tier.settlement_rank[i] : 0;
        table.Rows.push_back(RewardOfRanks(first, last, ownRank, GiftsOf(tier.settlement_rewards[i])));
        first = last + 1;
    }
    UIManager::Ins().ShowWindow<RankRewardPresenter>(std::move(table));
}

eng::Task<> RankArenaPresenter::ShowRanks() {
    constexpr int nobodyYet = 20005;
    const auto& group = Arena().GetGroup();
    const auto* tier = Arena().GetTier();
    if (!group || !tier || state_ == EArenaState::Settlement || state_ == EArenaState::SeasonEnd)
        co_return SimTools::Refuse(WhyNot(state_));
    std::optional<RankData> ranks;
    try {
        const auto cover = Prompts::Ins().Cover();
        ranks = co_await ArenaService::Ins().GetRankList(group->group);
        if (!ranks) SimTools::Refuse("NETWORK_PROMPT_NET_ERROR");
    } catch (const Service::ServerException& refused) {
        ShowRefusal(refused.ErrorCode, {{nobodyYet, "ArenaTip_04"}}, "Error");
        if (refused.ErrorCode == nobodyYet) ranks.emplace();
    }
    if (!ranks || !group || !(tier = Arena().GetTier())) co_return;
    const bool isHighest = tier->rank_group == Arena().GetSeason()->rank_group_config.back().rank_group;
    UIManager::Ins().ShowWindow<RankPresenter>(
        RankBoard{.Label = Text("ArenaLeaderboard_05"),
                  .Title = Text(tier->rank_group_name),
                  .Icon = IconOf(*tier),
                  .EndLabel = Text("ArenaMain_02"),
                  .End = group->settlement_end_time,
                  .Ranks = *ranks,
                  .Hint = isHighest ? eng::fill(Text("ArenaLeaderboard_04"), tier->down)
                                    : eng::fill(Text("ArenaLeaderboard_03"), tier->up),
                  .Rules = Text("ArenaRule_04"),
                  .Rewards = [own = *tier](int rank) { ShowWeekRewards(own, rank); }});
}

}
