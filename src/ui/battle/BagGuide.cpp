#include "ui/battle/BagGuide.h"

#include "engine/device/input.h"
#include "meta/guide/Define.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/player/PlayerManager.h"

#include <ranges>

namespace DAded {
using namespace GameConfig::Guide;
using Piece = BagGrid::Piece;
using Shelf = BagGrid::Place;

struct BagGuide::Lesson {
    int step;
    bool (*isDue)(const BagGuide&);
};

// The first one that is due and new to the player begins.
const BagGuide::Lesson BagGuide::lessons[]{
    {Guide108, [](const BagGuide&) { return PlayerManager::Ins().CheckGuideComplete(Guide107); }},
    {Guide110,
     [](const BagGuide& bag) {
         return std::ranges::any_of(bag.battle_.grid.In(Shelf::Laid),
                                    [&](const Piece* bed) { return bag.battle_.grid.IsReached(*bed); });
     }},
    {Guide104, [](const BagGuide& bag) { return bag.Find(Place::OfferedHero) && bag.Find(Place::HeroInGrid); }},
    {Guide112, [](const BagGuide& bag) { return bag.Find(Place::OfferedLeek) != nullptr; }},
    {Guide109, [](const BagGuide& bag) { return bag.Find(Place::OfferedBed) != nullptr; }},
    {Guide105, [](const BagGuide& bag) { return bag.Find(Place::Purse) != nullptr; }},
    {Guide116, [](const BagGuide& bag) { return bag.Find(Place::OfferedPurse) != nullptr; }},
    {Guide114, [](const BagGuide& bag) { return bag.Wave() > 2; }},
    {Guide115, [](const BagGuide& bag) { return bag.Wave() > 3 && bag.Find(Place::HeroForSale); }},
    {Guide103, [](const BagGuide& bag) { return bag.HasPlantedAll(); }},
    {Guide106, [](const BagGuide& bag) { return bag.HasPlantedAll(); }},
    {Guide111, [](const BagGuide& bag) { return bag.HasPlantedAll(); }},
};

BagGuide::BagGuide(BagField& field, BaseBattle& battle) : field_(field), battle_(battle) {
    const auto uid = [](int id) {
        const auto* hero = HeroRoleManager::Ins().GetHeroDataWithCid(HeroCid(id));
        return hero ? int(hero->Uid) : 0;
    };
    merged_ = uid(RefreshRole[1][0].id);
    leek_ = uid(RefreshRole[1][1].id);
    for (const Place place : {Place::FirstOffer, Place::OfferedHero, Place::HeroInGrid, Place::OfferedLeek,
                              Place::OfferedPurse, Place::OfferedBed, Place::Room, Place::StageBegin, Place::StageEnd,
                              Place::Purse, Place::Storage, Place::HeroForSale})
        places_.push_back(GuideManager::Ins().OnPlace(place, [this, place] { return PointOf(place); }));
}

void BagGuide::Look() {
    constexpr float proud = 1;  // second, in which he looks at his first better hero
    calm_ = IsCalm() ? calm_ + eng::ins<eng::Time>().realDt : MustMerge() ? -proud : std::min(calm_, 0.f);
    constexpr float enough = .4f;
    if (calm_ < enough) return;
    calm_ = 0;
    for (const auto& [step, isDue] : lessons) {
        const bool isOfBeds = step == Guide109 || step == Guide110;
        if (field_.IsLaying() && !isOfBeds) continue;  // nothing else can be touched now
        if (!isDue(*this) || !GuideManager::Ins().X_CheckAndDoGuide(step)) continue;
        if (step == Guide111) GiveForRoll();
        return;
    }
}

// No finger is down, and nothing lies over the garden.
bool BagGuide::IsCalm() const {
    const auto& root = eng::ins<eng::ui::Ui>().root();
    if (!GuideManager::Ins().CheckSystemGuide() || eng::ins<eng::Input>().held) return false;
    const auto* touched = root.touched(root.toScreen(MiddleOf(field_.Plan().Garden())));
    return touched && touched->inside(field_);
}

bool BagGuide::HasPlantedAll() const { return battle_.grid.In(Shelf::Row).empty() && !field_.IsLaying(); }

// The lesson needs new offers, so the player gets what they cost.
void BagGuide::GiveForRoll() const {
    const int missing = battle_.bag.GetItemPrice(battle_) - battle_.player.SilverCoin;
    if (missing > 0) ChangeSilverCoin(battle_, missing);
}

const Piece* BagGuide::Find(Place place) const {
    const auto first = [this](auto&& pieces, auto is) -> const Piece* {
        for (const Piece* piece : pieces)
            if (is(*piece) && (piece->place == Shelf::Grid || battle_.bag.CanPickUp(battle_, *piece))) return piece;
        return nullptr;
    };
    const auto &row = battle_.grid.In(Shelf::Row), &grid = battle_.grid.In(Shelf::Grid);
    const auto hasRoom = [this](const Piece& piece) { return battle_.grid.RoomFor(piece).has_value(); };
    const auto isPurse = [](const Piece& piece) { return piece.Item.Type == EBagItemType::Purse; };
    const auto isMerged = [this](const Piece& piece) {
        return piece.Hero && piece.Item.Id == merged_ && piece.Item.Star == 1 && piece.CanMix();
    };
    switch (place) {
    case Place::FirstOffer: return first(row, hasRoom);
    case Place::OfferedHero: return first(row, isMerged);
    case Place::HeroInGrid: return first(grid, isMerged);
    case Place::OfferedLeek:
        return first(row, [&](auto& piece) { return piece.Item.Id == leek_ && piece.Hero && hasRoom(piece); });
    case Place::OfferedBed:  // one is enough
        if (!battle_.grid.In(Shelf::Laid).empty()) return nullptr;
        return first(row | std::views::reverse,
                     [&](auto& piece) { return piece.IsCell() && !piece.Item.IsAd && hasRoom(piece); });
    case Place::OfferedPurse:
        return first(row | std::views::reverse, [&](auto& piece) { return isPurse(piece) && hasRoom(piece); });
    case Place::Purse: return first(grid | std::views::reverse, isPurse);
    case Place::HeroForSale: {  // whom he would miss least
        const auto heroes = battle_.bag.GetInBagRoles(battle_);
        const auto price = [this](const RoleEntity* hero) { return battle_.bag.SellPrice(*hero); };
        const auto cheapest = std::ranges::min_element(heroes, {}, price);
        return cheapest == heroes.end() ? nullptr : static_cast<const Piece*>(*cheapest);
    }
    default: return nullptr;
    }
}

std::optional<Vec2> BagGuide::PointOf(Place place) const {
    if (place == Place::Storage) return MiddleOf(field_.Plan().Basket());
    const eng::Rect stage = field_.Plan().Stage();
    if (place == Place::StageBegin) return Vec2{stage.x, stage.y};
    if (place == Place::StageEnd) return Vec2{stage.x + stage.width, stage.y + stage.height};
    if (place == Place::Room) {
        const auto* action = GuideMapAction::Of(GuideManager::Ins().Shown());
        const Piece* dragged = action ? Find(action->HandFrom) : nullptr;
        return dragged ? field_.RoomFor(*dragged) : std::nullopt;
    }
    const Piece* piece = Find(place);
    return piece ? field_.PlaceOf(*piece) : std::nullopt;
}

bool BagGuide::MayLift(const Piece& piece) const {
    const bool isOffer = piece.place == Shelf::Row;
    switch (GuideManager::Ins().Shown()) {
    case Guide104: return isOffer && piece.Hero && piece.Item.Id == merged_;
    case Guide109: return isOffer && piece.IsCell();
    case Guide112:
    case Guide116: return !piece.IsCell();
    default: return true;
    }
}

// What he learns from a step he need not read twice.
bool BagGuide::MayTap() const {
    const int step = GuideManager::Ins().Shown();
    return !step || step == Guide115;
}

bool BagGuide::MustMerge() const { return GuideManager::Ins().CheckGuideIng(Guide104); }

// First he learns to lay a new one beside them.
bool BagGuide::MayMoveBeds() const {
    const auto& guide = GuideManager::Ins();
    return !guide.CheckSystemGuide() || guide.IsVeteran() || PlayerManager::Ins().CheckGuideComplete(Guide110);
}

}
