#include "meta/modes/PastWarsManager.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/city/Define.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Goods.h"

#include <fmt/format.h>

namespace ZavUroz {

namespace {

const Listed dot{RedDot{PlayerSystemUnlock::FightPastChallenge, [] { return PastWarsManager::Ins().HasReward(); }}};

std::string Entry(int war, int level) { return fmt::format("{}-{}", war, level); }

}

PastWarsManager::PastWarsManager() : Data(LocalDataManager::Ins().GetData<PastWarsData>()) {}

bool PastWarsManager::IsOpen(const FightPastChallengeCfg& war) const {
    return war.LockLv < CommonTools::GetCurChapter();
}

int PastWarsManager::GetWarIndex(int war) const {
    const int* won = Data.WarsData->find(war);
    return won ? *won : 0;
}

int PastWarsManager::CountLeft() const {
    int left = 0;
    for (const auto& war : TableManager::Ins().Rows<FightPastChallengeCfg>())
        if (IsOpen(war)) left += std::max(war.LevelDiff - GetWarIndex(war.ID), 0);
    return left;
}

PastWarDefine PastWarsManager::GetLevelState(const FightPastChallengeCfg& war, int level) const {
    const int won = GetWarIndex(war.ID);
    if (level >= won) return level == won ? PastWarDefine::Cur : PastWarDefine::Lock;
    return std::ranges::count(*Data.ReceivedList, Entry(war.ID, level)) ? PastWarDefine::Received
                                                                        : PastWarDefine::UnReceive;
}

bool PastWarsManager::ReceiveReward(const FightPastChallengeCfg& war, int level) {
    const int drop = war.Reward.at(std::size_t(level));
    if (GetLevelState(war, level) != PastWarDefine::UnReceive || !Goods::CanGiveDrop(drop)) return false;
    Data.ReceivedList.Edit().push_back(Entry(war.ID, level));
    ShowRewardStruct gift;
    gift.RewardDic = RewardTools::RollDrop(drop).items;
    gift.IsMerge = gift.IsAddRwd = true;
    SimTools::ShowReward(gift, Reason::PastWarRewardReceive);
    eng::ins<eng::Events>().send(EventConfig::CityViewRedPoint);
    return true;
}

bool PastWarsManager::HasReward() const {
    for (const auto& war : TableManager::Ins().Rows<FightPastChallengeCfg>())
        for (int level = 0; IsOpen(war) && level < war.LevelDiff; level++)
            if (GetLevelState(war, level) == PastWarDefine::UnReceive) return true;
    return false;
}

void PastWarsManager::StartCombat(int war, int level) {
    CurId = war;
    CurIndex = level;
}

const FightPastChallengeCfg* PastWarsManager::GetCurWar() const {
    return CurId ? TableManager::Ins().Row<FightPastChallengeCfg>(CurId) : nullptr;
}

void PastWarsManager::PassCombat() {
    Data.WarsData.Edit()[CurId]++;
    eng::ins<eng::Events>().send(EventConfig::OnPastWarsWin, {.Chpater = CurId, .Level = CurIndex + 1});
}

}
