#include "meta/activities/RankedBoss.h"

#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Requests.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/people/MailManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/Goods.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/RankTables.h"

#include <algorithm>

namespace ZavUroz {
using Main::Module::Services::CrusadeService, Main::Module::Services::RankData;

namespace {

constexpr int nobodyYet = 20005;  // the server's word for a group in which nobody has fought

constexpr RankedBossKind devils{.Type = EActivityType::ActiveDevil,
                                .RankReward = GlobalConfig::DevilsRankReward,
                                .BuyReason = Reason::DevilBuyChallengeTimes,
                                .Texts = "Active_Devil_"};
constexpr RankedBossKind mix{.Type = EActivityType::ActiveMix,
                             .RankReward = GlobalConfig::ActiveMixRankReward,
                             .BuyReason = Reason::MixBuyChallengeTimes,
                             .Texts = "Active_Mix_"};

template <class Manager> Activity RulesOf(const RankedBossKind& kind) {
    return {.Type = kind.Type,
            .Begin = [](const ActiveCenterCfg& round) { Manager::Ins().Begin(round); },
            .End = [] { Manager::Ins().End(); },
            .HasNews = [] { return Manager::Ins().Data.Tries.Left() > 0; }};
}
const Listed night{RulesOf<ActiveDevilManager>(devils)};
const Listed mixed{RulesOf<ActiveMixManager>(mix)};

}

RankedBossData::RankedBossData(std::string name, DayTries::Rules rules)
    : DataBlock(std::move(name)),
      Tries(this, {.Used = "DayChallengeCount", .Date = "DayChallengeDate", .Bought = "DayDiamondBuyCount"}, rules) {}
ActiveDevilData::ActiveDevilData()
    : RankedBossData("ActiveDevil_DB",
                     [] { return DataManager::GlobalCfgs(GlobalConfig::DevilsChallengeTimes).Ints(); }) {}
ActiveMixData::ActiveMixData()
    : RankedBossData("ActiveMix_DB",
                     [] { return DataManager::GlobalCfgs(GlobalConfig::ActiveMixChallengeTimes).Ints(); }) {}

RankedBossManager::RankedBossManager(const RankedBossKind& kind, RankedBossData& data) : Kind(kind), Data(data) {}
ActiveDevilManager::ActiveDevilManager()
    : RankedBossManager(devils, LocalDataManager::Ins().GetData<ActiveDevilData>()) {}
ActiveMixManager::ActiveMixManager() : RankedBossManager(mix, LocalDataManager::Ins().GetData<ActiveMixData>()) {}

void RankedBossManager::Init() {
    const auto step = Kind.Type == EActivityType::ActiveDevil ? NewDayStep::Devil : NewDayStep::Mix;
    TimeManager::Ins().OnNewDay(step, [this](bool) { Data.Tries.Renew(); });
}

// The calendar has closed what is over by now: it comes earlier.
void RankedBossManager::EnterScene(BaseScene* scene) {
    if (scene->Name != SceneConfig::SimSceneName) return;
    TimeManager::Ins().WhenSet([this] { tasks_.start(ComeHome()); });
}

eng::Task<> RankedBossManager::ComeHome() {
    co_await SendReports();
    co_await ClaimRanks();
}

// ---- Rounds ----

void RankedBossManager::End() {
    if (!Data.GroupID->empty()) Data.Claims.Edit().push_back({Data.ActiveCenterId, Data.GroupID});
    Data.MaxPoint = 0;
    Data.TotalPoint = 0;
    Data.GroupID = {};
    Data.GroupLevel = 0;
}

eng::Task<> RankedBossManager::Join() {
    if (!Data.GroupID->empty() || !OperationActivityManager::Ins().IsActivityOpen(Kind.Type)) co_return;
    const auto cover = Prompts::Ins().Cover();
    const int round = Data.ActiveCenterId;
    const auto group = co_await CrusadeService::Ins().GetGroup(Tag(), PlayerManager::Ins().GetLv());
    if (!group || round != Data.ActiveCenterId) co_return;
    Data.GroupID = group->group;
    Data.GroupLevel = group->group_level;
}

eng::Task<std::optional<RankData>> RankedBossManager::GetRankList() {
    return CrusadeService::Ins().GetRankList(Data.GroupID, Tag());
}

std::vector<ActiveRankCfg> RankedBossManager::GetRewards(int groupLevel) const {
    std::vector<ActiveRankCfg> rewards;
    const auto groups = DataManager::GlobalCfgs(Kind.RankReward).IntRows();
    const auto group =
        std::ranges::find_if(groups, [&](const Ints& row) { return row.size() > 1 && row[0] == groupLevel; });
    if (group != groups.end())
        for (const auto& row : TableManager::Ins().Rows<ActiveRankCfg>())
            if (row.ActiveID == int(Kind.Type) && row.RankGroup == (*group)[1] && row.Rank.size() > 1)
                rewards.push_back(row);
    if (rewards.empty())
        eng::log(eng::Level::Error,
                 "未找到排名奖励组 (no rewards for the ranks of level " + std::to_string(groupLevel) + ")");
    return rewards;
}

// ---- Points ----

void RankedBossManager::EndBattle(std::int64_t points) {
    if (points < 1) return;
    Data.MaxPoint = std::max(*Data.MaxPoint, points);
    Data.Reports.Edit().push_back({Data.ActiveCenterId, Data.GroupID, points, TimeManager::Ins().GetCurSeconds()});
    tasks_.start(SendReports());
}

eng::Task<> RankedBossManager::SendReports() {
    co_await Data.Reports.Send([this](PointReport report) { return Send(std::move(report)); });
}

// All attempts bear the same time: the server counts what arrives twice once. Without a network the player decides when
// to try again; a refusal is final.
eng::Task<> RankedBossManager::Send(PointReport report) {
    const auto [id, known, points, now] = report;
    const std::string round = std::to_string(id);
    std::string group = known;
    auto& player = PlayerManager::Ins();
    const auto *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    CrusadeService::Standing standing;
    while (true) {
        if (group.empty()) {
            co_await Join();
            if (round != Tag() || !OperationActivityManager::Ins().IsActivityOpen(Kind.Type)) co_return;  // too late
            group = Data.GroupID;
        }
        try {
            const auto cover = Prompts::Ins().Cover();
            if (!group.empty())
                standing = co_await CrusadeService::Ins().UpdGroup(
                    group, round, player.GetPlayerName(), avatar ? avatar->ID : 0, frame ? frame->ID : 0, points, now);
        } catch (const Service::ServerException& refused) {
            ShowRefusal(refused.ErrorCode, {}, "Error");
            co_return;
        }
        if (standing.Total) break;
        co_await Prompts::Ins().NetworkPrompt();
    }
    if (round != Tag() || group != *Data.GroupID) co_return;
    Data.TotalPoint = standing.Total;
    TASDK::Ins().Track(ta::DemonFightResult{.demon_score = points,
                                            .demon_score_total = Data.TotalPoint,
                                            .demon_socre_high = Data.MaxPoint,
                                            .demon_rank = standing.Rank});
}

// ---- What a rank earns ----

eng::Task<> RankedBossManager::ClaimRanks() {
    const auto claims = *Data.Claims;
    for (const auto& claim : claims) co_await Claim(claim);
}

// The mail is written and the claim forgotten in the same frame, so both are saved or none. Without an answer it is
// asked for again when he comes home next.
eng::Task<> RankedBossManager::Claim(RankClaim claim) {
    std::optional<RankData> ranks;
    bool isEmpty = false;
    try {
        ranks = co_await CrusadeService::Ins().GetRankList(claim.GroupID, std::to_string(claim.ActiveCenterId));
    } catch (const Service::ServerException& refused) {
        isEmpty = refused.ErrorCode == nobodyYet;
        if (isEmpty) ranks.emplace();
    }
    // He has fought: a board without anybody is no answer.
    if (!ranks || (!isEmpty && ranks->rank_list.empty())) co_return;
    const auto rewards = ranks->on_rank ? GetRewards(ranks->group_level) : std::vector<ActiveRankCfg>();
    const auto earned = std::ranges::find_if(
        rewards, [rank = ranks->rank](const ActiveRankCfg& row) { return rank >= row.Rank[0] && rank <= row.Rank[1]; });
    const bool isEarned = earned != rewards.end();
    const bool canPay =
        !isEarned || (Goods::CanGiveDrop(earned->Reward) && TableManager::Ins().Find<EmailCfg>(earned->EmailID));
    if (ranks->on_rank && (rewards.empty() || !canPay)) co_return;  // what the tables lack now waits for better ones
    const auto isThis = [&](const RankClaim& each) {
        return each.ActiveCenterId == claim.ActiveCenterId && each.GroupID == claim.GroupID;
    };
    if (!std::erase_if(Data.Claims.Edit(), isThis) || !isEarned) co_return;
    MailManager::Ins().CreateLocalMailFromID(earned->EmailID, RewardTools::RollDrop(earned->Reward).items,
                                             {std::to_string(ranks->rank)});
    TASDK::Ins().Track(ta::DemonRankReward{
        .demon_score_total = ranks->rank_value, .demon_rank = ranks->rank, .email_reward_id = earned->Reward});
}

}
