#include "engine/draw/mosaic.h"

#include <cmath>

namespace eng {
namespace {

constexpr int tile = 64;  // pixels
constexpr unsigned mostHelpers = 3;

}

Mosaic::Mosaic(Int2 size)
    : Target(size, true),
      raster_(size),
      kept_(size),
      count_{(size.x + tile - 1) / tile, (size.y + tile - 1) / tile},
      tiles_(std::size_t(count_.x) * std::size_t(count_.y)),
      rows_(std::size_t(count_.y)) {
    const unsigned helpers = std::min(std::thread::hardware_concurrency() / 2, mostHelpers);
    for (unsigned i = 0; i < helpers; i++) helpers_.emplace_back([this] { help(); });
}

Mosaic::~Mosaic() {
    ends_ = true;
    round_++;
    round_.notify_all();
}

void Mosaic::add(const Quad& quad, const Opening& clip) {
    const Area seen = common(seenOf(quad, clip), {0, 0, size.x, size.y});
    if (!seen.width || !seen.height) return;
    const std::uint64_t mark = markOf(quad, clip);
    const bool isNew = isFresh(quad);

    const auto number = std::uint32_t(pieces_.size());
    pieces_.push_back({quad, clip, seen, isOpaque(quad, clip)});
    for (int y = seen.y / tile; y <= (seen.y + seen.height - 1) / tile; y++) {
        rows_[std::size_t(y)].pieces.push_back(number);
        for (int x = seen.x / tile; x <= (seen.x + seen.width - 1) / tile; x++) {
            Tile& at = tiles_[std::size_t(y * count_.x + x)];
            if (isNew) at.lastMark = 0, at.last.clear(), at.kept = 0;
            if (pieces_.back().isOpaque && holds(seen, tileAt(x, y))) at.mark = 0, at.layers.clear();
            at.mark = stirred(at.mark, mark);
            at.layers.push_back({number, at.mark});
        }
    }
}

Area Mosaic::tileAt(int x, int y, int count) const {
    return common({x * tile, y * tile, count * tile, tile}, {0, 0, size.x, size.y});
}

const std::vector<Area>& Mosaic::finish() {
    changed_.clear();
    for (int y = 0; y < count_.y; y++)
        for (int x = 0, from = -1; x <= count_.x; x++) {
            const Tile* at = x < count_.x ? &tiles_[std::size_t(y * count_.x + x)] : nullptr;
            const bool differs = at && (at->mark != at->lastMark || isNew_);
            if (differs && from < 0) from = x;
            if (differs || from < 0) continue;
            changed_.push_back(tileAt(from, y, x - from));
            from = -1;
        }

    next_ = 0;
    busy_ = std::uint32_t(helpers_.size());
    round_++;
    round_.notify_all();
    drawNext();
    for (std::uint32_t busy; (busy = busy_);) busy_.wait(busy);

    for (auto& piece : pieces_) piece.quad.sheet->changed = {};
    pieces_.clear();
    for (auto& row : rows_) row.pieces.clear();
    for (Tile& each : tiles_) {
        if (!each.isKept()) each.kept = 0;  // its pictures may change before they come back
        each.lastMark = std::exchange(each.mark, 0);
        std::swap(each.layers, each.last);
        each.layers.clear();
    }
    isNew_ = false;
    return changed_;
}

void Mosaic::help() {
    for (std::uint32_t seen = 0;;) {
        round_.wait(seen);
        seen = round_;
        if (ends_) return;
        drawNext();
        if (--busy_ == 0) busy_.notify_all();
    }
}

void Mosaic::drawNext() {
    for (std::size_t i; (i = next_++) < changed_.size();) drawRow(changed_[i]);
}

std::size_t Mosaic::Tile::still() const {
    std::size_t count = 0;
    while (count < std::min(layers.size(), last.size()) && layers[count].mark == last[count].mark) count++;
    return count;
}

// Where all is new, as on a camera's way, tiles are drawn together.
void Mosaic::drawRow(const Area& row) {
    constexpr std::size_t worthIt = 2;  // layers to keep
    const int y = row.y / tile, end = (row.x + row.width + tile - 1) / tile;
    int first = row.x / tile;
    for (int x = first; x < end; x++) {
        Tile& at = tiles_[std::size_t(y * count_.x + x)];
        if (!at.isKept() && at.still() < worthIt) continue;
        if (x > first) draw(tileAt(first, y, x - first));
        drawOnKept(at, tileAt(x, y));
        first = x + 1;
    }
    if (end > first) draw(tileAt(first, y, end - first));
}

void Mosaic::draw(const Area& place) {
    const auto& pieces = rows_[std::size_t(place.y / tile)].pieces;
    std::size_t lowest = pieces.size();
    while (lowest > 0 && !hidesAll(pieces_[pieces[lowest - 1]], place)) lowest--;
    if (lowest > 0)
        lowest--;
    else
        blacken(place);
    for (std::size_t i = lowest; i < pieces.size(); i++) add(pieces_[pieces[i]], place);
}

void Mosaic::drawOnKept(Tile& at, const Area& place) {
    const auto copy = [&place](const Pixels& from, Pixels& to) {
        for (int y = place.y; y < place.y + place.height; y++)
            std::copy_n(from.row(y) + place.x, place.width, to.row(y) + place.x);
    };
    const auto& layers = at.layers;
    if (at.isKept())
        copy(kept_, raster_.pixels);
    else {
        at.kept = at.still();
        at.keptMark = layers[at.kept - 1].mark;
        if (!hidesAll(pieces_[layers[0].piece], place)) blacken(place);
        for (std::size_t i = 0; i < at.kept; i++) add(pieces_[layers[i].piece], place);
        copy(raster_.pixels, kept_);
    }
    for (std::size_t i = at.kept; i < layers.size(); i++) add(pieces_[layers[i].piece], place);
}

bool Mosaic::hidesAll(const Piece& piece, const Area& place) { return piece.isOpaque && holds(piece.seen, place); }

void Mosaic::blacken(const Area& place) {
    for (int y = place.y; y < place.y + place.height; y++)
        std::fill_n(raster_.pixels.row(y) + place.x, place.width, 0xFF000000);
}

void Mosaic::add(const Piece& piece, const Area& place) {
    const Area seen = common(piece.seen, place);
    if (seen.width && seen.height) raster_.add(piece.quad, {seen, piece.clip.round, piece.clip.corners});
}

}
