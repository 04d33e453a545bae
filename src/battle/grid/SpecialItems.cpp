#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/Chance.h"

#include <fmt/format.h>

// What purses, nurseries, solutions and the like do when the backpack opens. All of it has happened at once, and the
// window only shows it; but coins count once they have flown to the others.
namespace DAded {
using eng::Int2;
using Place = BagGrid::Place;
using Piece = BagGrid::Piece;

namespace {
template <class List> const auto& AnyOf(const List& list) {
    return list[std::size_t(eng::ins<eng::Random>().number(0, int(list.size())))];
}

// The cell at the lower left of a shape, by which two of them are laid upon each other.
Int2 CornerOf(const Piece& piece) {
    return *std::ranges::min_element(piece.Shape(), {}, [](Int2 cell) { return cell.x - cell.y; });
}
}

void BagManager::AddUnlockCell(BaseBattle& battle) {
    const auto cells = battle.grid.Openable();
    if (cells.empty()) return;
    Sprouts.push_back(AnyOf(cells));
    battle.grid.Open(Sprouts.back());
}

void BagManager::DoWorks(BaseBattle& battle, OpenBagMode mode) {
    const auto placed = battle.grid.In(Place::Grid);  // a copy: some of them leave
    for (Piece* piece : placed) {
        if (piece->Item.Type != EBagItemType::Purse || piece->SpecialItemCfg->Type.size() < 2) continue;
        const int coins = piece->SpecialItemCfg->Type[1];
        inPurses_ += coins;
        Works.push_back({.by = piece, .coins = coins});
    }
    const auto& attributes = battle.player.attributes;
    if (mode == OpenBagMode::EnterBattle) {
        const int id = attributes.GetValue(AttrType::FightStartItem);
        if (const auto* row = id > 0 ? TableManager::Ins().Row<SpecialItemCfg>(id) : nullptr)
            Give(battle, nullptr, SpecialItem(*row), true);
    }
    if (mode != OpenBagMode::WaveEnd) return;
    if (const int chance = attributes.GetValue(AttrType::AutoDeletePlant); chance > 0)
        for (auto piece = placed.rbegin(); piece != placed.rend(); ++piece)
            if ((*piece)->Hero && (*piece)->Item.FrozenRound <= 0 && Chance(chance)) {
                battle.grid.Remove(**piece);
                Works.push_back({.on = *piece});
            }
    for (Piece* piece : placed)
        if (piece->place == Place::Grid) {
            const int before = piece->Count();
            RefreshWave(battle, *piece);
            if (piece->Count() != before) Counted.push_back(piece);
        }
    // Bottles and cells need their time: an orchid copies who has not drunk yet, and finds no new cell.
    for (Work& work : Works) {
        if (!work.Feeds()) continue;
        battle.grid.Mix(*work.on);
        work.on->Discount = DiscountOn(battle, *work.on);
        work.bond = battle.grid.BondOf(*work.on);
    }
    for (int i = attributes.GetValue(AttrType::AutoGetGrid); i > 0; i--) AddUnlockCell(battle);
}

// One more wave is over for this piece.
void BagManager::RefreshWave(BaseBattle& battle, Piece& piece) {
    const auto type = piece.Item.Type;
    const bool counts = type == EBagItemType::PlantNursery || type == EBagItemType::NutrientSolution;
    if (counts || type == EBagItemType::MimicryPlants) {
        if (piece.SpecialItemCfg->Type.size() < 2) {
            const char* name = type == EBagItemType::PlantNursery       ? "苗圃"
                               : type == EBagItemType::NutrientSolution ? "营养液"
                                                                        : "拟态植物";
            return eng::log(eng::Level::Error,
                            fmt::format("{}type配置出错 (the special item {} lacks its numbers)", name, piece.Item.Id));
        }
        if (counts && --piece.round > 0) return;
        if (counts) piece.round = piece.SpecialItemCfg->Type[1];
        if (type == EBagItemType::MimicryPlants) return Mimic(battle, piece);
        if (type == EBagItemType::NutrientSolution) return Feed(battle, piece);
        const auto& heroes = battle.offers.HeroListLocation();
        if (heroes.empty()) return;
        Give(battle, &piece,
             {.Type = EBagItemType::Hero, .Id = int(AnyOf(heroes).Uid), .Star = piece.SpecialItemCfg->Quality}, false);
    } else if (piece.Item.FrozenRound > 0 && --piece.Item.FrozenRound == 0) {
        Works.push_back({.by = &piece, .on = &piece, .bond = battle.grid.BondOf(piece)});
    }
}

// Heroes beside a solution grow by a star.
void BagManager::Feed(BaseBattle& battle, Piece& solution) {
    auto heroes = battle.grid.Around(solution);
    std::erase_if(heroes, [this](const Piece* piece) {
        RoleEntity fed = *piece;  // with what other bottles bring him
        for (const Work& work : Works) fed.Item.Star += work.Feeds() && work.on == piece;
        return !fed.Hero || !fed.CanMix();
    });
    const auto& type = solution.SpecialItemCfg->Type;
    const bool isUnlimited = type.size() > 2 && type[2] >= Piece::unlimited;
    const int most = std::min(type.size() > 3 ? type[3] : 0, isUnlimited ? Piece::unlimited : solution.uses);
    if (most < int(heroes.size())) {
        std::vector<Piece*> chosen;
        for (int i : CommonTools::GenerateRandomNumbers(0, int(heroes.size()), most))
            chosen.push_back(heroes[std::size_t(i)]);
        heroes = std::move(chosen);
    }
    for (Piece* hero : heroes) {
        Works.push_back({.by = &solution, .on = hero});
        if (!isUnlimited) solution.uses--;
    }
    if (!isUnlimited && solution.uses <= 0) battle.grid.Remove(solution);
}

// It becomes a copy of a hero beside it.
void BagManager::Mimic(BaseBattle& battle, Piece& mimic) {
    auto heroes = battle.grid.Around(mimic);
    std::erase_if(heroes, [](const Piece* piece) { return !piece->Hero; });
    if (heroes.empty()) return;
    const Piece& model = *AnyOf(heroes);
    const Int2 corner = CornerOf(mimic), other = CornerOf(model);
    const Int2 at{mimic.at.x + corner.x - other.x, mimic.at.y + corner.y - other.y};
    battle.grid.Remove(mimic);
    Piece& copy = battle.grid.Add(battle.offers.MakeRole(battle, model.Item));
    if (battle.grid.Fits(copy, at)) battle.grid.Do({.what = BagGrid::Drop::Placed, .piece = &copy, .at = at});
    Works.push_back({.by = &mimic, .on = &copy, .bond = battle.grid.BondOf(copy), .isNew = true});
}

// A present: it stands in the row and is paid for, or on the grid, where there is room.
void BagManager::Give(BaseBattle& battle, Piece* by, BagItem item, bool intoGrid) {
    if (item.Type == EBagItemType::FrozenPlant && !battle.offers.GetFrozenPlant(item)) return;
    item.IsAd = false;
    item.IsBuy = true;
    RoleEntity role = battle.offers.MakeRole(battle, item);
    if (!role.Hero && !role.SpecialItemCfg) return;
    Piece& piece = battle.grid.Add(std::move(role));
    if (intoGrid && !piece.IsCell())
        if (const auto at = battle.grid.RoomFor(piece))
            battle.grid.Do({.what = BagGrid::Drop::Placed, .piece = &piece, .at = *at});
    Works.push_back({.by = by, .on = &piece, .isNew = true});
}

void BagManager::CreatGridWithRole(BaseBattle& battle, const BagItem& item) {
    if (item.Type != EBagItemType::Hero) return;
    const std::size_t before = Works.size();
    Give(battle, nullptr, item, true);
    if (Works.size() == before) return;
    Piece& piece = *Works.back().on;
    if (piece.place == Place::Grid) return;
    AddUnlockCell(battle);
    if (const auto at = battle.grid.RoomFor(piece))
        battle.grid.Do({.what = BagGrid::Drop::Placed, .piece = &piece, .at = *at});
    else
        eng::log(eng::Level::Error, "没有找到未解锁的空格子 (there is no room for the hero of the story)");
}

}
