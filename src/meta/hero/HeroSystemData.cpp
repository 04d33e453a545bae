#include "meta/hero/HeroSystemData.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/tables/HeroTables.h"

#include <algorithm>
#include <fmt/format.h>

namespace ZavUroz {

const HeroCfg* HeroData::Config() const { return TableManager::Ins().Row<HeroCfg>(Cid); }

bool HeroData::IsKindOf(const HeroCfg& other) const {
    const auto* form = Config();
    return form && form->HeroType == other.HeroType;
}

HeroSystemData& HeroSystemData::Ins() { return LocalDataManager::Ins().GetData<HeroSystemData>(); }

HeroUid HeroSystemData::CreateHero(HeroCid cid) {
    HeroUid uid;
    do uid = HeroUid{++HeroId.Edit()};
    while (GetHero(uid));  // only in a damaged save
    auto& hero = AllHeros.Edit()[uid];
    hero.Uid = uid;
    hero.Cid = cid;
    Added();
    return uid;
}

void HeroSystemData::RemoveHero(HeroUid uid) {
    if (!AllHeros.Edit().erase(uid))
        eng::log(eng::Level::Error, fmt::format("UID = {} 的英雄不存在！ (no such hero)", int(uid)));
}

const HeroData* HeroSystemData::GetHero(HeroUid uid) const { return AllHeros->find(uid); }

HeroData* HeroSystemData::EditHero(HeroUid uid) { return AllHeros.Edit().find(uid); }

HeroRank RankOf(const HeroCfg& hero, int lv, SortModeType mode) {
    switch (mode) {
    case SortModeType::Type: return {hero.CampType, -hero.Rarity, -hero.Quality, -hero.QualityLv, -lv, hero.ID};
    case SortModeType::Level: return {-lv, -hero.Rarity, -hero.Quality, -hero.QualityLv, hero.CampType, hero.ID};
    case SortModeType::Rarity: return {-hero.Rarity, -hero.Quality, -hero.QualityLv, -lv, hero.CampType, hero.ID};
    default: return {-hero.Quality, -hero.QualityLv, -hero.Rarity, -lv, hero.CampType, hero.ID};
    }
}

std::vector<HeroUid> HeroSystemData::SortHero(SortModeType mode, bool chooseUnDressed) const {
    std::vector<std::pair<HeroRank, HeroUid>> ranked;
    for (const auto& [uid, hero] : *AllHeros)
        if (const auto* row = hero.Config(); row && !(chooseUnDressed && hero.IsDressed()))
            ranked.emplace_back(RankOf(*row, hero.Lv, mode), uid);
    std::ranges::sort(ranked);

    std::vector<HeroUid> heroes;
    for (const auto& [rank, uid] : ranked) heroes.push_back(uid);
    return heroes;
}

int HeroSystemData::GetCumulativeHeroLevel(int num) const {
    std::vector<int> levels;
    for (const auto& [uid, hero] : *AllHeros) levels.push_back(hero.Lv);
    std::ranges::sort(levels, std::greater());
    int sum = 0;
    for (int i = 0; i < std::min<int>(num, levels.size()); i++) sum += levels[i];
    return sum;
}

int HeroSystemData::GetHerosLvCount(int lv) const {
    return std::ranges::count_if(*AllHeros, [lv](const auto& entry) { return entry.value.Lv >= lv; });
}

}
