#include "battle/grid/WaveData.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "engine/device/device.h"
#include "framework/PathConfig.h"

#include <cstdio>
#include <fmt/format.h>

namespace DAded {
using eng::Int2;
using Place = BagGrid::Place;

namespace {
constexpr const char* key = "SaveWaveData";

std::string NameOf(Int2 cell) { return fmt::format("{}_{}", cell.x, cell.y); }
std::optional<Int2> CellOf(const std::string& name) {
    Int2 cell;
    if (std::sscanf(name.c_str(), "%d_%d", &cell.x, &cell.y) != 2) return {};
    return cell;
}
}

void SaveWaveData(const BaseBattle& battle) {
    const Fighter* wall = battle.fighters.Wall();
    WaveData data{.LevelId = battle.BattleData.BattleId,
                  .WaveIndex = battle.waves.CurrentWaveIndex,
                  .SilverCoin = battle.player.SilverCoin,
                  .TotalSliverCoin = battle.player.TotalSliverCoin,
                  .Hp = wall ? wall->Value(AttrType::HP) : 0,
                  .Exp = battle.player.Exp,
                  .Lv = battle.player.Lv,
                  .AdRefershCount = battle.bag.VideosUsed(),
                  .SkillRandomPool = battle.cards.Taken(),
                  .ResidueRefreshTimes = battle.cards.ResidueRefreshTimes,
                  .ResidueGetAllTimes = battle.cards.ResidueGetAllTimes};
    for (const Int2 cell : battle.grid.Opened()) data.UnlockNodes.push_back(NameOf(cell));
    for (const auto* piece : battle.grid.In(Place::Grid)) data.SelectedBagItemDict[NameOf(piece->at)] = piece->Item;
    for (const auto* piece : battle.grid.In(Place::Row)) data.UnselectedBagItems.push_back(piece->Item);
    if (battle.InBattle()) data.UnselectedBagItems = battle.bag.SelectPoolItems;
    for (const auto* piece : battle.grid.In(Place::Storage)) data.CacheBagItem = piece->Item;
    for (const auto& hero : battle.result.heroes) {
        const auto* row = TableManager::Ins().Find<HeroCfg>(hero.id);
        data.StatisticsDic[std::to_string(hero.id)] = {hero.id, row ? PathDF::Common + row->HeroIcon : "", hero.damage,
                                                       hero.heal};
    }
    eng::ins<eng::Prefs>().set(key, eng::toJson(data));
}

std::optional<WaveData> GetWaveData() {
    WaveData data;
    const std::string text = eng::ins<eng::Prefs>().text(key);
    if (text.empty() || !eng::fromJson(text, data)) return {};
    return data;
}

void LoadWave(BaseBattle& battle, const WaveData& data) {
    battle.waves.CurrentWaveIndex = std::clamp(data.WaveIndex, 0, std::max(int(battle.waves.All.size()) - 1, 0));
    battle.bag.Resume(battle, data.AdRefershCount);
    for (const auto& name : data.UnlockNodes)
        if (const auto cell = CellOf(name); cell && battle.grid.CellAt(*cell).exists) battle.grid.Open(*cell);
    const auto add = [&](const BagItem& item, Place place, Int2 at) {
        if (auto role = battle.offers.MakeRole(battle, item); role.Hero || role.SpecialItemCfg)
            battle.grid.Add(std::move(role), place, at);
    };
    for (const auto& [name, item] : data.SelectedBagItemDict)
        if (const auto cell = CellOf(name)) add(item, Place::Grid, *cell);
    for (const auto& item : data.UnselectedBagItems) add(item, Place::Row, {});
    if (data.CacheBagItem.Type != EBagItemType{}) add(data.CacheBagItem, Place::Storage, {});

    for (const auto& [card, count] : data.SkillRandomPool)
        for (int i = 0; i < count; i++) battle.cards.SelectSkillList(battle, card);
    battle.player.SilverCoin = data.SilverCoin;  // cards may have paid some
    battle.player.TotalSliverCoin = data.TotalSliverCoin;
    battle.player.Exp = data.Exp;
    battle.player.Lv = data.Lv;
    ChangeUpgradeExp(battle, 0);
    if (Fighter* wall = battle.fighters.Wall()) Set(battle, *wall, AttrType::HP, data.Hp);
    battle.result.heroes.clear();
    for (const auto& [id, hero] : data.StatisticsDic)
        battle.result.heroes.push_back({hero.Cid, hero.Damage, hero.Heal});
}

void ClearWaveData() {
    eng::ins<eng::Prefs>().remove(key);
    eng::ins<WaveAskedFor>() = {};
}

void LoadWaveAskedFor(BaseBattle& battle) {
    const auto data = std::exchange(eng::ins<WaveAskedFor>().data, {});
    if (data && battle.BattleData.BattleType == CombatType::Main && battle.BattleData.BattleId == data->LevelId)
        LoadWave(battle, *data);
}

}
