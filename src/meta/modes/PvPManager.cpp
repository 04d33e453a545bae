#include "meta/modes/PvPManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/time.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Goods.h"
#include "meta/tables/DataManager.h"

namespace ZavUroz {
using TaskDefine::TaskBoxState;

namespace {

std::int64_t Now() { return CommonTools::GetUtcTimeStamp(); }

std::int64_t StartOf(const PvPSeasonCfg& season) {
    constexpr int utc8 = 8 * 3600;
    const auto local = eng::parseDate(season.StartTime, "yyyyMMddHHmm");
    return local ? eng::toUnix(*local) - utc8 : 0;
}

std::vector<ta::PvPRankReward> Reported(const std::vector<RewardShow>& rewards) {
    std::vector<ta::PvPRankReward> report;
    for (const auto& reward : rewards)
        report.push_back({reward.Type == RewardType::Hero ? "hero" : "item", reward.Id, reward.Number});
    return report;
}

const Listed dot{RedDot{PlayerSystemUnlock::PVP, [] { return PvPManager::Ins().Data.Tries.Left() > 0; }}};

}

PvPData::PvPData()
    : DataBlock("PvPSystem_DB"),
      Tries(this, {.Used = "PvPDayChallengeCount", .Date = "PvPDayChallengeDate", .Bought = "PvPDayDiamondBuyCount"},
            [] { return DataManager::GlobalCfgs(GlobalConfig::PvPChallengeTimes).Ints(); }) {}

PvPManager::PvPManager() : Data(LocalDataManager::Ins().GetData<PvPData>()) {}

void PvPManager::Init() {
    TimeManager::Ins().OnNewDay(NewDayStep::PvP, [this](bool) { Data.Tries.Renew(); });
}

// ---- Ranks lie end to end, the lowest first ----

const PvPRankCfg& PvPManager::FindRankCfgByTrophies(int trophies) {
    static const PvPRankCfg none{};
    const auto& ranks = TableManager::Ins().Rows<PvPRankCfg>();
    int end = 0;
    for (const auto& rank : ranks)
        if (trophies < (end += rank.StartNumb)) return rank;
    return ranks.empty() ? none : ranks.back();
}

int PvPManager::GetFirstTrophy(int id) {
    int first = 0;
    for (const auto& rank : TableManager::Ins().Rows<PvPRankCfg>()) {
        if (rank.ID == id) return first;
        first += rank.StartNumb;
    }
    return first;
}

// ---- Seasons ----

std::int64_t PvPManager::EndOf(const PvPSeasonCfg& season) { return StartOf(season) + season.EndTime * 86400LL; }

const PvPSeasonCfg* PvPManager::FindCurrentPvPSeasonCfg() {
    for (const auto& season : TableManager::Ins().Rows<PvPSeasonCfg>())
        if (StartOf(season) < Now() && Now() < EndOf(season)) return &season;
    return nullptr;
}

const PvPSeasonCfg* PvPManager::FindCloseAreanaSeasonCfg() {
    for (const auto& season : TableManager::Ins().Rows<PvPSeasonCfg>())
        if (Now() < EndOf(season)) return &season;
    return nullptr;
}

std::optional<PvPManager::SeasonEnd> PvPManager::OnPvPViewOpen() {
    if (!TimeManager::Ins().IsSet()) return {};
    Data.Tries.Renew();
    const auto* season = FindCurrentPvPSeasonCfg();
    const int running = season ? season->ID : 0;
    if (Data.JoinSeasonID == running) return {};
    const auto* joined = TableManager::Ins().Find<PvPSeasonCfg>(Data.JoinSeasonID);
    const bool isOver = joined && StartOf(*joined) && EndOf(*joined) <= Now();
    if (Data.JoinSeasonID && !season && !isOver) return {};  // the table has a slip
    std::optional<SeasonEnd> end;
    const bool isToCome = joined && StartOf(*joined) > Now();  // the server's clock was ahead
    if (Data.JoinSeasonID && !isToCome) {
        const PvPRankCfg& rank = GetRank();
        if (!Goods::CanGiveDrop(rank.SeasonReward)) return {};  // it waits for its table
        end = {Data.JoinSeasonID, Data.TrophyNum};
        const auto baskets = GetBoxesLeft();
        Data.TrophyNum = GetFirstTrophy(rank.SeasonRank);
        Data.SeasonReceiveBoxs = {};
        end->Rewards = RewardTools::ReceiveDrop(rank.SeasonReward, Reason::PVPLastRankReward);
        TASDK::Ins().Track(ta::PvPSeasonRewardGet{.pvp_rank = rank.ID, .pvp_season_reward = Reported(end->Rewards)});
        for (const auto* basket : baskets)
            for (const auto& gift : RewardTools::ReceiveDrop(basket->RankReward, Reason::PVPBoxReceive))
                RewardTools::RewardShowsMerge(end->Rewards, gift);
    }
    Data.JoinSeasonID = running;
    return end;
}

// ---- Baskets along the ranks ----

TaskBoxState PvPManager::GetBoxState(const PvPRankCfg& rank) const {
    if (GetRank().ID < rank.ID) return TaskBoxState::Deficiency;
    return std::ranges::count(*Data.SeasonReceiveBoxs, rank.ID) ? TaskBoxState::Opened : TaskBoxState::Available;
}

std::vector<const PvPRankCfg*> PvPManager::GetBoxesLeft() const {
    std::vector<const PvPRankCfg*> left;
    for (const auto& rank : TableManager::Ins().Rows<PvPRankCfg>())
        if (rank.RankReward > 0 && GetBoxState(rank) == TaskBoxState::Available) left.push_back(&rank);
    return left;
}

void PvPManager::ReceiveBox(const PvPRankCfg& rank) {
    if (GetBoxState(rank) != TaskBoxState::Available || !Goods::CanGiveDrop(rank.RankReward)) return;
    Data.SeasonReceiveBoxs.Edit().push_back(rank.ID);
    ShowRewardStruct gift;
    gift.RewardDic = RewardTools::RollDrop(rank.RankReward).items;
    gift.IsMerge = gift.IsAddRwd = true;
    const auto got = SimTools::ShowReward(gift, Reason::PVPBoxReceive);
    TASDK::Ins().Track(ta::PvPRankRewardGet{.pvp_rank = GetRank().ID, .pvp_rank_reward = Reported(got)});
}

void PvPManager::Begin() {
    Data.InitalTrophy = int(Data.TrophyNum);
    Data.Tries.Use();
    TASDK::Ins().Track(ta::PvPBattleStart{.hero_combination = HeroRoleManager::Ins().GetHeroCidAndLvList(),
                                          .pvp_battle_num = Data.Tries.Used(),
                                          .pvp_rank = GetRank().ID});
}

}
