#include "meta/hero/HeroTool.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/HeroTables.h"

#include <algorithm>

namespace ZavUroz::HeroTool {

std::vector<KFValue> GetAttributeAfterCalLv(const HeroCfg& hero, int lv) {
    std::vector<KFValue> values;
    for (const auto& row : hero.Attribute)
        if (row.size() >= 3) values.push_back({AttrType(row[0]), AttrParamFlag::Value, row[1] + (lv - 1.0) * row[2]});
    return values;
}

HpAndAtk GetHpAndAtk(const HeroCfg& hero, int lv) {
    HpAndAtk result;
    for (const auto& [key, flag, value] : GetAttributeAfterCalLv(hero, lv)) {
        if (key == AttrType::MaxHP) result.hp = eng::toInt(value);
        if (key == AttrType::BasicAtk) result.atk = eng::toInt(value);
    }
    return result;
}

namespace {

void AddCost(ItemCounts& sum, const EquipLvCfg& row) {
    for (const auto& [item, count] : row.UpUse) sum[item] += count;
}

}

std::string GetModelPath(const HeroData& hero) {
    const auto* form = hero.Config();
    const auto* look = form ? TableManager::Ins().Row<HeroFightCfg>(form->HeroFightStarID) : nullptr;
    if (!look || look->HeroStarModel.empty()) return "";
    return PathConfig::GetHeroModelPath(look->HeroStarModel.front());
}

std::optional<ItemCounts> GetHeroCost(const HeroCfg& hero, int lv) {
    std::optional<ItemCounts> cost;
    if (lv >= hero.HeroLv) return cost;
    for (const auto& row : TableManager::Ins().Rows<EquipLvCfg>())
        if (row.UpID == hero.UpID && row.Level == lv) {
            cost.emplace();
            AddCost(*cost, row);
        }
    return cost;
}

bool CheckHeroCanUpgrade(const HeroData& hero) {
    const auto* row = hero.Config();
    if (!row) return false;
    const auto cost = GetHeroCost(*row, hero.Lv);
    return cost && std::ranges::all_of(*cost, [](const auto& entry) {
               return SimDataManager::Ins().GetResItemNum(entry.key) >= entry.value;
           });
}

ItemCounts GetHeroUpgradeResource(const HeroData& hero) {
    ItemCounts spent;
    if (const auto* row = hero.Config())
        for (const auto& level : TableManager::Ins().Rows<EquipLvCfg>())
            if (level.UpID == row->UpID && level.Level < hero.Lv) AddCost(spent, level);
    return spent;
}

namespace {

// What a hero is compared with.
struct Formation {
    std::vector<const HeroCfg*> heroes;
    bool hasRoom{HeroRoleManager::Ins().CheckHasEmptyLocation()};

    Formation() {
        for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
            if (hero) heroes.push_back(hero->Config());
    }

    // One of each kind fights, so a hero whose kind is there can only take that one's place.
    bool IsBetterWith(const HeroCfg& hero) const {
        const auto isSameKind = [&](const HeroCfg* other) { return other->HeroType == hero.HeroType; };
        const bool hasKind = std::ranges::any_of(heroes, isSameKind);
        if (!hasKind && hasRoom) return true;
        return std::ranges::any_of(heroes, [&](const HeroCfg* other) {
            return (!hasKind || isSameKind(other)) &&
                   std::pair(hero.Quality, hero.QualityLv) > std::pair(other->Quality, other->QualityLv);
        });
    }
};

}

bool CheckHeroReddot(const HeroData& hero) {
    const auto* row = hero.Config();
    return row && Formation().IsBetterWith(*row);
}

bool HasHigherQuality() {
    const Formation formation;
    return std::ranges::any_of(*HeroSystemData::Ins().AllHeros, [&](const auto& entry) {
        const auto* row = entry.value.IsDressed() ? nullptr : entry.value.Config();
        return row && formation.IsBetterWith(*row);
    });
}

bool HasCanUpgradeHero() {
    return std::ranges::any_of(HeroRoleManager::Ins().GetAllHeroWithLocation(),
                               [](const HeroData* hero) { return hero && CheckHeroCanUpgrade(*hero); });
}

BtnState CheckHeroBtnState() {
    const bool calls = HasHigherQuality() || HasCanUpgradeHero() || HeroCompose::HasComposeableHero();
    return calls ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

}
