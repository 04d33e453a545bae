#include "meta/hero/HeroTraining.h"

#include "data/sdk/TASDK.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/HeroTables.h"

#include <fmt/format.h>

namespace ZavUroz::HeroTraining {
namespace {

enum class UpgradeType { Single = 1, OneKey };  // as reports know them

Result Raise(HeroUid uid, UpgradeType type) {
    auto* hero = HeroSystemData::Ins().EditHero(uid);
    const auto* form = hero ? hero->Config() : nullptr;
    if (!form || hero->Lv >= form->HeroLv) return {.TipKey = "PART_FULL_LEVEL"};

    const int before = hero->Lv, most = type == UpgradeType::Single ? 1 : form->HeroLv - before;
    Result result;
    ItemCounts price;
    while (result.Levels < most) {
        const auto cost = HeroTool::GetHeroCost(*form, before + result.Levels);
        if (!cost) {
            eng::log(eng::Level::Error,
                     fmt::format("Level {} of hero {} has no price", before + result.Levels, form->ID));
            break;
        }
        ItemCounts sum = price;
        for (const auto& [item, count] : *cost) {
            sum[item] += count;
            const int missing = sum[item] - SimDataManager::Ins().GetResItemNum(item);
            if (missing > 0 && !result.Missing) result = {result.Levels, "PART_LACK_RES", item, missing};
        }
        if (result.Missing) break;
        price = std::move(sum);
        result.Levels++;
    }
    if (!result.Levels || !SimDataManager::Ins().Spend(price, Reason::HeroUpgradeConsume))
        return {0, "PART_LACK_RES", result.Item, result.Missing};

    hero = HeroSystemData::Ins().EditHero(uid);
    hero->Lv = before + result.Levels;
    PlayerManager::Ins().UpdateHeroUpgradeTimes(form->CampType, 1);
    eng::ins<eng::Events>().send(EventConfig::OnHeroUpgrade, OnHeroUpgrade{form->CampType, hero->Lv, result.Levels});
    TASDK::Ins().Track(ta::HeroLevel{.hero_id = form->ID,
                                     .hero_type = form->CampType,
                                     .level_num = hero->Lv,
                                     .upgrade_type = int(type),
                                     .level_bef = before});
    return {.Levels = result.Levels};
}

}

Result Train(HeroUid uid) { return Raise(uid, UpgradeType::Single); }
Result TrainFully(HeroUid uid) { return Raise(uid, UpgradeType::OneKey); }

}
