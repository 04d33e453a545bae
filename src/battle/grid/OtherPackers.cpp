#include "battle/grid/OtherPackers.h"

#include "data/TableManager.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ModeTables.h"

#include <numeric>

namespace DAded {

std::vector<TeammateHero> GetTeammateBagItems(std::vector<HeroData> heroes, int silver) {
    auto& random = eng::ins<eng::Random>();
    const auto& groups = TableManager::Ins().Rows<FightGroupCfg>();
    if (!groups.empty() && groups[0].TeamUpTypeNum.size() > 1) {
        const auto& kinds = groups[0].TeamUpTypeNum;
        const int count = std::max(random.number(kinds[0], kinds[1] + 1), 0);
        random.shuffle(heroes);
        if (count < int(heroes.size())) heroes.erase(heroes.begin() + count, heroes.end());
    }
    if (heroes.empty()) return {};

    constexpr int offers = 3;  // of each roll
    const auto prices = DataManager::GlobalCfgs(GlobalConfig::FightShopRefreshPrice);
    std::vector<int> copies(heroes.size());
    for (int price = prices.Int(0); price > 0 && silver >= price; price += prices.Int(1)) {
        silver -= price;
        for (int i = 0; i < offers; i++) copies[std::size_t(random.number(0, int(heroes.size())))]++;
    }

    const auto worth = [&](std::size_t hero) {  // all copies of him
        const auto* row = heroes[hero].Config();
        const auto* fight = row ? TableManager::Ins().Row<HeroFightCfg>(row->HeroFightStarID) : nullptr;
        return fight && !fight->BuyPrice.empty() ? fight->BuyPrice[0] * copies[hero] : 0;
    };
    std::vector<std::size_t> best(heroes.size());
    std::iota(best.begin(), best.end(), 0);
    std::ranges::stable_sort(best, std::greater{}, worth);
    best.resize(std::min<std::size_t>(best.size(), 2));

    // Two equal ones become one of the next star.
    std::vector<TeammateHero> bag;
    for (int star = DataManager::GlobalCfgs(GlobalConfig::HeroMaxStar).Int(); star > 0; star--)
        for (std::size_t i = 0; i < heroes.size(); i++) {
            const int needed = 1 << (star - 1);
            const bool bringsCards = std::ranges::find(best, i) != best.end();
            if (copies[i] >= needed) bag.push_back({heroes[i], star, copies[i] / needed, bringsCards});
            copies[i] %= needed;
        }
    return bag;
}

HeroData RaisedForDuel(HeroData hero, int level, int quality) {
    hero.Lv = level;
    const auto* row = hero.Config();
    if (!row) return hero;
    if (row->Quality < quality)
        for (const auto& better : TableManager::Ins().Rows<HeroCfg>())
            if (better.HeroType == row->HeroType && better.Quality == quality) {
                hero.Cid = HeroCid(better.ID);
                row = &better;
                break;
            }
    hero.NewSkillIndexs.clear();
    for (int i = 0; i < int(row->FightSkillID.size()); i++)
        if (const auto& skill = row->FightSkillID[std::size_t(i)]; !skill.empty() && skill[0] <= row->Quality)
            hero.NewSkillIndexs.push_back(i);
    return hero;
}

}
