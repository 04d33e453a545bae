#include "ui/battle/BagGuide.h"

#include "meta/guide/Define.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/player/PlayerManager.h"

namespace DAded {
using namespace ZavUroz::GameConfig::Guide;
using MainGame::GuideManager;
using Piece = BagGrid::Piece;
using Drop = BagGrid::Drop;
using Shelf = BagGrid::Place;

BagGuide::BagGuide(BagField& field, BaseBattle& battle) : field_(field), battle_(battle) {
    const auto* hero = ZavUroz::HeroRoleManager::Ins().GetHeroDataWithCid(ZavUroz::HeroCid(RefreshRole[1][0].id));
    hero_ = hero ? int(hero->Uid) : 0;
    auto& guide = GuideManager::Ins();
    for (const Place place : {Place::FirstOffer, Place::LastOfferedCell, Place::OfferedHero, Place::HeroInGrid,
                              Place::Purse, Place::Storage})
        places_.push_back(guide.OnPlace(place, [this, place]() -> std::optional<Vec2> {
            if (place == Place::Storage) return field_.BasketPlace();
            const Piece* piece = Find(place);
            return piece ? field_.PlaceOf(*piece) : std::nullopt;
        }));
    places_.push_back(guide.OnPlace(Place::GridFloor, [this] { return std::optional(field_.GardenPlace()); }));

    if (MainGame::PlayerManager::Ins().CheckGuideComplete(Guide107)) Begin(Guide108);
    constexpr int storageWave = 2, sellWave = 3;  // from 0
    const bool isFirstBattle = !guide.CheckGuideCombatComplete();
    if (isFirstBattle && battle.waves.CurrentWaveIndex == storageWave) Begin(Guide114);
    if (isFirstBattle && battle.waves.CurrentWaveIndex == sellWave) Begin(Guide115);
}

Piece* BagGuide::Find(Place place) const {
    const auto& row = battle_.grid.In(Shelf::Row);
    const auto& grid = battle_.grid.In(Shelf::Grid);
    const auto first = [](const auto& pieces, auto is) -> Piece* {
        const auto found = std::ranges::find_if(pieces, is);
        return found == std::ranges::end(pieces) ? nullptr : *found;
    };
    const auto isHero = [this](const Piece* piece) { return piece->Hero && piece->Item.Id == hero_; };
    switch (place) {
    case Place::FirstOffer: return row.empty() ? nullptr : row[0];
    case Place::LastOfferedCell:
        return first(std::vector(row.rbegin(), row.rend()), [](const Piece* piece) { return piece->IsCell(); });
    case Place::OfferedHero: return first(row, isHero);
    case Place::HeroInGrid: return first(grid, isHero);
    case Place::Purse: return first(grid, [](const Piece* piece) { return piece->Item.Type == EBagItemType::Purse; });
    default: return nullptr;
    }
}

bool BagGuide::Begin(int step) const { return GuideManager::Ins().X_CheckAndDoGuide(step); }

bool BagGuide::MayLift(const Piece& piece) const {
    auto& guide = GuideManager::Ins();
    if (!guide.CheckSystemGuide() || !guide.Screen->IsShown()) return true;
    const bool isOffered = piece.place == Shelf::Row;
    if (guide.CheckGuideIng(Guide104)) return isOffered && piece.Hero && piece.Item.Id == hero_;
    if (guide.CheckGuideIng(Guide109) && !(isOffered && piece.IsCell())) return false;
    if (guide.CheckGuideIng(Guide102) || guide.CheckGuideIng(Guide109))
        eng::ins<eng::Events>().send(ZavUroz::EventConfig::CompleteGuide);
    return true;
}

bool BagGuide::MustMerge() const { return GuideManager::Ins().CheckGuideIng(Guide104); }

void BagGuide::Done(const Drop& drop) {
    auto& guide = GuideManager::Ins();
    if (!guide.CheckSystemGuide()) return;
    if (guide.CheckGuideIng(Guide104)) {
        if (drop.what != Drop::Mixed) return guide.ShowHand();
        eng::ins<eng::Events>().send(ZavUroz::EventConfig::CompleteGuide);
    }
    if (drop.what == Drop::Placed && drop.piece->Item.Type == EBagItemType::Purse) Begin(Guide105);
    if (drop.what == Drop::Laid && battle_.grid.IsReached(*drop.piece)) Begin(Guide110);
    if (!battle_.grid.In(Shelf::Row).empty() || guide.Screen->IsShown()) return;
    if (Begin(Guide103) || Begin(Guide106) || !Begin(Guide111)) return;
    // The last lesson needs new offers, so he gets what they cost.
    const int missing = battle_.bag.GetItemPrice(battle_) - battle_.player.SilverCoin;
    if (missing > 0) ChangeSilverCoin(battle_, missing);
}

}
