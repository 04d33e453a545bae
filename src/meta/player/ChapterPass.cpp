#include "meta/player/ChapterPass.h"

#include "data/TableManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/LevelTables.h"

namespace ZavUroz {

const MapTitleCfg* GetPassedChapter() {
    const auto& campaign = SimDataManager::Ins().LevelDB;
    const auto* chapter = TableManager::Ins().Find<MapTitleCfg>(campaign.ChapterPassLevel - 1);
    return chapter && !std::ranges::count(*campaign.ChaptersPaid, chapter->ID) ? chapter : nullptr;
}

std::vector<RewardShow> ReceivePassedChapter() {
    const auto* chapter = GetPassedChapter();
    if (!chapter) return {};
    SimDataManager::Ins().LevelDB.ChaptersPaid.Edit().push_back(chapter->ID);
    return RewardTools::ReceiveDrop(chapter->LevelReward, Reason::MainPassReward);
}

bool HasBasketWaiting() {
    const auto& won = SimDataManager::Ins().LevelDB;
    const auto* level = TableManager::Ins().Find<XLevelCfg>(*won.CurrentLevel);
    if (!level) return false;
    const auto isAhead = [&won](const Ints& basket) { return basket.empty() || basket[0] > won.MaxLayer; };
    const auto reached = std::ranges::find_if(level->PassReward, isAhead) - level->PassReward.begin();
    return std::ssize(*won.LevelBox) < std::ssize(level->PassReward) * (won.CurrentLevel - 1) + reached;
}

}
