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

}
