#include "battle/modes/DevilsBattle.h"

namespace DAded {
using Place = BagGrid::Place;
using Drop = BagGrid::Drop;
using Piece = BagGrid::Piece;

namespace {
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
        if (const auto at = battle.grid.RoomFor(*piece); at && piece->IsCell()) {
            battle.bag.LetGo(battle, *piece, Place::Grid, *at);
            return battle.grid.OpenLaid() > 0;
        }
    return false;
}

eng::Task<> Pack(BaseBattle& battle, OpenBagMode) {
    constexpr int dearestRoll = 7;  // coins
    battle.bag.Collect(battle);
    do {
        while (BuyOne(battle)) {
        }
        battle.bag.OneKeyMix(battle);
        while (BuyOne(battle)) {
        }
    } while (battle.bag.GetItemPrice(battle) <= dearestRoll && battle.bag.Refresh(battle));
    co_return;
}

// One thing at a time: equal heroes are pushed together, then whatever is cheap for what it is worth.
void Tend(BaseBattle& battle) {
    auto* night = dynamic_cast<DevilsBattle*>(&battle);
    if (!night) return;
    if (const auto [from, to] = night->Pair(); from) return void(night->Move(*from, *to));
    constexpr std::size_t few = 5;
    constexpr int worth = 2;  // a card is worth so many heroes
    if (night->Heroes().size() >= few && night->CardPrice() <= worth * night->HeroPrice())
        night->BuyCard();
    else
        night->BuyHero();
}
}

BattlePrompts SomebodySimple() {
    return {.Backpack = Pack,
            .ChooseCards = [](BaseBattle& battle, std::vector<SelectableSkill> cards) -> eng::Task<std::vector<int>> {
                std::vector<int> chosen;
                const auto worth = [&battle](const SelectableSkill& each) {
                    return std::tuple(IsOfUse(battle, *each.card), each.Good, each.card->SkillQuality);
                };
                for (int left = CardsToChoose(battle, cards); left > 0; left--) {
                    const auto best = std::ranges::max_element(cards, {}, worth);
                    chosen.push_back(best->card->ID);
                    cards.erase(best);
                }
                co_return chosen;
            },
            .Relive = [](BaseBattle&) -> eng::Task<bool> { co_return false; },
            .Settlement = [](BaseBattle&) -> eng::Task<> { co_return; },
            .Story = [](BaseBattle&, int) -> eng::Task<> { co_return; },
            .Tend = Tend};
}

}
