#include "battle/grid/EquipShop.h"

#include "battle/entities/Weapon.h"
#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "framework/TesselLog.h"
#include "meta/common/Chance.h"
#include "meta/common/GameRules.h"
#include "meta/player/LevelData.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>
#include <set>

namespace DAded {
using CommonTools::WeightRandom;
using Goods = XShopManager::Goods;

namespace {
constexpr int firstWeapon = 11, lastWeapon = 14;  // XEquipCfg.Type
constexpr int boxed = 9;
constexpr double whole = 10000;

bool IsWeapon(int type) { return type >= firstWeapon && type <= lastWeapon; }

int OfHero(const BaseBattle& battle, AttrType type) {
    const Fighter* hero = battle.fighters.Hero();
    return hero ? hero->Value(type) : 0;
}

// Luck takes from the commonest quality and gives to the others, most of all to the rarest.
int GetWeight(int base, int luck, const Ints& c, std::size_t place) {
    if (c.size() < 5) return base;
    const int extra = std::max(luck - c[3], 0) * c[4];
    switch (place) {
    case 0: return std::max(base - luck * (c[0] + c[1] + c[2]) - extra, 0);
    case 1:
    case 2: return base + luck * c[place - 1];
    case 3: return base + luck * c[2] + extra;
    default: return base;
    }
}

// One of the rows [kind, weight] for which there are goods; then only those are left.
template <class Weigh> int Narrow(std::vector<Goods>& goods, int XEquipCfg::*kind, const IntRows& rows, Weigh weigh) {
    std::vector<int> weights;
    for (std::size_t i = 0; i < rows.size(); i++) {
        const bool isThere = rows[i].size() >= 2 && std::ranges::find(goods, rows[i][0], kind) != goods.end();
        weights.push_back(isThere ? weigh(rows[i], i) : 0);
    }
    const int chosen = weights.empty() ? 0 : rows[std::size_t(WeightRandom(weights))].front();
    std::erase_if(goods, [&](Goods each) { return each->*kind != chosen; });
    return chosen;
}
}

bool XShopManager::CheckPropMax(const XEquipCfg& row) const {
    const int* owned = Props.find(row.ID);
    return row.MaxNum > 0 && owned && *owned >= row.MaxNum;
}

std::vector<Goods> XShopManager::Pool(int wave) const {
    std::vector<Goods> pool;
    const int chapter = CommonTools::GetCurChapter();
    for (const auto& row : TableManager::Ins().Rows<XEquipCfg>())
        if (row.Unlock < chapter && row.RandomWave <= wave && row.Probability &&
            std::ranges::find(Locked, row.ID, &XEquipCfg::ID) == Locked.end())
            pool.push_back(&row);
    return pool;
}

Goods XShopManager::GetRandom(const BaseBattle& battle, const std::vector<Goods>& pool, const IntRows& types,
                              const IntRows& equipQualities, const IntRows& propQualities) const {
    std::vector<Goods> left = pool;
    std::erase_if(left, [this](Goods each) { return CheckPropMax(*each); });
    const int type = Narrow(left, &XEquipCfg::Type, types, [&](const auto& row, std::size_t) {
        const int favoured =
            IsWeapon(row[0]) ? OfHero(battle, AttrType(int(AttrType::DisEquipRate) + row[0] - firstWeapon)) : 0;
        return row[1] + favoured;
    });
    const int luck = OfHero(battle, AttrType::LuckyValue);
    const auto shifts = DataManager::GlobalCfgs(GlobalConfig::LuckyValueEquip).Ints();
    const int quality =
        Narrow(left, &XEquipCfg::Quality, IsWeapon(type) ? equipQualities : propQualities,
               [&](const auto& row, std::size_t place) { return GetWeight(row[1], luck, shifts, place); });
    if (left.empty()) {
        Debugger::LogError(LogKey::DEV5,
                           fmt::format("随机池为空！tpye:{} quality:{} (there is nothing to offer)", type, quality));
        return nullptr;
    }

    std::set<std::string> links;  // a family that he has comes more often
    for (int id : Weapons)
        if (const auto* own = TableManager::Ins().Find<XEquipCfg>(id); own && !own->LinkIds.empty())
            links.insert(own->LinkIds[0]);
    const int more = int(DataManager::GlobalCfgs(GlobalConfig::OwnWeaponWeighUp).Int() / whole);
    std::vector<int> weights;
    for (Goods each : left) {
        const bool isKnown = each->Type <= firstWeapon + 1 && IsWeapon(each->Type) && !each->LinkIds.empty() &&
                             links.contains(each->LinkIds[0]);
        weights.push_back(each->Probability * (isKnown ? more : 1));
    }
    return left[std::size_t(WeightRandom(weights))];
}

Goods XShopManager::GetRandomBoxGoods(const BaseBattle& battle, int wave) const {
    const auto qualities = DataManager::GlobalCfgs(GlobalConfig::XEquipBoxPropRate).IntRows();
    return GetRandom(battle, Pool(wave), {{boxed, int(whole)}}, qualities, qualities);
}

// What designers lay out for a wave of the player's newest level, the first time that he comes there.
std::vector<Goods> XShopManager::GetLuckyPreset(const BaseBattle& battle, int wave, int count) {
    const auto& campaign = LocalDataManager::Ins().GetData<LevelData>();
    const int level = battle.BattleData.BattleId;
    if (presetOfWave_ == wave || battle.BattleData.BattleType != CombatType::Main || level < campaign.CurrentLevel ||
        campaign.MaxLayer >= wave)
        return {};
    std::vector<Goods> goods;
    for (const auto& row : DataManager::GlobalCfgs(GlobalConfig::XShopLuckyPreset).IntRows()) {
        if (row.size() < 3 || row[0] != level || row[1] != wave) continue;
        presetOfWave_ = wave;
        for (std::size_t i = 2; i < row.size() && std::ssize(goods) < count; i++)
            if (Goods each = TableManager::Ins().Row<XEquipCfg>(row[i])) goods.push_back(each);
        break;
    }
    return goods;
}

std::vector<Goods> XShopManager::GetRandomGoods(const BaseBattle& battle, int count, int wave) {
    const int wanted = count - int(Locked.size());
    std::vector<Goods> goods = wanted > 0 ? GetLuckyPreset(battle, wave, wanted) : std::vector<Goods>{};
    if (!goods.empty()) {
        goods.insert(goods.end(), Locked.begin(), Locked.end());
        return goods;
    }
    goods = Locked;
    const auto place = std::size_t(std::max(battle.waves.CurrentWaveIndex - 1, 0));
    if (wanted <= 0 || place >= battle.waves.All.size()) return goods;
    const auto& row = *battle.waves.All[place].row;
    std::vector<Goods> pool = Pool(wave);
    for (int i = 0; i < wanted; i++)
        if (Goods next = GetRandom(battle, pool, row.HeroTypeWeigh, row.HeroStarWeight, row.SkillQualityWeigh)) {
            goods.push_back(next);
            std::erase(pool, next);
        }
    if (std::ssize(goods) != count)
        eng::log(eng::Level::Error, "随机到道具数量不对，请检查随机逻辑！ (there are fewer offers than places)");
    return goods;
}

std::vector<Goods> XShopManager::GetGuideEquip(const BaseBattle& battle, int wave) {
    std::vector<Goods> goods = GetRandomGoods(battle, 2, wave);
    if (Goods first = TableManager::Ins().Row<XEquipCfg>(DataManager::GlobalCfgs(GlobalConfig::GuideBuyEquip).Int()))
        goods.insert(goods.begin(), first);
    return goods;
}

static void TellGain(BaseBattle& battle, const XEquipCfg& row) {
    if (Fighter* hero = battle.fighters.Hero())
        Tell(battle, *hero, {ConditionType::GetQualityItem, hero, hero, double(row.Quality)});
}

void XShopManager::AddAlreadWeapon(BaseBattle& battle, int id, int slot) {
    const auto* row = TableManager::Ins().Row<XEquipCfg>(id);
    if (!row) return;
    TellGain(battle, *row);
    const bool isNew = slot < 0 || slot > std::ssize(Weapons);
    Weapons.insert(isNew ? Weapons.end() : Weapons.begin() + slot, id);
}

void XShopManager::AddAlreadProp(BaseBattle& battle, int id, bool now) {
    const auto* row = TableManager::Ins().Row<XEquipCfg>(id);
    if (!row) return;
    Props[id]++;
    Fighter* hero = battle.fighters.Hero();
    if (now && hero)
        UpdateProps(battle, *hero, id, true);
    else
        PropBuyListThisTimes.push_back(id);
    TellGain(battle, *row);
    constexpr int paysCoins = 1;
    if (row->Special.size() >= 2 && row->Special[0] == paysCoins) ChangeSilverCoin(battle, row->Special[1]);
}

bool XShopManager::WeaponMix(BaseBattle& battle, int id) {
    for (const auto& row : TableManager::Ins().Rows<XEquipSynthesisCfg>()) {
        const auto main = std::ranges::find(Weapons, id);
        if (row.MainCostID != id || main == Weapons.end()) continue;
        std::vector<int> left = Weapons;
        const auto slot = main - Weapons.begin();
        left.erase(left.begin() + slot);
        const bool isPaid = std::ranges::all_of(row.CostID, [&left](const auto& cost) {
            for (int i = 0; cost.size() >= 2 && i < cost[1]; i++) {
                const auto found = std::ranges::find(left, cost[0]);
                if (found == left.end()) return false;
                left.erase(found);
            }
            return cost.size() >= 2;
        });
        if (!isPaid) continue;
        Weapons = std::move(left);
        AddAlreadWeapon(battle, row.TargetID, int(std::min<std::ptrdiff_t>(slot, std::ssize(Weapons))));
        return true;
    }
    return false;
}

int XShopManager::RemoveWeapon(int id) {
    const auto found = std::ranges::find(Weapons, id);
    if (found == Weapons.end()) return -1;
    return int(Weapons.erase(found) - Weapons.begin());
}

// Two equal ones
XShopManager::Slots XShopManager::CheckCanMixWeapon(int id) const {
    const auto main = std::ranges::find(Weapons, id);
    if (main == Weapons.end()) return {};
    const auto cost = IsCanMixByConfig(id) ? std::find(main + 1, Weapons.end(), id) : Weapons.end();
    return {int(main - Weapons.begin()), cost == Weapons.end() ? -1 : int(cost - Weapons.begin())};
}

bool XShopManager::IsCanMixByConfig(int id) {
    const auto& rows = TableManager::Ins().Rows<XEquipSynthesisCfg>();
    return std::ranges::find(rows, id, &XEquipSynthesisCfg::MainCostID) != rows.end();
}

eng::OrderedMap<int, int> XShopManager::GetAlreadProp() const {
    constexpr int hidden = 100;
    eng::OrderedMap<int, int> seen;
    for (const auto& [id, count] : Props)
        if (const auto* row = TableManager::Ins().Find<XEquipCfg>(id); row && row->Type != hidden) seen[id] = count;
    return seen;
}

std::vector<int> XShopManager::GetAllEquip() const {
    std::vector<int> all = Weapons;
    for (const auto& [id, count] : Props) all.insert(all.end(), std::size_t(count), id);
    return all;
}

eng::OrderedMap<int, int> XShopManager::GetAll() const {
    eng::OrderedMap<int, int> all;
    for (int id : GetAllEquip()) all[id]++;
    return all;
}

int XShopManager::IsHasReliveItem() const {
    for (int id : DataManager::GlobalCfgs(GlobalConfig::ReliveItem).Ints()) {
        const int *owned = Props.find(id), *used = used_.find(id);
        if (owned && (used ? *used : 0) < *owned) return id;
    }
    return 0;
}

bool XShopManager::HasFreeTimes(const BaseBattle& battle) const {
    return freeOfWave_ < OfHero(battle, AttrType::FreeShopWave) || free_ < OfHero(battle, AttrType::FreeShop);
}

bool XShopManager::FreeRefresh(const BaseBattle& battle) {
    if (!HasFreeTimes(battle)) {
        eng::log(eng::Level::Error, "没有免费刷新次数 (no free offers are left)");
        return false;
    }
    (freeOfWave_ < OfHero(battle, AttrType::FreeShopWave) ? freeOfWave_ : free_)++;
    return true;
}

}
