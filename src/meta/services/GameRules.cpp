#include "meta/services/GameRules.h"

#include "data/TableManager.h"
#include "meta/model/GameConfig.h"
#include "meta/model/tables/HeroTables.h"
#include "meta/model/tables/ItemTables.h"
#include "meta/model/tables/LevelTables.h"

namespace MainGame::CommonTools {
using namespace ZavUroz;

SeniorRewardShowType GetFirstShowTypeById(int rewardId) {
    auto& tables = Tessel::TableManager::Ins();
    int shown = 0;
    if (auto* hero = tables.Find<HeroCfg>(rewardId))
        shown = hero->FirstShow;
    else if (auto* item = tables.Find<ItemsCfg>(rewardId))
        shown = item->FirstShow;
    return SeniorRewardShowType(shown);
}

int GetCurChapter(int level) {
    const auto& chapters = Tessel::TableManager::Ins().Rows<MapTitleCfg>();
    for (const auto& chapter : chapters)
        if (std::ranges::count(chapter.leveltype, level)) return chapter.ID;
    return std::ssize(chapters);
}

std::string GetRarityIcon(int rarity) { return rarity == 100 ? "comm_rankicon1" : ""; }

}
