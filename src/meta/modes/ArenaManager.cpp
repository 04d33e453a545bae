#include "meta/modes/ArenaManager.h"

#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/GMCommand.h"
#include "meta/common/Requests.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/people/MailManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Goods.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"

namespace ZavUroz {
using Main::Module::Services::ArenaService, TaskDefine::TaskBoxState;

namespace {

constexpr int noSeason = 20009;  // the server's word

std::int64_t Now() { return CommonTools::GetUtcTimeStamp(); }
bool IsWithin(std::int64_t from, std::int64_t to) { return from <= Now() && Now() <= to; }

// Tells the designers of a fight, and how its player stands.
template <class R> void Track(R report) {
    const auto& arena = ArenaManager::Ins();
    report.arena_damage = eng::clampInt(double(arena.GetDamage()));
    if (const auto& group = arena.GetGroup()) {
        report.arena_rank = group->rank;
        report.arena_group = group->rank_group;
    }
    TASDK::Ins().Track(report);
}

const Listed dot{RedDot{PlayerSystemUnlock::Arena, [] { return ArenaManager::Ins().Data.Tries.Left() > 0; }}};
const Listed more{GMCommand{
    .Place = 8, .Label = "增加竞技场挑战次数", .Run = [](auto&) { ArenaManager::Ins().Data.Tries.Extra = 500; }}};

}

ArenaData::ArenaData()
    : DataBlock("ArenaSystem_DB"), Tries(this, {.Used = "ArenaDayChallengeCount", .Date = "ArenaDayChallengeDate"}, [] {
          return DataManager::GlobalCfgs(GlobalConfig::ArenaChallengeTimesDay).Ints();
      }) {}

ArenaManager::ArenaManager() : Data(LocalDataManager::Ins().GetData<ArenaData>()) {}

void ArenaManager::Init() {
    TimeManager::Ins().OnNewDay(NewDayStep::Arena, [this](bool isNewWeek) {
        Data.Tries.Renew();
        RenewSeason();
        if (!isNewWeek) return;
        Data.MaxDamageWeekly = 0;
        Data.MaxDamageTimeWeekly = 0;
    });
}

void ArenaManager::EnterScene(BaseScene*) {
    isSeasonEnd_ = isSeasonEnd_ && !season_;
    RenewSeason();
    TimeManager::Ins().WhenSet([this] {
        if (SimTools::IsInCity()) tasks_.start(SendReports());
    });
}

// The board shows how long it lasts, also while nobody fights.
void ArenaManager::RenewSeason() {
    if (season_ && season_->show_end_time <= Now()) season_.reset();
    if (!season_) tasks_.start(AskForSeason());
}

// Nobody has asked for it, so nobody hears of a failure.
eng::Task<> ArenaManager::AskForSeason() {
    try {
        if (auto season = co_await ArenaService::Ins().InitSeason()) {
            season_ = std::move(season);
            isSeasonEnd_ = false;
        }
    } catch (const Service::ServerException& refused) {
        if (refused.ErrorCode == noSeason) isSeasonEnd_ = true;
    }
    RedDots::Ins().Renew();
}

// ---- What the server has told ----

const ArenaManager::Tier* ArenaManager::GetTier(int rank) const {
    if (!season_) return nullptr;
    const auto& tiers = season_->rank_group_config;
    const auto tier = std::ranges::find(tiers, rank, &Tier::rank_group);
    return tier == tiers.end() ? nullptr : &*tier;
}

const ArenaManager::Tier* ArenaManager::GetTier() const {
    if (!season_ || !group_) return nullptr;
    return GetTier(IsSeasonSettlement() ? season_->rank_group : group_->rank_group);
}

int ArenaManager::GetCurrentLevel() const {
    const Tier* tier = GetTier();
    const auto place = std::size_t(tier ? tier->rank_group - 1 : -1);
    return tier && place < season_->arena_level.size() ? season_->arena_level[place] : 0;
}

bool ArenaManager::IsSeasonSettlement() const { return season_ && IsWithin(season_->end_time, season_->show_end_time); }

EArenaState ArenaManager::CalArenaState() const {
    return Data.Tries.Left() < 1 ? EArenaState::OutOfTickets : GetPhase();
}

EArenaState ArenaManager::GetPhase() const {
    if (group_ && !IsSeasonSettlement()) {
        if (IsWithin(group_->not_allowed_battle_time, group_->settlement_start_time)) return EArenaState::PreSettlement;
        if (IsWithin(group_->settlement_start_time, group_->settlement_end_time)) return EArenaState::Settlement;
    }
    return isSeasonEnd_ || IsSeasonSettlement() || !GetTier() ? EArenaState::SeasonEnd : EArenaState::Normal;
}

void ArenaManager::Forget() {
    season_.reset();
    group_.reset();
    RenewSeason();
}

bool ArenaManager::DropIfOver() {
    const std::int64_t now = Now();
    const bool isWeekOver = group_ && group_->settlement_end_time && group_->settlement_end_time < now;
    const bool isSeasonOver = season_ && season_->show_end_time < now;
    if (isWeekOver) group_.reset();
    if (isSeasonOver) season_.reset();
    return isWeekOver || isSeasonOver;
}

eng::Task<bool> ArenaManager::Prepare() {
    DropIfOver();
    // A season that was asked for before its end does not know how it has ended.
    if (IsSeasonSettlement() && askedAt_ < season_->end_time) season_.reset();
    if (!season_ || !group_) {
        const auto cover = Prompts::Ins().Cover();
        askedAt_ = Now();
        try {
            // Without a network nobody waits for a second answer, and the board keeps what it knows.
            if (auto season = co_await ArenaService::Ins().InitSeason()) {
                auto group = co_await ArenaService::Ins().GetGroup();
                season_ = std::move(season);
                group_ = std::move(group.Data);
                damage_ = group.RankValue;
                isSeasonEnd_ = false;
            }
        } catch (const Service::ServerException& refused) {
            isSeasonEnd_ |= refused.ErrorCode == noSeason;
            ShowRefusal(refused.ErrorCode, {{noSeason, "ArenaTip_05"}}, "Error");
            co_return false;
        }
    }
    if (!season_ || !group_) {
        SimTools::Refuse("NETWORK_PROMPT_NET_ERROR");
        co_return false;
    }
    Data.Tries.Renew();
    BeginSeason();
    co_return true;
}

void ArenaManager::BeginSeason() {
    if (Data.SeasonIDForChallengeCount > 0 && Data.SeasonIDForChallengeCount == season_->season_id) return;
    ShowRewardStruct left;  // the baskets of the last season
    for (const auto& box : GetBoxes())
        if (GetBoxState(box) == TaskBoxState::Available)
            RewardTools::MergeIntDic(left.RewardDic, RewardTools::RollDrop(box.Reward).items);
    left.IsMerge = left.IsAddRwd = true;
    if (!left.RewardDic.empty()) SimTools::ShowReward(left, Reason::ArenaBoxReceive);
    Data.SeasonIDForChallengeCount = season_->season_id;
    Data.ArenaSeasonChallengeCount = 0;
    Data.ArenaSeasonReceiveBoxs = {};
}

// ---- The end of a week and of a season ----

eng::Task<std::optional<ArenaManager::WeekResult>> ArenaManager::TakeWeekResult() {
    if (!group_ || (group_->group.empty() && group_->old_group.empty()) || Data.SettledGroup == group_->group)
        co_return std::nullopt;
    Data.SettledGroup = group_->group;
    WeekResult result{.Tier = group_->rank_group};
    if (group_->old_group.empty()) co_return result;
    tasks_.start(MailManager::Ins().RefreshMailList());
    const auto cover = Prompts::Ins().Cover();
    const auto ranks = co_await Service::OrNone(ArenaService::Ins().GetRankList(group_->old_group));
    if (!ranks || !*ranks) {
        SimTools::Refuse("NETWORK_PROMPT_NET_ERROR");
        co_return std::nullopt;
    }
    result.Rank = (*ranks)->rank;
    result.Damage = (*ranks)->rank_value;
    co_return result;
}

bool ArenaManager::TakeSeasonResult() {
    if (!IsSeasonSettlement() || Data.SeasonIDForSeasonSettlement == season_->season_id) return false;
    Data.SeasonIDForSeasonSettlement = season_->season_id;
    tasks_.start(MailManager::Ins().RefreshMailList());
    return true;
}

// ---- Fights ----

void ArenaManager::BeginBattle() {
    Data.Tries.Begin();
    ta::ArenaStartFight report;
    report.arena_start_time = int(Now());
    Track(report);
}

void ArenaManager::EndBattle(std::int64_t damage, int seconds, bool isDecided) {
    ta::ArenaEndFight report;
    report.arena_end_damage = eng::clampInt(double(damage));
    Track(report);
    Data.Tries.Use();
    if (!isDecided) return;
    Data.ArenaSeasonChallengeCount += 1;
    Report(damage, seconds);
}

void ArenaManager::Report(std::int64_t damage, int seconds) {
    if (damage < 1 || !group_) return;
    Data.Reports.Edit().push_back({group_->group, damage, Now(), seconds});
    tasks_.start(SendReports());
}

eng::Task<> ArenaManager::SendReports() {
    co_await Data.Reports.Send([this](DamageReport report) { return Send(std::move(report)); });
}

// All attempts bear the same time: the server counts what arrives twice once. Without a network the player decides when
// to try again; a refusal is final.
eng::Task<> ArenaManager::Send(DamageReport report) {
    const auto [group, damage, now, seconds] = report;
    auto& player = PlayerManager::Ins();
    const auto *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    for (std::int64_t best = 0; !best;) {
        try {
            const auto cover = Prompts::Ins().Cover();
            best = co_await ArenaService::Ins().UpdGroup(group, player.GetPlayerName(), avatar ? avatar->ID : 0,
                                                         frame ? frame->ID : 0, damage, now);
        } catch (const Service::ServerException& refused) {
            ShowRefusal(refused.ErrorCode, {}, "Error");
            co_return;
        }
        if (!best) co_await Prompts::Ins().NetworkPrompt();
        damage_ = best ? best : damage_;
    }
    if (group_ && group_->group == group) group_->on_rank = true;
    const bool isThisWeek = GameWeek(GameDay(now)) == GameWeek(GameDay(Now()));
    if (isThisWeek && damage > Data.MaxDamageWeekly) {
        Data.MaxDamageWeekly = damage;
        Data.MaxDamageTimeWeekly = std::max(seconds, DataManager::GlobalCfgs(GlobalConfig::ArenaRewardTime).Int());
    }
    RedDots::Ins().Renew();
}

ItemCounts ArenaManager::GetRewards(int seconds) const {
    ItemCounts rewards;
    const int unit = DataManager::GlobalCfgs(GlobalConfig::ArenaRewardTime).Int();
    const int level = std::max(SimDataManager::Ins().LevelDB.CurrentLevel - 1, 1);
    const auto* row = TableManager::Ins().Row<XLevelCfg>(level);
    for (int i = 0; row && unit > 0 && i < seconds / unit; i++)
        RewardTools::MergeIntDic(rewards, RewardTools::RollDrop(row->WaveReward).items);
    return rewards;
}

void ArenaManager::Sweep() {
    if (Data.MaxDamageWeekly < 1) return;  // a new week has begun while he thought about it
    Data.Tries.Use();
    Data.ArenaSeasonChallengeCount += 1;
    ShowRewardStruct rewards;
    rewards.RewardDic = GetRewards(Data.MaxDamageTimeWeekly);
    rewards.IsMerge = rewards.IsAddRwd = true;
    if (!rewards.RewardDic.empty()) SimTools::ShowReward(rewards, "Sweep_Arena");
    Report(Data.MaxDamageWeekly, Data.MaxDamageTimeWeekly);
}

// ---- Baskets along the season ----

std::vector<ArenaChallengeRewardCfg> ArenaManager::GetBoxes() const {
    return TableManager::Ins().Rows<ArenaChallengeRewardCfg>();
}

TaskBoxState ArenaManager::GetBoxState(const ArenaChallengeRewardCfg& box) const {
    if (Data.ArenaSeasonChallengeCount < box.ChallengeTimes) return TaskBoxState::Deficiency;
    return std::ranges::count(*Data.ArenaSeasonReceiveBoxs, box.ID) ? TaskBoxState::Opened : TaskBoxState::Available;
}

void ArenaManager::ReceiveBox(const ArenaChallengeRewardCfg& box) {
    if (GetBoxState(box) != TaskBoxState::Available || !Goods::CanGiveDrop(box.Reward)) return;
    Data.ArenaSeasonReceiveBoxs.Edit().push_back(box.ID);
    ShowRewardStruct gift;
    gift.RewardDic = RewardTools::RollDrop(box.Reward).items;
    gift.IsMerge = gift.IsAddRwd = true;
    SimTools::ShowReward(gift, Reason::ArenaBoxReceive);
}

}
