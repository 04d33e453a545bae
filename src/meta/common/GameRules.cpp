#include "meta/common/GameRules.h"

#include "data/TableManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"

#include <fmt/format.h>

namespace MainGame::CommonTools {
using namespace ZavUroz;

SeniorRewardShowType GetFirstShowTypeById(int rewardId) {
    auto& tables = TableManager::Ins();
    int shown = 0;
    if (auto* hero = tables.Find<HeroCfg>(rewardId))
        shown = hero->FirstShow;
    else if (auto* item = tables.Find<ItemsCfg>(rewardId))
        shown = item->FirstShow;
    return SeniorRewardShowType(shown);
}

int GetCurChapter(int level) {
    if (level == -1) level = SimDataManager::Ins().LevelDB.CurrentLevel;
    const auto& chapters = TableManager::Ins().Rows<MapTitleCfg>();
    for (const auto& chapter : chapters)
        if (std::ranges::count(chapter.leveltype, level)) return chapter.ID;
    return std::ssize(chapters);
}

int WavesOf(const XLevelCfg& level) {
    return int(std::ranges::count(TableManager::Ins().Rows<XWaveCfg>(), level.WaveId, &XWaveCfg::WaveID));
}

// The last level stays the current one when it is won.
int GetCurPassLv() {
    const auto& campaign = SimDataManager::Ins().LevelDB;
    const auto* level = TableManager::Ins().Find<XLevelCfg>(*campaign.CurrentLevel);
    const int waves = level ? WavesOf(*level) : 0;
    const bool isWon = waves > 0 && campaign.MaxLayer >= waves;
    return campaign.CurrentLevel - !isWon;
}

std::string GetRarityIcon(int rarity) { return rarity == 100 ? "comm_rankicon1" : ""; }

std::string GetFamilyIcon(int family) { return fmt::format("icon_HeroType0{}", family); }

std::vector<ExchangeStruct> GetExchangeCfg(int activity) {
    std::vector<ExchangeStruct> exchanges;
    for (const auto& row : TableManager::Ins().Rows<ActivityExchangeCfg>()) {
        if (row.Activity != activity) continue;
        const auto rewards = RewardTools::CommonItemDict2RewardShowList(RewardTools::RollDrop(row.Reward).items);
        if (rewards.size() != 1 || !row.ExchangeItem.id) {
            eng::log(eng::Level::Error,
                     fmt::format("兑换{}的兑换奖励的奖励类型数量不为1 (an exchange gives one kind of thing)", row.Id));
            continue;
        }
        const auto [coin, price] = row.ExchangeItem;
        const int left = row.Type - PlayerManager::Ins().GetExchangeTimes(row.Id);
        const int held = SimDataManager::Ins().GetResItemNum(coin);
        exchanges.push_back({.ID = row.Id,
                             .MaxTimes = row.Type,
                             .ResidueTimes = left,
                             .NeedHasNum = held,
                             .NeedShow = RewardTools::GetRewardShowById(coin, price),
                             .RwdShow = rewards[0],
                             .State = left <= 0      ? EExchangeType::Empty
                                      : held < price ? EExchangeType::Disable
                                                     : EExchangeType::Able});
    }
    return exchanges;
}

bool HasExchangebleByType(int activity) {
    return std::ranges::any_of(GetExchangeCfg(activity),
                               [](const auto& exchange) { return exchange.State == EExchangeType::Able; });
}

}
