#include "battle/grid/OtherPackers.h"
#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/Chance.h"
#include "meta/common/GameRules.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

namespace DAded {
using CommonTools::WeightRandom;
using Items = std::vector<BagItem>;

namespace {
constexpr int commonCell = 1, adCell = 100;  // SpecialItemCfg.Quality
constexpr int extraCells[]{202, 203};        // SpecialItemCfg: the beds of two cells

// What goes on from one battle to the next
struct Memory {
    int guideRole{-1};     // the next roll of the tutorial
    int nuGridTimes{};     // rolls since the level gave a cell
    int sinceStoryHero{};  // rolls
};
Memory& Remembered() { return eng::ins<Memory>(); }

bool IsCell(const BagItem& item) { return item.Type == EBagItemType::Cell || item.Type == EBagItemType::GemCell; }

int Grown(int weight, int bonus) { return int((1 + float(bonus) / 10000) * float(weight)); }

const BagItem& Pick(const Items& items) {
    return items[std::size_t(eng::ins<eng::Random>().number(0, int(items.size())))];
}

// Cards can make good heroes likelier.
IntRows CarHeroStarWeight(const BaseBattle& battle) {
    const auto& attributes = battle.player.attributes;
    IntRows rows = battle.GetHeroStarWeight();
    int sum = 0;
    for (auto& row : rows) {
        if (row.size() < 2) continue;
        if (row[0] == 2) row[1] *= 1 + attributes.GetValue(AttrType::Quality2Add) / 10000;
        if (row[0] == 3) row[1] *= 1 + attributes.GetValue(AttrType::Quality3Add) / 10000;
        sum += row[1];
    }
    const float best = float(attributes.GetValue(AttrType::Quality4Rate)) / 10000;
    if (best <= 0) return rows;
    if (best >= 1) return {{4, 1}};
    const int more = int(best * float(sum) / (1 - best));
    const auto four = std::ranges::find_if(rows, [](const auto& row) { return row.size() > 1 && row[0] == 4; });
    if (four == rows.end())
        rows.push_back({4, more});
    else
        (*four)[1] += more;
    return rows;
}
}

// What holds for all offers that come at once.
struct XBackpackManager::Roll {
    BaseBattle& battle;
    int wave;  // from 1
    bool isAd, noGrid, fewCells;
    IntRows types, stars;
};

BagItem SpecialItem(const SpecialItemCfg& row) {
    return {.Type = EBagItemType(row.Type.empty() ? 0 : row.Type[0]),
            .Id = row.ID,
            .Star = row.Quality,
            .SpecialItemId = row.ID};
}

bool CheckCombatAd() { return PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Shop, nullptr, true); }

void XBackpackManager::Init(BaseBattle& battle) {
    auto& guide = GuideManager::Ins();
    if (guide.CheckSystemGuide() && !guide.CheckGuideCombatComplete()) Remembered().guideRole = 0;

    const int story = storyHeroType;
    *this = {};
    storyHeroType = story;
    const auto cells = DataManager::GlobalCfgs(GlobalConfig::GuaranteedCellTimes);
    freeCells_ = cells.Int(0), adCells_ = cells.Int(1);
    const auto fixes = DataManager::GlobalCfgs(GlobalConfig::BackpackFixs);
    cellBonus_ = fixes.Int(0), cellAfter_ = fixes.Int(1);
    wantedCells_ = DataManager::GlobalCfgs(GlobalConfig::BackpackCountCheck).Ints();
    refreshBonus_ = DataManager::GlobalCfgs(GlobalConfig::BackpackRefresh).Ints();

    const bool isDuel = battle.BattleData.BattleType == CombatType::PVP;
    for (const HeroData* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero && hero->Config())
            UpdateRandomPool(isDuel ? RaisedForDuel(*hero, DataManager::GlobalCfgs(GlobalConfig::PVPLevel).Int(),
                                                    DataManager::GlobalCfgs(GlobalConfig::PVPQuality).Int())
                                    : *hero);
    const int chapter = CommonTools::GetCurChapter();
    for (const auto& row : TableManager::Ins().Rows<SpecialItemCfg>())
        if (row.Unlock <= chapter) pool_.push_back(SpecialItem(row));

    if (battle.BattleData.BattleType != CombatType::Main) return;
    const int level = battle.BattleData.BattleId;
    for (const auto& row : DataManager::GlobalCfgs(GlobalConfig::NUGrid).IntRows())
        if (row.size() > 1 && row[0] == level && !nuGrid_) nuGrid_ = row[1];
    for (const auto& row : DataManager::GlobalCfgs(GlobalConfig::NUPlant).IntRows())
        if (row.size() > 4 && row[1] == level) nuPlants_.push_back({row[0], row[2], row[3], row[4]});
}

void XBackpackManager::UpdateRandomPool(const HeroData& hero) {
    if (!Find(int(hero.Uid))) heroes_.push_back(hero);
    const int stars = DataManager::GlobalCfgs(GlobalConfig::HeroMaxStar).Int();
    for (int star = 1; star <= stars; star++)
        pool_.push_back({.Type = EBagItemType::Hero, .Id = int(hero.Uid), .Star = star});
}

void XBackpackManager::UpdateHeroStarWeights(const IntRows& rows) {
    for (const auto& row : rows)
        if (row.size() > 1) heroStarWeights_[row[0]] += row[1];
}

const HeroData* XBackpackManager::Find(int uid) const {
    const auto hero = std::ranges::find(heroes_, HeroUid(uid), &HeroData::Uid);
    return hero == heroes_.end() ? nullptr : &*hero;
}

RoleEntity XBackpackManager::MakeRole(const BaseBattle& battle, const BagItem& item) const {
    RoleEntity role{.Item = item};
    if (item.Type == EBagItemType::Hero) {
        const HeroData* hero = Find(item.Id);
        if (!hero) hero = HeroSystemData::Ins().GetHero(HeroUid(item.Id));
        if (hero)
            role.HeroData = *hero;
        else
            role.HeroData.Cid = HeroCid(item.Id);  // nobody of the player's
        role.Hero = role.HeroData.Config();
        if (role.Hero)
            role.HeroFightCfg = TableManager::Ins().Row<HeroFightCfg>(role.Hero->HeroFightStarID);
        else
            eng::log(eng::Level::Error, fmt::format("There is no hero {} for the backpack", item.Id));
    }
    const bool hasThawed = role.Hero && item.FrozenRound <= 0;  // he costs what all others do
    if (item.SpecialItemId && !hasThawed)
        role.SpecialItemCfg = TableManager::Ins().Row<SpecialItemCfg>(item.SpecialItemId);
    role.Discount = battle.bag.DiscountOn(battle, role);
    // What costs nothing, or a video, is paid for.
    role.Item.IsBuy = item.IsBuy || item.IsAd || battle.bag.BuyNeedPrice(role) == 0;
    return role;
}

// What a new player is offered in his first battle, roll by roll; none after that.
static std::optional<Items> NextLesson() {
    namespace Guide = GameConfig::Guide;
    int& roll = Remembered().guideRole;
    if (roll < 0 || roll >= int(std::size(Guide::RefreshRole))) return std::nullopt;
    Items offers;
    for (const auto& [type, id] : Guide::RefreshRole[roll++]) {
        if (EBagItemType(type) != EBagItemType::Hero) {
            if (const auto* row = TableManager::Ins().Row<SpecialItemCfg>(id)) offers.push_back(SpecialItem(*row));
        } else if (const auto* hero = HeroRoleManager::Ins().GetHeroDataWithCid(HeroCid(id))) {
            offers.push_back({.Type = EBagItemType::Hero, .Id = int(hero->Uid)});
        }
    }
    return offers;
}

std::vector<BagItem> XBackpackManager::CalRandoms(BaseBattle& battle, int count, bool isAd) {
    auto& memory = Remembered();
    auto& attributes = battle.player.attributes;
    const int wave = battle.waves.CurrentWaveIndex;
    if (wave > 3) memory.sinceStoryHero++;

    if (!isAd)  // a film has promised something better
        if (auto lesson = NextLesson()) return std::move(*lesson);

    if (count < 0)
        count = DataManager::GlobalCfgs(GlobalConfig::FightShopRefreshPlantNum).Int() +
                attributes.GetValue(AttrType::BagItemCount);
    constexpr int untilEnd = 99;
    const int wanted = std::size_t(wave) < wantedCells_.size() ? wantedCells_[std::size_t(wave)] : untilEnd;
    Roll roll{.battle = battle,
              .wave = wave + 1,
              .isAd = isAd,
              .noGrid = !battle.grid.HasClosed() || attributes.GetValue(AttrType::FightShopNoGrid) > 0,
              .fewCells = int(battle.grid.Opened().size()) < wanted,
              .types = battle.GetHeroTypeWeigh(),
              .stars = battle.GetHeroStarWeight()};
    minNoCellTimes_ = roll.fewCells ? minNoCellTimes_ + 1 : -1;
    commonNoCellTimes_++;
    if (battle.BattleData.BattleType == CombatType::Main) {
        memory.nuGridTimes++;
        for (NUPlant& plant : nuPlants_) plant.Times++;
    }

    Items offers;
    for (int i = 0; i < count; i++) {
        std::optional<BagItem> offer;
        for (int tries = 0; tries < 10; tries++) {
            offer = GetRandom(roll, i == 0);
            if (!offer || offer->Type != EBagItemType::FrozenPlant || GetFrozenPlant(*offer)) break;
            offer.reset();  // nobody of that size
        }
        if (!offer) continue;
        offer->IsBuy = isAd;
        offer->IsAd = offer->IsAd && !isAd && CheckCombatAd();  // nobody pays with two films
        if (IsCell(*offer)) {
            roll.fewCells = false;
            minNoCellTimes_ = commonNoCellTimes_ = -1;
        }
        offers.push_back(*offer);
    }

    if (attributes.GetValue(AttrType::ExtraGrid) >= 1 && !roll.noGrid) {
        const int id = extraCells[eng::ins<eng::Random>().number(0, int(std::size(extraCells)))];
        if (const auto* row = TableManager::Ins().Row<SpecialItemCfg>(id)) {
            offers.push_back(SpecialItem(*row));
            offers.back().IsBuy = isAd;
        }
        attributes.SetValue(AttrType::ExtraGrid, attributes.GetValueF(AttrType::ExtraGrid) - 1);
    }
    return offers;
}

std::optional<BagItem> XBackpackManager::GetRandom(Roll& roll, bool isFirst) {
    Items items;
    items.reserve(pool_.size());
    for (const BagItem& item : pool_) {
        const auto* row = item.SpecialItemId ? TableManager::Ins().Row<SpecialItemCfg>(item.SpecialItemId) : nullptr;
        if ((!row || row->RandomWave <= roll.wave) && !(roll.noGrid && IsCell(item))) items.push_back(item);
    }
    const auto heroesOnly = [&](auto is) {
        std::erase_if(items, [&](const BagItem& item) { return item.Type != EBagItemType::Hero || !is(item); });
    };
    const auto first = [&]() -> std::optional<BagItem> {
        if (items.empty()) return {};
        return items[0];
    };

    if (roll.isAd && isFirst) {
        heroesOnly([](const BagItem& item) { return item.Star >= 2; });
        // Early waves know none but the first star: then he has two.
        const auto isKnown = [](const auto& row) { return row.size() > 1 && row[0] >= 2 && row[1] > 0; };
        CalStar(items, std::ranges::any_of(roll.stars, isKnown) ? roll.stars : IntRows{{2, 1}});
        if (!items.empty()) return Pick(items);
        eng::log(eng::Level::Error, "随机池为空 (nobody with two stars can be offered)");
        return {};
    }
    if (isFirst && storyHeroType && !(roll.wave > 4 && Remembered().sinceStoryHero < 2)) {
        Remembered().sinceStoryHero = 0;
        heroesOnly([&](const BagItem& item) {
            const HeroData* hero = Find(item.Id);
            return hero && hero->Config() && hero->Config()->HeroType == storyHeroType;
        });
        CalStar(items, roll.stars);
        return first();
    }
    if (roll.battle.BattleData.BattleType == CombatType::Main)
        if (auto promised = CtrlGuaranteed(roll, items)) return promised;

    int type = 0;
    if (CalItemType(roll, items, type)) return GetGuaranteedCell();
    std::erase_if(items, [&](const BagItem& item) { return int(item.Type) != type; });
    CalStar(items, type == int(EBagItemType::Hero) ? CarHeroStarWeight(roll.battle) : roll.stars);
    if (!items.empty()) return Pick(items);
    eng::log(eng::Level::Error, fmt::format("随机池为空或不足 (there is nothing of kind {} to offer)", type));
    return {};
}

// What a level promises: a cell each few rolls, and some heroes in some waves.
std::optional<BagItem> XBackpackManager::CtrlGuaranteed(Roll& roll, Items& items) {
    int& times = Remembered().nuGridTimes;
    if (!roll.noGrid && nuGrid_ > 0 && times >= nuGrid_) {
        times = 0;
        if (auto cell = GetCell(commonCell)) return cell;
    }
    const auto plant = std::ranges::find_if(nuPlants_, [&](const NUPlant& each) {
        return each.StartWave <= roll.wave && roll.wave <= each.EndWave && each.Times >= each.Guaranteed;
    });
    if (plant == nuPlants_.end()) return {};
    plant->Times = 0;
    Items heroes = items;
    std::erase_if(heroes, [&](const BagItem& item) {
        const HeroData* hero = item.Type == EBagItemType::Hero ? Find(item.Id) : nullptr;
        return !hero || int(hero->Cid) != plant->ID;
    });
    CalStar(heroes, roll.stars);
    if (heroes.empty()) return {};
    return heroes[0];
}

std::optional<BagItem> XBackpackManager::GetCell(int quality) const {
    Items cells;
    for (const auto& row : TableManager::Ins().Rows<SpecialItemCfg>())
        if (!row.Type.empty() && row.Type[0] == int(EBagItemType::Cell) && row.Quality == quality)
            cells.push_back(SpecialItem(row));
    if (cells.empty()) return {};
    return Pick(cells);
}

// First those for coins, then those for a video, and again. Before there are videos, these are free.
std::optional<BagItem> XBackpackManager::GetGuaranteedCell() {
    if (freeCells_ + adCells_ > 0) guaranteedCellTimes_ %= freeCells_ + adCells_;
    const int quality = guaranteedCellTimes_++ < freeCells_ ? commonCell : adCell;
    auto cell = GetCell(quality);
    if (cell) cell->IsAd = quality == adCell;
    return cell;
}

// Chooses the kind of the next offer. True: a cell is overdue.
bool XBackpackManager::CalItemType(const Roll& roll, Items& items, int& type) const {
    std::vector<int> weights;
    bool isOverdue = false;
    for (const auto& row : roll.types) {
        int weight = row.size() > 1 ? row[1] : 0;
        if (row.size() > 1 && row[0] == int(EBagItemType::Cell)) {
            const int without = commonNoCellTimes_;
            if (roll.noGrid) {
                weight = 0;
            } else {
                isOverdue = isOverdue || without >= int(refreshBonus_.size()) || minNoCellTimes_ >= cellAfter_;
                weight *= 1 + roll.battle.player.attributes.GetValue(AttrType::CellRate) / 10000;
                if (without >= 1 && !isOverdue) weight = Grown(weight, refreshBonus_[std::size_t(without) - 1]);
                if (roll.fewCells) weight = Grown(weight, cellBonus_);
            }
        }
        const auto isOfKind = [&](const BagItem& item) { return int(item.Type) == row[0]; };
        if (row.empty() || std::ranges::none_of(items, isOfKind)) weight = 0;
        weights.push_back(weight);
    }
    if (weights.empty()) return false;
    const auto& row = roll.types[std::size_t(WeightRandom(weights))];
    type = row.empty() ? 0 : row[0];
    return isOverdue;
}

// Chooses the star and leaves only those who have it.
void XBackpackManager::CalStar(Items& items, const IntRows& rows) const {
    std::vector<int> weights;
    for (const auto& row : rows) {
        const bool isThere = row.size() > 1 && std::ranges::find(items, row[0], &BagItem::Star) != items.end();
        const int* bonus = isThere ? heroStarWeights_.find(row[0]) : nullptr;
        weights.push_back(isThere ? row[1] + (bonus ? *bonus : 0) : 0);
    }
    if (weights.empty()) return items.clear();
    const auto& row = rows[std::size_t(WeightRandom(weights))];
    std::erase_if(items, [&](const BagItem& item) { return row.empty() || item.Star != row[0]; });
}

bool XBackpackManager::GetFrozenPlant(BagItem& item) const {
    const auto* row = TableManager::Ins().Row<SpecialItemCfg>(item.Id);
    if (!row || row->Type.size() < 4) return false;
    std::vector<const HeroData*> heroes;
    for (const HeroData& hero : heroes_)
        if (hero.Config() && hero.Config()->GridNumb == row->Type[1]) heroes.push_back(&hero);
    if (heroes.empty()) return false;
    item = {.Type = EBagItemType::Hero,
            .Id = int(heroes[std::size_t(eng::ins<eng::Random>().number(0, int(heroes.size())))]->Uid),
            .Star = row->Type[2],
            .FrozenRound = row->Type[3],
            .SpecialItemId = row->ID};
    return true;
}

}
