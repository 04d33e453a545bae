#include "engine/draw/draw.h"
#include "engine/draw/paint.h"

#include <bit>

namespace eng {

// Layer, order and z in one number: what is greater is drawn later, so it lies in front.
std::uint64_t Canvas::place(Sort sort, float z) {
    // Floats keep their order as whole numbers once the negative ones are turned round.
    const auto bits = std::bit_cast<std::uint32_t>(0.f - z);
    const std::uint32_t near = bits >> 31 ? ~bits : bits | 1u << 31;
    const auto order = static_cast<std::uint16_t>(std::clamp(sort.order, -32768, 32767) + 32768);
    return std::uint64_t{static_cast<std::uint16_t>(sort.layer)} << 48 | std::uint64_t{order} << 32 | near;
}

void Canvas::add(Key key, Item::Kind kind, std::size_t first, std::size_t count, const Drawable* thing) {
    key.number = nextNumber();  // of two in the same place the newer one is in front
    if (!key.group) key.group = key.number;
    items_.push_back({key, kind, static_cast<std::uint32_t>(first), static_cast<std::uint32_t>(count), thing});
}

void Canvas::pictures(Sort sort, std::span<const Blit> blits) {
    const std::size_t first = blits_.size();
    blits_.insert(blits_.end(), blits.begin(), blits.end());
    // What shares one z needs no sorting.
    for (std::size_t i = 0, end = 0; i < blits.size(); i = end) {
        for (end = i + 1; end < blits.size() && blits[end].z == blits[i].z;) end++;
        add({.place = place(sort, blits[i].z)}, Item::Pictures, first + i, end - i);
    }
}

void Canvas::texts(Sort sort, std::span<const Print> prints) {
    for (const Print& print : prints) {
        add({.place = place(sort, print.z)}, Item::Text, prints_.size());
        prints_.push_back({print, letters_.size()});
        letters_ += print.text;
    }
}

void Canvas::line(Vec2 from, Vec2 to, Colour colour, float width) {
    add({.place = ~std::uint64_t{}}, Item::Stroke, lines_.size());
    lines_.push_back({from, to, colour, width});
}

void Canvas::clear() {
    items_.clear();
    blits_.clear();
    prints_.clear();
    lines_.clear();
    letters_.clear();
}

void Canvas::draw(const Item& item, Painter& painter, const Transform& world) const {
    const auto stand = [&](Vec2 at, float turn) { painter.state.transform = standing({at, {1, 1}, turn}, world); };
    switch (item.kind) {
    case Item::Thing: item.thing->draw(painter, world); break;
    case Item::Pictures:
        for (const Blit& blit : std::span(blits_).subspan(item.first, item.count)) {
            if (!blit.picture) continue;
            stand(blit.at, blit.turn);
            painter.picture(*blit.picture, placeOf(*blit.picture, blit.size), {blit.colour, blit.flash, blit.glow});
        }
        break;
    case Item::Text: {
        const auto& [print, from] = prints_[item.first];
        const TextStyle style{.font = print.font,
                              .size = print.height,
                              .colour = print.colour,
                              .bottom = print.bottom,
                              .outline = print.outline,
                              .outlineWidth = print.outlineWidth};
        stand(print.at, print.turn);
        drawCentred(painter, std::string_view(letters_).substr(from, print.text.size()), style);
        break;
    }
    case Item::Stroke:
        const Drawn& line = lines_[item.first];
        painter.state.transform = {};
        painter.line(world(line.from), world(line.to), line.width * world.scale(), line.colour);
        break;
    }
}

}
