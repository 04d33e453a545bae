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
      tiles_{(size.x + tile - 1) / tile, (size.y + tile - 1) / tile},
      rows_(std::size_t(tiles_.y)),
      marks_(std::size_t(tiles_.x) * std::size_t(tiles_.y)),
      last_(marks_.size()) {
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
            const auto at = std::size_t(y * tiles_.x + x);
            if (isNew) last_[at] = 0;
            std::uint64_t& all = marks_[at];
            if (pieces_.back().isOpaque && holds(seen, tileAt(x, y))) all = 0;
            all = stirred(all, mark);
        }
    }
}

Area Mosaic::tileAt(int x, int y, int count) const {
    return common({x * tile, y * tile, count * tile, tile}, {0, 0, size.x, size.y});
}

const std::vector<Area>& Mosaic::finish() {
    changed_.clear();
    for (int y = 0; y < tiles_.y; y++)
        for (int x = 0, from = -1; x <= tiles_.x; x++) {
            const auto at = std::size_t(y * tiles_.x + x);
            const bool differs = x < tiles_.x && (marks_[at] != last_[at] || isNew_);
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
    std::swap(marks_, last_);
    std::ranges::fill(marks_, 0);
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
    for (std::size_t i; (i = next_++) < changed_.size();) draw(changed_[i]);
}

void Mosaic::draw(const Area& place) {
    const auto& pieces = rows_[std::size_t(place.y / tile)].pieces;
    std::size_t lowest = pieces.size();
    const auto hidesAll = [&](const Piece& piece) { return piece.isOpaque && holds(piece.seen, place); };
    while (lowest > 0 && !hidesAll(pieces_[pieces[lowest - 1]])) lowest--;
    if (lowest > 0)
        lowest--;
    else
        for (int y = place.y; y < place.y + place.height; y++)
            std::fill_n(raster_.pixels.row(y) + place.x, place.width, 0xFF000000);
    for (std::size_t i = lowest; i < pieces.size(); i++) {
        const Piece& piece = pieces_[pieces[i]];
        const Area seen = common(piece.seen, place);
        if (seen.width && seen.height) raster_.add(piece.quad, {seen, piece.clip.round, piece.clip.corners});
    }
}

}
