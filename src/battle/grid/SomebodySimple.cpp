#include "battle/scene/BaseBattle.h"

namespace DAded {
using eng::Int2;
using Place = BagGrid::Place;
using Drop = BagGrid::Drop;
using Piece = BagGrid::Piece;

namespace {
constexpr Int2 sides[]{{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

// Where new cells touch most of the open ones: a compact garden has room for everybody.
std::optional<Int2> BestBedFor(const BagGrid& grid, Piece& bed) {
    std::optional<Int2> best;
    int most = 0;
    for (int y = 0; y < grid.Size().y; y++)
        for (int x = 0; x < grid.Size().x; x++) {
            if (grid.Try(bed, Place::Grid, {x, y}).what != Drop::Laid) continue;
            int touched = 0;
            for (const Int2 cell : bed.Shape())
                for (const Int2 side : sides) touched += grid.CellAt({x + cell.x + side.x, y + cell.y + side.y}).open;
            if (touched > most) most = touched, best = Int2{x, y};
        }
    return best;
}

// One purchase from the row: what merges, who finds room, and for want of room a bed.
bool BuyOne(BaseBattle& battle) {
    auto row = battle.grid.In(Place::Row);
    std::erase_if(row, [&](Piece* piece) { return piece->Item.IsAd || !battle.bag.CanPickUp(battle, *piece); });
    for (Piece* piece : row)
        for (Piece* placed : battle.grid.In(Place::Grid))
            if (battle.grid.Try(*piece, Place::Grid, placed->at).what == Drop::Mixed)
                return battle.bag.LetGo(battle, *piece, Place::Grid, placed->at).what == Drop::Mixed;
    for (Piece* piece : row)
        if (const auto at = battle.grid.RoomFor(*piece); at && !piece->IsCell())
            return battle.bag.LetGo(battle, *piece, Place::Grid, *at).what == Drop::Placed;
    for (Piece* piece : row)
        if (const auto at = piece->IsCell() ? BestBedFor(battle.grid, *piece) : std::nullopt) {
            battle.bag.LetGo(battle, *piece, Place::Grid, *at);
            return battle.grid.OpenLaid() > 0;
        }
    return false;
}

eng::Task<> Pack(BaseBattle& battle, OpenBagMode) {
    constexpr int dearestRoll = 7;  // coins
    do {
        while (BuyOne(battle)) {
        }
        battle.bag.OneKeyMix(battle);
        while (BuyOne(battle)) {
        }
    } while (battle.bag.GetItemPrice(battle) <= dearestRoll && battle.bag.Refresh(battle));
    co_return;
}
}

BattlePrompts SomebodySimple() {
    return {.Backpack = Pack,
            .ChooseCards = [](BaseBattle&, std::vector<SelectableSkill> cards) -> eng::Task<std::vector<int>> {
                std::vector<int> chosen;
                if (!cards.empty()) chosen.push_back(cards[std::size_t(AutoSelect(cards))].card->ID);
                co_return chosen;
            },
            .Relive = [](BaseBattle&) -> eng::Task<bool> { co_return false; },
            .Settlement = [](BaseBattle&) -> eng::Task<> { co_return; },
            .Story = [](BaseBattle&, int) -> eng::Task<> { co_return; }};
}

}
