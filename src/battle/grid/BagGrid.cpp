#include "battle/grid/BagGrid.h"

#include "data/TableManager.h"
#include "meta/tables/DataManager.h"

namespace DAded {
using eng::Int2;

namespace {
constexpr Int2 sides[]{{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

Int2 operator+(Int2 a, Int2 b) { return {a.x + b.x, a.y + b.y}; }

bool AreEqual(const BagItem& a, const BagItem& b) { return a.Id == b.Id && a.Type == b.Type && a.Star == b.Star; }

// A solution or a nursery counts from its row. When it grows, it goes on where it is.
void StartCounting(BagGrid::Piece& piece) {
    const bool works =
        piece.Item.Type == EBagItemType::NutrientSolution || piece.Item.Type == EBagItemType::PlantNursery;
    const auto* row = works ? piece.SpecialItemCfg : nullptr;
    piece.round = row && row->Type.size() > 1 ? row->Type[1] : 0;
    piece.uses = row && row->Type.size() > 2 ? row->Type[2] : 0;
}

template <class List> void AddOnce(std::vector<BagGrid::Piece*>& list, BagGrid::Piece* piece, const List& except) {
    if (piece && piece != except && std::ranges::find(list, piece) == list.end()) list.push_back(piece);
}
}

bool RoleEntity::CanMix() const {
    if (Item.FrozenRound > 0 || Item.IsAd) return false;
    if (!Hero) return SpecialItemCfg && TableManager::Ins().Find<ZavUroz::SpecialItemCfg>(SpecialItemCfg->SynthesizeId);
    return Item.Star < DataManager::GlobalCfgs(GlobalConfig::HeroMaxStar).Int();
}

bool RoleEntity::MixesWith(const RoleEntity& other) const {
    return AreEqual(Item, other.Item) && CanMix() && other.CanMix();
}

bool RoleEntity::IsCell() const { return Item.Type == EBagItemType::Cell || Item.Type == EBagItemType::GemCell; }

std::span<const Int2> RoleEntity::Shape() const {
    static constexpr Int2 square[]{{0, 0}, {1, 0}, {0, 1}, {1, 1}}, row[]{{0, 0}, {1, 0}, {2, 0}},
        column[]{{0, 0}, {0, 1}, {0, 2}};
    // Three of four cells: the one that is missing lies lower right, lower left, upper right, upper left.
    static constexpr Int2 corners[][3]{
        {{0, 0}, {1, 0}, {0, 1}}, {{0, 0}, {1, 0}, {1, 1}}, {{0, 0}, {0, 1}, {1, 1}}, {{0, 0}, {-1, 1}, {0, 1}}};
    const int size = Hero ? Hero->GridType : SpecialItemCfg ? SpecialItemCfg->ItemSize : 1;
    if (size >= 7 && size <= 10) return corners[size - 7];
    switch (size) {
    case 2: return std::span(column).first(2);
    case 3: return column;
    case 4: return std::span(row).first(2);
    case 5: return square;
    case 6: return row;
    default: return std::span(row).first(1);
    }
}

int BagGrid::Piece::Count() const {
    if (Item.FrozenRound > 0) return Item.FrozenRound;
    if (IsLimited()) return uses;
    return round > 0 && SpecialItemCfg->Type[1] > 1 ? round : 0;  // else it works after each wave
}

RoleEntity::Reach RoleEntity::Reaches() const {
    Int2 low{}, high{};
    for (const Int2 cell : Shape()) {
        low = {std::min(low.x, cell.x), std::min(low.y, cell.y)};
        high = {std::max(high.x, cell.x), std::max(high.y, cell.y)};
    }
    return {low, {high.x - low.x + 1, high.y - low.y + 1}};
}

// ---- Cells ----

void BagGrid::Build(Int2 size, Int2 open, const IntRows& holes) {
    size_ = size;
    squares_.assign(std::size_t(size.x * size.y), Square{});
    const Int2 first{(size.x - open.x) / 2, (size.y - open.y) / 2};
    for (int y = 0; y < size.y; y++)
        for (int x = 0; x < size.x; x++) {
            Square& square = *Find({x, y});
            square.exists = std::ranges::find(holes, Ints{x, y}) == holes.end();
            square.open = square.exists && x >= first.x && x < first.x + open.x && y >= first.y && y < first.y + open.y;
        }
}

const BagGrid::Square* BagGrid::Find(Int2 at) const {
    if (at.x < 0 || at.y < 0 || at.x >= size_.x || at.y >= size_.y) return nullptr;
    return &squares_[std::size_t(at.y * size_.x + at.x)];
}

BagGrid::Square* BagGrid::Find(Int2 at) { return const_cast<Square*>(std::as_const(*this).Find(at)); }

BagGrid::Cell BagGrid::CellAt(Int2 at) const {
    const Square* square = Find(at);
    return square ? Cell(*square) : Cell{};
}

BagGrid::Piece* BagGrid::At(Int2 at) const {
    const Square* square = Find(at);
    return square ? square->piece : nullptr;
}

bool BagGrid::Touches(Int2 at) const {
    return std::ranges::any_of(sides, [&](Int2 side) { return CellAt(at + side).open; });
}

std::vector<Int2> BagGrid::Opened() const {
    std::vector<Int2> list;
    for (int y = 0; y < size_.y; y++)
        for (int x = 0; x < size_.x; x++)
            if (Find({x, y})->open) list.push_back({x, y});
    return list;
}

bool BagGrid::HasClosed() const {
    return std::ranges::any_of(squares_, [](const Square& square) { return square.exists && !square.open; });
}

std::vector<Int2> BagGrid::Openable() const {
    std::vector<Int2> list;
    for (int y = 0; y < size_.y; y++)
        for (int x = 0; x < size_.x; x++) {
            const Square& square = *Find({x, y});
            if (square.exists && !square.open && !square.piece && Touches({x, y})) list.push_back({x, y});
        }
    return list;
}

void BagGrid::Open(Int2 at, const SpecialItemCfg* gem) {
    Square* square = Find(at);
    if (!square || !square->exists) return;
    square->open = true;
    square->gem = gem;
    square->gemItem = gem ? ++gemItems_ : 0;
}

bool BagGrid::IsReached(const Piece& piece) const {
    std::vector<const Piece*> reached;
    for (const Piece* each : In(Place::Laid))
        if (std::ranges::any_of(each->Shape(), [&](Int2 cell) { return Touches(each->at + cell); }))
            reached.push_back(each);
    for (std::size_t i = 0; i < reached.size(); i++)
        for (const Piece* next : Around(*reached[i]))
            if (next->place == Place::Laid && std::ranges::find(reached, next) == reached.end())
                reached.push_back(next);
    return std::ranges::find(reached, &piece) != reached.end();
}

int BagGrid::OpenLaid() {
    int opened = 0;
    const auto next = [this]() -> Piece* {
        for (Piece* piece : In(Place::Laid))
            if (!piece->Item.IsAd &&
                std::ranges::any_of(piece->Shape(), [&](Int2 cell) { return Touches(piece->at + cell); }))
                return piece;
        return nullptr;
    };
    for (Piece* piece; (piece = next()); opened++) {
        const Int2 at = piece->at;
        const auto* gem = piece->Item.Type == EBagItemType::GemCell ? piece->SpecialItemCfg : nullptr;
        Put(*piece, Place::Apart);
        const int item = gemItems_ + 1;
        for (const Int2 cell : piece->Shape()) {
            Open(at + cell, gem);
            if (gem) Find(at + cell)->gemItem = gemItems_ = item;
        }
    }
    while (!In(Place::Laid).empty()) Put(*In(Place::Laid).front(), Place::Row);
    return opened;
}

bool BagGrid::ShiftOpen(Int2 by) {
    std::vector<std::pair<Int2, Square>> moved;
    for (const Int2 cell : Opened()) moved.push_back({cell + by, *Find(cell)});
    for (const auto& [at, square] : moved) {
        const Square* goal = Find(at);
        if (!goal || !goal->exists || (goal->piece && goal->piece->place == Place::Laid)) return false;
    }
    for (Square& square : squares_) {
        if (!square.open) continue;
        square = Square{};
        square.exists = true;
    }
    for (const auto& [at, square] : moved) *Find(at) = square;
    for (Piece* piece : In(Place::Grid)) piece->at = piece->at + by;
    return true;
}

// ---- Pieces ----

const std::vector<BagGrid::Piece*>& BagGrid::In(Place place) const { return places_[std::size_t(place)]; }

void BagGrid::Mark(const Piece& piece, Piece* by) {
    for (const Int2 cell : piece.Shape())
        if (Square* square = Find(piece.at + cell)) square->piece = by;
}

// Each piece is in one place. `index` is for the row: where it stands there.
void BagGrid::Put(Piece& piece, Place place, Int2 at, int index) {
    if (piece.place == Place::Grid || piece.place == Place::Laid) Mark(piece, nullptr);
    std::erase(places_[std::size_t(piece.place)], &piece);
    piece.place = place;
    piece.at = at;
    auto& list = places_[std::size_t(place)];
    list.insert(index < 0 ? list.end() : list.begin() + std::min(index, int(list.size())), &piece);
    if (place == Place::Grid || place == Place::Laid) Mark(piece, &piece);
}

BagGrid::Piece& BagGrid::Add(RoleEntity role, Place place, Int2 at) {
    if (spare_.empty()) spare_.push_back(&pieces_.emplace_back());
    Piece& piece = *spare_.back();
    spare_.pop_back();
    piece = {std::move(role)};
    StartCounting(piece);
    Put(piece, place, at);
    return piece;
}

void BagGrid::Remove(Piece& piece) { Put(piece, Place::Apart, piece.at); }

void BagGrid::Forget(Piece& piece) {
    Put(piece, Place::Apart);
    places_[std::size_t(Place::Apart)].pop_back();
    spare_.push_back(&piece);
}

void BagGrid::Mix(Piece& piece) {
    piece.Item.Star++;
    piece.Item.IsGift = false;  // the other one was paid for
    if (piece.Hero) {
        piece.SpecialItemCfg = nullptr;  // the price that he had as a frozen one
        return;
    }
    piece.SpecialItemCfg = TableManager::Ins().Row<SpecialItemCfg>(piece.SpecialItemCfg->SynthesizeId);
    if (!piece.SpecialItemCfg) return;
    piece.Item.Id = piece.Item.SpecialItemId = piece.SpecialItemCfg->ID;
}

std::vector<BagGrid::Piece*> BagGrid::Around(const Piece& piece, std::optional<Int2> at) const {
    std::vector<Piece*> list;
    for (const Int2 cell : piece.Shape())
        for (const Int2 side : sides) AddOnce(list, At(at.value_or(piece.at) + cell + side), &piece);
    return list;
}

std::vector<BagGrid::Piece*> BagGrid::InLine(const Piece& piece, std::optional<Int2> at) const {
    std::vector<Piece*> list;
    for (const Int2 cell : piece.Shape()) {
        const Int2 from = at.value_or(piece.at) + cell;
        for (int y = 0; y < size_.y; y++) AddOnce(list, At({from.x, y}), &piece);
        for (int x = 0; x < size_.x; x++) AddOnce(list, At({x, from.y}), &piece);
    }
    return list;
}

// ---- The rules of a drop ----

bool BagGrid::Fits(const Piece& piece, Int2 at) const {
    return std::ranges::all_of(piece.Shape(), [&](Int2 cell) {
        const Square* square = Find(at + cell);
        return square && square->exists && square->open != piece.IsCell() &&
               (!square->piece || square->piece == &piece);
    });
}

std::optional<Int2> BagGrid::RoomFor(const Piece& piece) const {
    std::optional<Int2> best;
    int most = 0;
    for (int y = 0; y < size_.y; y++)
        for (int x = 0; x < size_.x; x++) {
            if (!Fits(piece, {x, y})) continue;
            if (!piece.IsCell()) return Int2{x, y};
            int touched = 0;
            for (const Int2 cell : piece.Shape())
                for (const Int2 side : sides) touched += CellAt(Int2{x, y} + cell + side).open;
            if (touched > most) most = touched, best = Int2{x, y};
        }
    return best;
}

BagGrid::Drop BagGrid::Try(Piece& piece, Place place, Int2 at, Piece* under) const {
    const auto& row = In(Place::Row);
    const int inRow = int(std::ranges::find(row, &piece) - row.begin());  // behind all, if it comes from elsewhere
    Drop drop{.what = Drop::ToRow, .piece = &piece, .at = {place == Place::Row ? at.x : inRow, 0}};
    if (piece.IsCell()) {
        const bool isFree = std::ranges::all_of(piece.Shape(), [&](Int2 cell) {
            const Square* square = Find(at + cell);
            return square && square->exists && !square->open && (!square->piece || square->piece == &piece);
        });
        if (place == Place::Grid && isFree) drop.what = Drop::Laid, drop.at = at;
        return drop;
    }
    if (piece.Item.IsAd) return drop;  // stays there until the video was watched

    const auto refuse = [&](const Piece& other) {
        const auto isSpecial = [](const Piece& one) {
            return one.Item.FrozenRound > 0 || one.Item.Type == EBagItemType::NutrientSolution;
        };
        drop.tip = isSpecial(piece) || isSpecial(other) ? "Fight_Tips_02" : "Fight_Tips_01";
    };
    const auto mix = [&](Piece& other) {
        drop.what = Drop::Mixed;
        drop.onto = &other;
        drop.at = other.at;
        if (other.place == Place::Grid) drop.bond = BondOf(other, other.Item.Star + 1, drop);
        return drop;
    };
    const bool isOpen = std::ranges::all_of(piece.Shape(), [&](Int2 cell) { return CellAt(at + cell).open; });
    if (place == Place::Grid && isOpen) {
        for (const Int2 cell : piece.Shape()) {
            Piece* other = At(at + cell);
            if (!other || other == &piece || std::ranges::find(drop.pushedOut, other) != drop.pushedOut.end()) continue;
            if (other->at == at && AreEqual(other->Item, piece.Item)) {
                if (other->CanMix() && piece.CanMix()) return mix(*other);
                refuse(*other);
                if (piece.place == Place::Grid) return {.piece = &piece, .at = piece.at, .tip = drop.tip};
            }
            drop.pushedOut.push_back(other);
        }
        drop.what = Drop::Placed;
        drop.at = at;
        if (piece.place == Place::Row) drop.bond = BondOf(piece, piece.Item.Star, drop);
        return drop;
    }

    const auto& storage = In(Place::Storage);
    Piece* stored = place == Place::Storage && !storage.empty() && storage[0] != &piece ? storage[0] : nullptr;
    if (stored) under = stored;
    if (under && under != &piece && AreEqual(under->Item, piece.Item)) {
        if (under->CanMix() && piece.CanMix()) return mix(*under);
        refuse(*under);
    } else if (place == Place::Storage) {
        drop.what = stored ? Drop::Swapped : Drop::Stored;
        drop.onto = stored;
    }
    return drop;
}

// The card of the bond that is complete with him at this star: so many of his kind, grown enough, and not one more.
int BagGrid::BondOf(const Piece& piece, int star, const Drop& drop) const {
    if (!piece.Hero || piece.Item.FrozenRound > 0) return 0;
    const auto& link = piece.Hero->LinkSkilledID;
    if (!link.IsInUse || star < link.Star) return 0;
    const auto counts = [&](const Piece* other) {
        return other != &piece && other != drop.piece && other->Hero && other->Hero->ID == piece.Hero->ID &&
               other->Item.FrozenRound <= 0 && other->Item.Star >= link.Star &&
               std::ranges::find(drop.pushedOut, other) == drop.pushedOut.end();
    };
    return 1 + std::ranges::count_if(In(Place::Grid), counts) == link.Heroes ? link.Card : 0;
}

int BagGrid::BondOf(const Piece& piece) const {
    return piece.place == Place::Grid ? BondOf(piece, piece.Item.Star, {}) : 0;
}

void BagGrid::Do(const Drop& drop) {
    if (!drop.piece) return;
    switch (drop.what) {
    case Drop::Back: break;
    case Drop::Placed:
        for (Piece* other : drop.pushedOut) Put(*other, Place::Row);
        Put(*drop.piece, Place::Grid, drop.at);
        break;
    case Drop::Mixed:
        Put(*drop.piece, Place::Apart);
        Mix(*drop.onto);
        break;
    case Drop::Swapped: Put(*drop.onto, Place::Row); [[fallthrough]];
    case Drop::Stored: Put(*drop.piece, Place::Storage); break;
    case Drop::ToRow: Put(*drop.piece, Place::Row, {}, drop.at.x); break;
    case Drop::Laid: Put(*drop.piece, Place::Laid, drop.at); break;
    }
}

}
