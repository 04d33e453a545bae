#include "engine/draw/quad.h"

#include <bit>
#include <cmath>

namespace eng {

Area seenOf(const Quad& q, const Opening& clip) {
    const auto low = [](float at, float a, float b) {
        return int(std::floor(at + std::min(a, 0.f) + std::min(b, 0.f)));
    };
    const auto high = [](float at, float a, float b) {
        return int(std::ceil(at + std::max(a, 0.f) + std::max(b, 0.f)));
    };
    const int x = low(q.at.x, q.right.x, q.down.x), y = low(q.at.y, q.right.y, q.down.y);
    const Area whole{x, y, high(q.at.x, q.right.x, q.down.x) - x, high(q.at.y, q.right.y, q.down.y) - y};
    return common(whole, clip.area);
}

bool holds(const Area& outer, const Area& inner) { return common(outer, inner) == inner; }

bool isOpaque(const Quad& q, const Opening& clip) {
    return !q.from.width && !q.from.height && !q.right.y && !q.down.x && clip.corners <= 0 &&
           (q.top & q.bottom) >> 24 == 255 && q.sheet->row(int(q.from.y))[int(q.from.x)] >> 24 == 255 &&
           q.at.x == std::floor(q.at.x) && q.at.y == std::floor(q.at.y);
}

std::uint64_t stirred(std::uint64_t mark, std::uint64_t word) {
    mark = (mark ^ word) * 0x9E3779B97F4A7C15;
    return mark ^ mark >> 29;
}

std::uint64_t markOf(const Quad& q, const Opening& clip) {
    std::uint64_t mark = std::bit_cast<std::uintptr_t>(q.sheet);
    const auto two = [&mark](auto a, auto b) {
        mark = stirred(mark, std::uint64_t(std::bit_cast<std::uint32_t>(a)) << 32 | std::bit_cast<std::uint32_t>(b));
    };
    two(q.at.x, q.at.y), two(q.right.x, q.right.y), two(q.down.x, q.down.y);
    two(q.from.x, q.from.y), two(q.from.width, q.from.height);
    two(q.top, q.bottom), two(int(q.sideways), int(q.light));
    two(clip.area.x, clip.area.y), two(clip.area.width, clip.area.height);
    if (clip.corners > 0) {
        two(clip.round.x, clip.round.y), two(clip.round.width, clip.round.height);
        two(clip.corners, 0);
    }
    return mark;
}

bool isFresh(const Quad& q) {
    const Area from{int(q.from.x), int(q.from.y), int(q.from.width) + 1, int(q.from.height) + 1};
    const Area fresh = common(from, q.sheet->changed);
    return fresh.width && fresh.height;
}

}
