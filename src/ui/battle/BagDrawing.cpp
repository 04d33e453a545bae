#include "ui/battle/BagField.h"

#include "battle/scene/BattleCommands.h"
#include "ui/common/Text.h"

#include <cmath>
#include <fmt/format.h>

// How the backpack looks.
namespace DAded {
using eng::Box, eng::Colour, eng::Int2, eng::Painter, eng::Rect, eng::TextStyle, eng::Transform;
using Place = BagGrid::Place;

namespace {
constexpr float liftHeight = 110;  // of a carried piece over its shadow

const Colour kInk = Colour::of("#44230E"), kWood = Colour::of("#C08A4C"), kDeep = Colour::of("#5A3214"),
             kSoil = Colour::of("#9A6638"), kFurrow = Colour::of("#7D4E28"), kPaper = Colour::of("#FFF8E2"),
             kPaperLow = Colour::of("#FBE4B6"), kFree = Colour::of("#9CF04A"), kTaken = Colour::of("#FF6A5C"),
             kPale = Colour::of("#FFF6D0"), kGrass = Colour::of("#5C9A42");
// Tiles by star
const Colour kTiles[]{Colour::of("#F1D3A0"), Colour::of("#A4DE72"), Colour::of("#8AC4FA"), Colour::of("#FFD25E")};

// What frames the beds, and what is in them, by XMapCfg.GridShow
struct BedLook {
    Colour frame, shade, soil, furrow;
};
const BedLook kBeds[]{
    {kWood, kDeep, kSoil, kFurrow},
    {Colour::of("#9AA7B0"), Colour::of("#3A444C"), Colour::of("#94704C"), Colour::of("#735334")},  // tin
    {Colour::of("#A9B3A2"), Colour::of("#333E36"), Colour::of("#7D5736"), Colour::of("#5F3F24")},  // stone
};
const BedLook& LookOf(const BaseBattle& battle) {
    const int look = battle.map.row ? battle.map.row->GridShow : 1;
    return kBeds[std::clamp(look, 1, int(std::size(kBeds))) - 1];
}

Colour Faded(Colour colour, float alpha) {
    colour.a *= alpha;
    return colour;
}

// Cells that touch become one piece of ground: `grow` beyond them, or within them when it is negative.
template <class Cells, class Corner> void DrawGroup(Painter& painter, const Cells& cells, const Corner& corner,
                                                    float size, float grow, float radius, Colour colour) {
    const auto has = [&](Int2 cell) { return std::ranges::find(cells, cell) != std::ranges::end(cells); };
    const float side = size + 2 * grow;
    for (const Int2 cell : cells) {
        const Vec2 at = corner(cell) - Vec2{grow, grow};
        painter.box({at.x, at.y, side, side}, {.fill = colour, .radius = radius});
        const bool right = has({cell.x + 1, cell.y}), below = has({cell.x, cell.y + 1});
        if (right) painter.box({at.x + side / 2, at.y, size, side}, {.fill = colour});
        if (below) painter.box({at.x, at.y + side / 2, side, size}, {.fill = colour});
        if (right && below && has({cell.x + 1, cell.y + 1}))
            painter.box({at.x + side / 2, at.y + side / 2, size, size}, {.fill = colour});
    }
}

void Write(Painter& painter, std::string_view text, Vec2 at, const TextStyle& style, float turn = 0, float scale = 1) {
    const auto before = painter.state;
    painter.state.transform =
        painter.state.transform * Transform::move(at) * Transform::turn(turn) * Transform::scale({scale, scale});
    eng::drawCentred(painter, text, style);
    painter.state = before;
}

void DrawPicture(Painter& painter, const eng::PicturePtr& picture, Vec2 at, float size) {
    painter.picture(*picture, {at.x - size / 2, at.y - size / 2, size, size});
}

const eng::PicturePtr& Known(const char* name) {
    struct Pictures {
        std::map<std::string_view, eng::PicturePtr> known;
    };
    auto& picture = eng::ins<Pictures>().known[name];
    if (!picture) picture = eng::load<eng::Picture>(name);
    return picture;
}

// A green sign with an arrow: it can grow.
void DrawGrowth(Painter& painter, Vec2 at, float size) {
    const Colour white;
    painter.box({at.x - size / 2, at.y - size / 2, size, size}, {.fill = Colour::of("#6FCB45"),
                                                                 .bottom = Colour::of("#379A2E"),
                                                                 .radius = size / 2,
                                                                 .line = white,
                                                                 .lineWidth = size * .09f,
                                                                 .shadow = Colour::of("#00000060"),
                                                                 .blur = 8,
                                                                 .drop = {0, 4}});
    const float arm = size * .2f, thick = size * .11f;
    const Vec2 tip = at - Vec2{0, size * .25f};
    painter.line(tip + Vec2{0, thick / 2}, at + Vec2{0, size * .25f}, thick, white);
    for (const float side : {-1.f, 1.f}) painter.line(tip, tip + Vec2{arm * side, arm}, thick, white);
}

const TextStyle kNumber{
    .font = "title", .size = 38, .outline = Colour::of("#2E180A"), .outlineWidth = 6, .outlineDrop = 3};
}

void BagField::draw(Painter& painter) {
    if (!battle_) return;
    DrawBushes(painter);
    DrawGround(painter);
    DrawBeds(painter);
    if (held_ && aim_.place == Place::Grid) DrawAim(painter);
    DrawShelf(painter);
    const bool isCovered = awning_ < 1;  // the new offers stand below the awning still
    for (const Figure& figure : figures_)
        if (figure.piece != held_ && !(isCovered && figure.piece->place == Place::Row)) DrawPiece(painter, figure);
    if (eng::ins<HelpLines>().areShown) DrawHelp(painter);
    if (held_) DrawLifted(painter);
    if (told_.of) DrawTold(painter);
    constexpr float riseHeight = 1.25f;  // cells
    for (const Rise& rise : rises_) {
        const float part = rise.age / riseTime;
        const auto before = painter.state;
        painter.state.alpha *= std::min(1.f, 3 - 3 * part);
        const Vec2 at = rise.at - Vec2{0, riseHeight * plan_.cell * part};
        DrawPicture(painter, Known("coin"), at - Vec2{44, 0}, 56);
        TextStyle style = kNumber;
        style.size = 52;
        style.colour = rise.colour;
        Write(painter, rise.text, at + Vec2{24, 0}, style);
        painter.state = before;
    }
}

void BagField::DrawGround(Painter& painter) const {
    const Colour inTheShade = Colour::of("#CACCC4");  // of the wall, so that beds and offers stand out
    painter.picture(*lawn_, {-10, plan_.wall - 6, width + 20, height - plan_.wall + 20}, {.colour = inTheShade});
    painter.box({-10, plan_.wall - 8, width + 20, 70},
                {.fill = Colour::of("#1E321480"), .bottom = Colour::of("#1E321400")});

    const BagGrid& grid = battle_->grid;
    for (int y = 0; y < grid.Size().y; y++)
        for (int x = 0; x < grid.Size().x; x++) {
            const auto cell = grid.CellAt({x, y});
            const Vec2 at = plan_.Corner({x, y});
            if (!cell.exists || cell.open || at.y < plan_.wall + 8 || at.y + plan_.cell > plan_.Shelf() + 30) continue;
            painter.box({at.x + 6, at.y + 6, plan_.cell - 12, plan_.cell - 12},
                        {.fill = Faded(Colour::of("#28501E70"), lit_),
                         .radius = 18,
                         .line = Faded(Colour::of("#D8F5A0B0"), lit_),
                         .lineWidth = 4});
            static constexpr const char* weeds[]{"tuft", "", "weed_cap", "", "weed_stone", "", ""};
            const unsigned wild = (unsigned(x) * 7919 + unsigned(y) * 104729) * 2654435761u >> 12;  // in no rows
            const char* weed = weeds[wild % std::size(weeds)];
            const Vec2 middle{.3f + .1f * float(wild / 7 % 5), .3f + .1f * float(wild / 35 % 5)};
            if (*weed)
                DrawPicture(painter, Known(weed), at + middle * plan_.cell,
                            plan_.cell * (.28f + .04f * float(wild / 175 % 4)));
        }
}

// Somebody waits in the bushes beyond the wall, and looks at what the player does.
void BagField::DrawBushes(Painter& painter) const {
    if (ducked_ >= 1) return;
    struct Bush {
        float x, y, size;
    };
    static constexpr Bush bushes[]{{-430, -236, 1.1f}, {-205, -262, .85f}, {215, -258, .85f}, {440, -232, 1.1f}};
    static constexpr Vec2 leaves[]{{-72, 24}, {70, 26}, {-36, -22}, {38, -18}, {0, 14}};
    const Colour dark = Colour::of("#1F4A1C"), green = Colour::of("#3F8F37"), light = Colour::of("#5FB04A");
    const auto circle = [&](Vec2 at, float radius, Colour colour) {
        painter.box({at.x - radius, at.y - radius, 2 * radius, 2 * radius}, {.fill = colour, .radius = radius});
    };
    const Vec2 seen = held_ ? Ground() : Vec2{width / 2 + 300 * std::sin(time_ * .6f), plan_.Shelf()};
    for (int i = 0; const auto& [x, y, full] : bushes) {
        const float size = full * (1 - ducked_);
        const float sway = 2 * std::sin(time_ * 1.3f + float(i));
        const Vec2 at{width / 2 + x + sway, plan_.wall + y};
        for (const Vec2 leaf : leaves) circle(at + leaf * size, 62 * size, dark);
        for (const Vec2 leaf : leaves) circle(at + leaf * size, 56 * size, green);
        for (const Vec2 leaf : leaves) circle(at + leaf * size + Vec2{-8, -12} * size, 34 * size, light);
        const float phase = std::fmod(time_ + float(i++) * 1.7f, 5.1f);
        if (phase > 4.4f) continue;  // gone for a moment
        const float open = phase < .12f || (phase > 2 && phase < 2.14f) ? .12f : 1;
        painter.box({at.x - 54 * size, at.y - 14 * size, 108 * size, 52 * size},
                    {.fill = Colour::of("#0E1A0C"), .radius = 26 * size});
        for (const float side : {-24.f, 24.f}) {
            const Vec2 eye = at + Vec2{side, 12} * size;
            painter.box({eye.x - 17 * size, eye.y - 17 * size * open, 34 * size, 34 * size * open},
                        {.fill = Colour{}, .radius = 17 * size * open});
            if (open == 1) circle(eye + (seen - eye).unit() * (7 * size), 8 * size, Colour::of("#141414"));
        }
    }
}

void BagField::DrawOpen(Painter& painter, const std::vector<Int2>& open) const {
    const auto carried = [this](Int2 cell) { return plan_.Corner(cell) + carried_; };
    const BedLook& look = LookOf(*battle_);
    DrawGroup(painter, open, carried, plan_.cell, 17, 20, kInk);
    DrawGroup(painter, open, carried, plan_.cell, 11, 15, look.frame);
    DrawGroup(painter, open, carried, plan_.cell, 3, 10, look.shade);
    for (const Int2 cell : open) {
        const Vec2 at = carried(cell);
        painter.box({at.x + 5, at.y + 5, plan_.cell - 10, plan_.cell - 10}, {.fill = look.soil, .radius = 14});
        for (const float furrow : {.3f, .5f, .7f})
            painter.box({at.x + plan_.cell * .24f, at.y + plan_.cell * furrow - 3, plan_.cell * .52f, 6},
                        {.fill = look.furrow, .radius = 3});
        if (const auto* gem = battle_->grid.CellAt(cell).gem)
            DrawPicture(painter, eng::load<eng::Picture>(gem->Icon), at + Vec2{plan_.cell, plan_.cell} * .5f,
                        plan_.cell * .5f);
    }
}

void BagField::DrawBeds(Painter& painter) const {
    constexpr float step = .2f;  // seconds in which a new one grows too large, and then back
    const auto& sprouts = battle_->bag.Sprouts;
    const bool isGrowing = sprouted_ > 0 && sinceSprout_ < 2 * step;
    const auto grown = sprouts.begin() + std::ptrdiff_t(sprouted_ - isGrowing);
    auto open = battle_->grid.Opened();
    std::erase_if(open, [&](Int2 cell) { return std::find(grown, sprouts.end(), cell) != sprouts.end(); });
    DrawOpen(painter, open);
    if (isGrowing) {
        const float part = sinceSprout_ / step, size = part < 1 ? .5f + .7f * part : 1.4f - .2f * part;
        const Vec2 middle = plan_.Corner(*grown) + Vec2{plan_.cell, plan_.cell} * .5f;
        const auto before = painter.state;
        painter.state.transform = painter.state.transform * Transform::move(middle) * Transform::scale({size, size}) *
                                  Transform::move(middle * -1);
        DrawOpen(painter, {*grown});
        painter.state = before;
    }
}

// The place below the lifted piece
void BagField::DrawAim(Painter& painter) const {
    const BagGrid& grid = battle_->grid;
    const auto corner = [this](Int2 cell) { return plan_.Corner(cell); };
    const bool isGood = drop_.what != Drop::ToRow && drop_.what != Drop::Back;
    std::vector<Int2> cells;
    const Int2 at = drop_.what == Drop::Mixed ? drop_.onto->at : aim_.at;
    for (const Int2 cell : held_->Shape()) {
        const Int2 each{at.x + cell.x, at.y + cell.y};
        if (const auto bed = grid.CellAt(each); held_->IsCell() ? bed.exists : bed.open) cells.push_back(each);
    }
    if (drop_.what == Drop::Mixed && drop_.onto->place != Place::Grid) return;
    DrawGroup(painter, cells, corner, plan_.cell, 0, 16, Faded(kPale, isGood ? 1 : .8f));
    DrawGroup(painter, cells, corner, plan_.cell, -7, 12, isGood ? kFree : kTaken);
}

void BagField::DrawShelf(Painter& painter) const {
    const float top = plan_.Shelf(), left = width / 2 - 518;
    painter.box({left, top + 50, 1036, 296}, {.fill = Colour::of("#B5763F"),
                                              .bottom = Colour::of("#7C4622"),
                                              .radius = 34,
                                              .line = kInk,
                                              .lineWidth = 6,
                                              .shadow = Colour::of("#00000060"),
                                              .blur = 20,
                                              .drop = {0, 12}});
    for (const float plank : {150.f, 250.f})
        painter.box({left + 8, top + plank, 1020, 4}, {.fill = Colour::of("#44230E50")});

    if (plan_.hasBasket && !isLaying_) DrawBasket(painter);
    for (const Piece* piece : Cards()) DrawCard(painter, *piece, Card(*piece));

    if (awning_ < 1)
        for (const Figure& figure : figures_)
            if (figure.piece->place == Place::Row) DrawPiece(painter, figure);

    // The awning comes down and goes up when offers change.
    const float down = std::sin(awning_ * 3.1416f) * 190;
    constexpr int stripes = 14;
    const float stripe = (width + 4) / stripes;
    for (int i = 0; i < stripes; i++) {
        const bool isRed = i % 2 == 0;
        painter.box({-2 + stripe * float(i), top - 30, stripe, 108 + down},
                    {.fill = Colour::of(isRed ? "#D8473A" : "#FFF6E4"),
                     .bottom = Colour::of(isRed ? "#B8342C" : "#EBD9BC"),
                     .radius = stripe / 2,
                     .line = kInk,
                     .lineWidth = 4});
    }
    painter.box({-8, top - 34, width + 16, 52},
                {.fill = Colour::of("#D8473A"), .bottom = Colour::of("#A02C26"), .line = kInk, .lineWidth = 5});
}

void BagField::DrawBasket(Painter& painter) const {
    const Rect basket = plan_.Basket();
    const bool isAim = held_ && aim_.place == Place::Storage;
    painter.box(basket, {.fill = Colour::of("#4A2A14B0"),
                         .radius = 24,
                         .line = isAim ? kFree : Colour::of("#F0C98780"),
                         .lineWidth = isAim ? 8.f : 4.f});
    const auto& stored = battle_->grid.In(Place::Storage);
    const auto before = painter.state;
    const bool isFull = !stored.empty() && stored[0] != held_;
    const Vec2 middle = MiddleOf(basket);
    if (isFull) painter.state.alpha *= .35f;
    DrawPicture(painter, Known("bag_basket"), middle - Vec2{0, isFull ? 0.f : 14.f}, 120);
    painter.state = before;
    if (isFull) return;
    TextStyle style = kNumber;
    style.size = 30;
    Write(painter, Text("Bag_Storage"), middle + Vec2{0, 64}, style);
}

// What it costs, or what it brings if it stays there
void BagField::DrawPrice(Painter& painter, const Piece& piece, Rect card) const {
    const int price = battle_->bag.BuyNeedPrice(piece);
    const int gain = price || piece.Item.IsAd ? 0 : battle_->bag.SellPrice(piece);
    if (!piece.Item.IsAd && price <= 0 && gain <= 0) return;
    const bool canPay = battle_->bag.CanPickUp(*battle_, piece);
    const auto before = painter.state;
    const float size = std::min(1.f, card.width / 152);  // it is as wide as its card at most
    painter.state.transform = painter.state.transform *
                              Transform::move({card.x + card.width / 2, card.y + card.height + 4}) *
                              Transform::scale({size, size});
    painter.box({-76, -28, 152, 56}, {.fill = Colour::of(gain     ? "#C9EDA0"
                                                         : canPay ? "#FFC04A"
                                                                  : "#D9D0C0"),
                                      .bottom = Colour::of(gain     ? "#8CCB58"
                                                           : canPay ? "#F08A1C"
                                                                    : "#A79F92"),
                                      .radius = 20,
                                      .line = Colour::of("#6B3A16"),
                                      .lineWidth = 5});
    if (piece.Item.IsAd) {
        DrawPicture(painter, Known("bag_film"), {}, 46);
    } else {
        DrawPicture(painter, Known("coin"), {-42, 0}, 46);
        TextStyle number = kNumber;
        if (!canPay) number.colour = Colour::of("#FF8A7A");
        Write(painter, gain ? fmt::format("+{}", gain) : std::to_string(price), {18, -2}, number);
    }
    painter.state = before;
}

void BagField::DrawCard(Painter& painter, const Piece& piece, Rect card) const {
    const Figure* figure = Find(piece);
    if (figure && figure->waits) return;
    const float shake = figure && figure->sinceJolt < joltTime ? std::sin(figure->sinceJolt / joltTime * 18.8f) * 7 : 0;
    if (figure) card.x = figure->card + shake;
    painter.box(card, {.fill = kPaper,
                       .bottom = kPaperLow,
                       .radius = 24,
                       .line = kInk,
                       .lineWidth = 6,
                       .shadow = Colour::of("#00000050"),
                       .blur = 12,
                       .drop = {0, 7}});
    painter.box({card.x + 14, card.y + 14, card.width - 28, 124},
                {.fill = kTiles[std::size_t(std::clamp(piece.Item.Star, 1, 4)) - 1], .radius = 14});
    // Its shape
    const auto reach = piece.Reaches();
    for (const Int2 cell : piece.IsCell() ? std::span<const Int2>{} : piece.Shape())
        painter.box({card.x + card.width - 24 - 22 * float(reach.size.x - cell.x + reach.from.x),
                     card.y + 24 + 22 * float(cell.y - reach.from.y), 20, 20},
                    {.fill = kFurrow, .radius = 4, .line = kInk, .lineWidth = 2});

    const std::string name = Text(piece.Hero ? piece.Hero->HeroName : piece.SpecialItemCfg->NameKey);
    TextStyle style{.font = "title", .size = 30, .colour = Colour::of("#5A3214")};
    const float scale = std::min(1.f, (card.width - 24) / std::max(1.f, painter.width(name, style)));
    constexpr float readable = .74f;
    if (scale >= readable) Write(painter, name, {card.x + card.width / 2, card.y + 160}, style, 0, scale);

    DrawPrice(painter, piece, card);
    if (!held_ && !isLaying_ && HasPartner(piece)) {
        const Vec2 arrow{card.x + 10, card.y + 10 + 4 * std::sin(time_ * 6)};
        DrawGrowth(painter, arrow, 54);
    }
}

float BagField::ArtShare(const Piece& piece) {
    const std::size_t cells = piece.Shape().size();
    return !piece.Hero ? .8f : cells < 2 ? 1 : cells < 3 ? 1.55f : 1.85f;
}

void BagField::DrawArt(Painter& painter, const Figure& figure, Vec2 at) const {
    if (!figure.picture) return;
    float wide = 1, high = 1;
    if (figure.sinceJolt < joltTime) {  // squeezed, and back
        const float bend = std::sin(figure.sinceJolt / joltTime * 6.28f) * .2f;
        wide += bend;
        high -= bend;
    }
    const auto before = painter.state;
    const float growth = std::min(1.f, figure.sinceGrowth / growthTime);
    const float leap = 1 + .5f * std::sin(std::min(1.f, figure.sinceLeap / growthTime) * 3.14f);
    const float size = figure.cell * ArtShare(*figure.piece) * figure.grown * leap;
    painter.state.transform = painter.state.transform * Transform::move(at) * Transform::turn(figure.turn) *
                              Transform::move({0, size / 2}) * Transform::scale({wide, high});
    painter.picture(*figure.picture, {-size / 2, -size, size, size},
                    {.colour = {}, .flash = std::max(0.f, .9f - 2 * growth)});
    painter.state = before;
}

// How many waves it still takes, how often it works, or what it pays. A number that has changed leaps.
void BagField::DrawNumber(Painter& painter, const Figure& figure, Vec2 at) const {
    const Piece& piece = *figure.piece;
    const bool isPurse = piece.Item.Type == EBagItemType::Purse && piece.SpecialItemCfg->Type.size() > 1;
    const int number = isPurse ? piece.SpecialItemCfg->Type[1] : piece.Count();
    if (!number) return;
    const float cell = figure.cell;
    painter.box({at.x - cell * .33f, at.y - cell * .13f, cell * .66f, cell * .28f},
                {.fill = Colour::of("#3A200E"), .radius = cell * .14f});
    constexpr float turns = .4f, leaps = .6f;  // seconds
    const bool hasChanged = std::ranges::find(battle_->bag.Counted, &piece) != battle_->bag.Counted.end();
    const float turn = hasChanged ? std::min(1.f, sinceOpened_ / turns) : 1,
                leap = hasChanged ? std::clamp((sinceOpened_ - turns) / leaps, 0.f, 1.f) : 1;
    TextStyle style = kNumber;
    style.size = cell * .24f;
    style.outlineWidth = 0;
    const bool isWaves = !isPurse && !piece.IsLimited();
    if (isWaves) {
        const auto before = painter.state;
        painter.state.transform =
            painter.state.transform * Transform::move(at - Vec2{cell * .14f, 0}) * Transform::turn(360 * turn);
        DrawPicture(painter, Known("bag_waves"), {}, cell * .22f);
        painter.state = before;
    }
    const char* sign = isPurse ? "+" : isWaves ? "" : "×";
    Write(painter, sign + std::to_string(number), at + Vec2{isWaves * cell * .1f, 0}, style, 0,
          1 + .5f * std::sin(3.14f * leap));
}

// Cells to be laid: pale as long as they touch nothing that is open.
void BagField::DrawCells(Painter& painter, const Figure& figure, Vec2 corner) const {
    const Piece& piece = *figure.piece;
    const auto place = [&](Int2 cell) { return corner + Vec2{float(cell.x), float(cell.y)} * figure.cell; };
    const bool isLost = piece.place == Place::Laid && &piece != held_ && !battle_->grid.IsReached(piece);
    const auto shade = [&](Colour colour) { return eng::mixed(colour, kGrass, isLost ? .5f : 0); };
    DrawGroup(painter, piece.Shape(), place, figure.cell, -2, 12, shade(kInk));
    const BedLook& look = LookOf(*battle_);
    DrawGroup(painter, piece.Shape(), place, figure.cell, -7, 10, shade(look.frame));
    for (const Int2 cell : piece.Shape()) {
        const Vec2 at = place(cell);
        const float rim = figure.cell * .13f;
        painter.box({at.x + rim, at.y + rim, figure.cell - 2 * rim, figure.cell - 2 * rim},
                    {.fill = shade(look.soil), .radius = 8});
        if (piece.Item.Type == EBagItemType::GemCell)
            DrawPicture(painter, eng::load<eng::Picture>(piece.SpecialItemCfg->Icon),
                        at + Vec2{figure.cell, figure.cell} * .5f, figure.cell * .5f);
    }
}

void BagField::DrawPiece(Painter& painter, const Figure& figure) const {
    const Piece& piece = *figure.piece;
    if (figure.waits && piece.place != Place::Apart) return;
    if (isLaying_ && piece.place == Place::Storage) return;
    const auto before = painter.state;
    if (figure.fades > 0) painter.state.alpha *= std::max(0.f, 1 - figure.fades / fadeTime);
    const Vec2 corner = figure.at - MiddleOf(piece) * figure.cell;
    const auto place = [&](Int2 cell) { return corner + Vec2{float(cell.x), float(cell.y)} * figure.cell; };
    const bool isPlaced = piece.place == Place::Grid || (piece.place == Place::Apart && !figure.into);
    if (piece.IsCell()) {
        DrawCells(painter, figure, corner);
        painter.state = before;
        return;
    }
    const float star = piece.place == Place::Row ? 32 : figure.cell * .27f;
    Vec2 foot{};  // the middle of its lowest row
    int lowest = -100, inRow = 0;
    for (const Int2 cell : piece.Shape()) {
        if (cell.y > lowest) lowest = cell.y, foot = {}, inRow = 0;
        if (cell.y == lowest) foot = foot + place(cell), inRow++;
    }
    foot = foot * (1 / float(inRow)) + Vec2{.5f, 1} * figure.cell;
    if (piece.place == Place::Row) foot = figure.at + Vec2{0, 88};
    if (isPlaced) {
        DrawGroup(painter, piece.Shape(), place, figure.cell, -4, 14, kInk);
        DrawGroup(painter, piece.Shape(), place, figure.cell, -9, 11,
                  eng::mixed(kTiles[std::size_t(std::clamp(figure.Stars(), 1, 4)) - 1], kSoil, isLaying_ ? .5f : 0));
    }
    if (isLaying_) painter.state.alpha *= .6f;  // they have to wait
    DrawArt(painter, figure, figure.at - Vec2{0, figure.cell * .04f});
    if (piece.Item.FrozenRound > 0) {
        const Box ice{.fill = Colour::of("#8FD4FF90"), .radius = 14, .line = Colour::of("#E4F7FFC0"), .lineWidth = 5};
        if (piece.place == Place::Row)  // one block, as high as his card
            painter.box({figure.at.x - 66, figure.at.y - 44, 132, 116}, ice);
        else
            for (const Int2 cell : piece.Shape())
                painter.box({place(cell).x + 8, place(cell).y + 8, figure.cell - 16, figure.cell - 16}, ice);
    }
    if (piece.Hero)
        for (int i = 0; i < figure.Stars(); i++)
            DrawPicture(painter, Known("star"),
                        foot + Vec2{star * .8f * (float(i) - float(figure.Stars() - 1) / 2), -star * .62f}, star);

    const float above = piece.Hero ? .71f : .21f;  // his stars are seen, too
    if (piece.place != Place::Storage) DrawNumber(painter, figure, foot - Vec2{0, figure.cell * above});
    if ((isPlaced || piece.place == Place::Storage) && !held_ && !isLaying_ && HasPartner(piece))
        DrawGrowth(painter,
                   place(piece.Shape()[0]) + Vec2{figure.cell * .88f, figure.cell * .1f + 4 * std::sin(time_ * 6)},
                   figure.cell * .36f);
    if (std::ranges::find(helped_, &piece) != helped_.end() && held_)
        DrawPicture(painter, Known("bag_help"), figure.at - Vec2{0, figure.cell * (.55f + .06f * std::sin(time_ * 7))},
                    figure.cell * .4f);
    painter.state = before;
}

// From each hero to those beside him whom he helps
void BagField::DrawHelp(Painter& painter) const {
    constexpr float thick = 10;
    for (const Piece* piece : battle_->grid.In(Place::Grid)) {
        if (piece == held_) continue;
        for (const Piece* other : HelpedBy(*piece, piece->at, false))
            if (const auto from = PlaceOf(*piece), to = PlaceOf(*other); other != held_ && from && to)
                painter.line(*from, *to, thick, Faded(kPale, .8f));
    }
}

// A bubble over the piece that was asked about
void BagField::DrawTold(Painter& painter) const {
    const auto at = PlaceOf(*told_.of);
    if (!at) return;
    const TextStyle title{.font = "title", .size = 42, .colour = Colour::of("#5A3214")},
        text{.size = 34, .colour = Colour::of("#5A3214")};
    const auto lines = painter.wrap(told_.text, text, 520);
    float wide = painter.width(told_.name, title);
    for (const auto line : lines) wide = std::max(wide, painter.width(line, text));
    const float line = painter.lineHeight(text), high = 96 + line * float(lines.size());
    const float half = plan_.cell * (float(told_.of->Reaches().size.y) / 2 + .1f), above = at->y - half - high;
    const bool hasRoom = above > plan_.wall;  // else it would lie below the wall's health
    const Rect bubble{std::clamp(at->x - wide / 2 - 36, 16.f, width - wide - 88), hasRoom ? above : at->y + half,
                      wide + 72, high};
    const Box paper{.fill = kPaper,
                    .radius = 30,
                    .line = kInk,
                    .lineWidth = 5,
                    .shadow = Colour::of("#00000060"),
                    .blur = 16,
                    .drop = {0, 8}};
    painter.box(bubble, paper);
    const float middle = bubble.x + bubble.width / 2;
    Write(painter, told_.name, {middle, bubble.y + 42}, title);
    for (std::size_t i = 0; i < lines.size(); i++)
        Write(painter, lines[i], {middle, bubble.y + 78 + line * (float(i) + .5f)}, text);
}

void BagField::DrawLifted(Painter& painter) const {
    const Figure* figure = Find(*held_);
    if (!figure) return;
    const Vec2 ground = Ground();
    if (held_->IsCell()) return DrawPiece(painter, *figure);
    const auto reach = held_->Reaches();
    const float wide = plan_.cell * (.3f + .5f * float(reach.size.x)), high = plan_.cell * .24f;
    painter.box({ground.x - wide / 2, ground.y + plan_.cell * .1f, wide, high},
                {.fill = Colour::of("#00000070"), .radius = high / 2});
    DrawArt(painter, *figure, ground - Vec2{0, liftHeight});
}

}
