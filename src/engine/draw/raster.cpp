#include "engine/draw/raster.h"

#include <cmath>
#include <cstring>

namespace eng {
namespace {

// Two pixels are worked on at once, each channel in 16 bits. The compiler turns this into the vector instructions of
// whatever processor it builds for.
typedef std::uint8_t Bytes __attribute__((vector_size(8)));
typedef std::uint16_t Pair __attribute__((vector_size(16)));

Pair load(const std::uint32_t* two) {
    Bytes b;
    std::memcpy(&b, two, 8);
    return __builtin_convertvector(b, Pair);
}

Pair both(std::uint32_t colour) {
    const std::uint32_t two[]{colour, colour};
    return load(two);
}

void store(std::uint32_t* two, Pair p) {
    const Bytes b = __builtin_convertvector(__builtin_elementwise_min(p, Pair{} + 255), Bytes);
    std::memcpy(two, &b, 8);
}

// 0..255 as a factor of 0..256, so that full stays full.
Pair factor(Pair p) { return p + (p >> 7); }

Pair over(Pair colour, Pair below) {
    const Pair alpha = __builtin_shufflevector(colour, colour, 3, 3, 3, 3, 7, 7, 7, 7);
    return colour + (below * (256 - factor(alpha)) >> 8);
}

std::uint32_t mixed(std::uint32_t a, std::uint32_t b, float part) {
    const auto share = std::uint16_t(std::clamp(part, 0.f, 1.f) * 256);
    std::uint32_t two[2];
    store(two, (both(a) * std::uint16_t(256 - share) + both(b) * share) >> 8);
    return two[0];
}

// A colour to multiply with, and how much of the result is added once more as light.
struct Ink {
    Ink(std::uint32_t colour, std::uint8_t light)
        : tint(factor(both(colour))), light(factor(both(light * 0x010101u))) {}
    Pair operator()(Pair c) const {
        c = c * tint >> 8;
        return c + (c * light >> 8);
    }
    Pair tint, light;
};

// Calls two(out, x, other) for every two pixels, and once more for a last one alone; other is the place of the second
// one, so then it is x itself.
template <class Two> void byTwo(std::uint32_t* out, int count, Two two) {
    int x = 0;
    for (; x + 1 < count; x += 2) two(out + x, x, x + 1);
    if (x == count) return;
    std::uint32_t last[]{out[x], 0};
    two(last, x, x);
    out[x] = last[0];
}

void fill(std::uint32_t* out, int count, std::uint32_t colour) {
    if (colour >> 24 == 255)
        std::fill_n(out, count, colour);
    else
        byTwo(out, count, [c = both(colour)](std::uint32_t* to, int, int) { store(to, over(c, load(to))); });
}

void copy(std::uint32_t* out, int count, const std::uint32_t* from, Ink ink) {
    byTwo(out, count, [=](std::uint32_t* to, int x, int) {  // beyond the last one lies the sheet's border
        if (from[x] | from[x + 1]) store(to, over(ink(load(from + x)), load(to)));
    });
}

// u and v run over the sheet in 1/65536 pixels.
struct Way {
    std::int32_t u, v, du, dv;
};

// The two pixels at this place of the sheet and at its right, and whether there is anything.
struct Texels {
    Texels(const Sheet& sheet, std::int32_t u, std::int32_t v)
        : upper(sheet.row(v >> 16) + (u >> 16)), lower(upper + sheet.size.x) {}
    bool isEmpty() const {
        std::uint64_t a, b;
        std::memcpy(&a, upper, 8), std::memcpy(&b, lower, 8);
        return (a | b) == 0;
    }
    // Mixed with those below them: left and right half still side by side.
    Pair at(std::int32_t v) const {
        const auto y = std::uint16_t(v >> 8 & 255);
        return (load(upper) * std::uint16_t(256 - y) + load(lower) * y) >> 8;
    }
    const std::uint32_t *upper, *lower;
};

Pair rows(const Sheet& sheet, std::int32_t u, std::int32_t v) { return Texels(sheet, u, v).at(v); }

template <bool isInked> void stretch(std::uint32_t* out, int count, const Sheet& sheet, Way w, Ink ink) {
    byTwo(out, count, [&](std::uint32_t* to, int first, int second) {
        const int ua = w.u + first * w.du, ub = w.u + second * w.du;
        const int va = w.v + first * w.dv, vb = w.v + second * w.dv;
        const Texels one(sheet, ua, va), other(sheet, ub, vb);
        if (one.isEmpty() && other.isEmpty()) return;  // most of what lies around a figure
        const Pair a = one.at(va), b = other.at(vb);
        const auto ax = std::uint16_t(ua >> 8 & 255), bx = std::uint16_t(ub >> 8 & 255);
        const Pair left = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
        const Pair right = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
        const Pair x{ax, ax, ax, ax, bx, bx, bx, bx};
        const Pair mixed = (left * (256 - x) + right * x) >> 8;
        store(to, over(isInked ? ink(mixed) : mixed, load(to)));
    });
}

// Narrows from..to to the x for which 0 <= start + step * x < 1.
void within(float start, float step, float& from, float& to) {
    if (std::abs(step) < 1e-7f) {
        if (start < 0 || start >= 1) to = from - 1;
        return;
    }
    float a = -start / step, b = (1 - start) / step;
    if (a > b) std::swap(a, b);
    from = std::max(from, a), to = std::min(to, b);
}

// What round corners leave of a row of pixels.
struct RoundRow {
    int first{}, left{}, right{}, last{};  // partly covered, wholly, partly again

    RoundRow(const Opening& clip, int y) {
        const Area& r = clip.round;
        radius = clip.corners;
        from = float(r.x) + radius, to = float(r.x + r.width) - radius;
        const float middle = float(y) + .5f, top = float(r.y) + radius, bottom = float(r.y + r.height) - radius;
        away = std::max({top - middle, middle - bottom, 0.f});
        const auto half = [&](float reach) { return std::sqrt(std::max(reach * reach - away * away, 0.f)); };
        const float inner = half(radius - .5f), outer = half(radius + .5f);
        first = int(std::floor(from - outer)), last = int(std::ceil(to + outer));
        left = int(std::ceil(from - inner - .5f)), right = int(std::floor(to + inner + .5f));
        if (away > radius - .5f) left = right = last;
    }
    float cover(int x) const {
        const float middle = float(x) + .5f, aside = std::max({from - middle, middle - to, 0.f});
        return std::clamp(radius + .5f - std::hypot(aside, away), 0.f, 1.f);
    }

private:
    float radius{}, from{}, to{}, away{};
};

}

void Raster::add(const Quad& q, const Opening& clip) {
    const float area = q.right.x * q.down.y - q.right.y * q.down.x;
    if (std::abs(area) < 1e-4f) return;

    // Parts of a box may meet in the very middle of a pixel. One of them must draw it, however their numbers are
    // rounded.
    constexpr float middle = .5f + 1e-3f;
    const Area& open = clip.area;
    const float low = q.at.y + std::min(0.f, q.right.y) + std::min(0.f, q.down.y);
    const float high = q.at.y + std::max(0.f, q.right.y) + std::max(0.f, q.down.y);
    const int first = int(std::clamp(std::ceil(low - middle), float(open.y), float(open.y + open.height)));
    const int last = int(std::clamp(std::ceil(high - middle), float(open.y), float(open.y + open.height)));

    // Shares of the way right (s) and down (t) change evenly from pixel to pixel.
    const float sx = q.down.y / area, sy = -q.down.x / area, tx = -q.right.y / area, ty = q.right.x / area;
    const bool upright = tx == 0 && sy == 0;
    const bool sameSize = upright && q.right.x == q.from.width && q.down.y == q.from.height &&
                          q.at.x == std::floor(q.at.x) && q.at.y == std::floor(q.at.y);

    // The middle of a box is one pixel of the sheet drawn large. On its upper and lower side each row has one colour,
    // and on the other sides all rows are the same.
    const bool plain = q.from.width == 0 && q.from.height == 0;
    const bool evenRows = upright && q.from.width == 0;
    const bool sameRows = upright && q.from.height == 0 && q.right.x == q.from.width && q.at.x == std::floor(q.at.x);
    const Pair pixel = both(q.sheet->row(int(q.from.y))[int(q.from.x)]);

    // Where the colour changes along a row, every stretch of a few pixels has its own.
    const float change = q.top == q.bottom ? 0 : q.sideways ? sx : tx;
    const int stretchOfOneColour = change == 0 ? size.x : std::clamp(int(.01f / std::abs(change)), 2, 64);

    const auto draw = [&](int y, int x, int count, float cover) {
        const Vec2 centre{float(x) + .5f - q.at.x, float(y) + .5f - q.at.y};
        // A thin picture may miss this middle by a hair, and that is many of its own pixels.
        const float s = std::clamp(centre.x * sx + centre.y * sy, 0.f, 1.f),
                    t = std::clamp(centre.x * tx + centre.y * ty, 0.f, 1.f);
        const float u = q.from.x + s * q.from.width - .5f, v = q.from.y + t * q.from.height - .5f;
        const Way way{std::int32_t(u * 65536), std::int32_t(v * 65536), std::int32_t(sx * q.from.width * 65536),
                      std::int32_t(tx * q.from.height * 65536)};
        for (int done = 0, n = 0; done < count; done += n) {
            const int into = change == 0 ? 0 : (x + done) % stretchOfOneColour;  // wherever the row begins
            n = std::min(stretchOfOneColour - into, count - done);
            std::uint32_t c =
                q.top == q.bottom ? q.top : mixed(q.top, q.bottom, (q.sideways ? s : t) + change * float(done - into));
            if (cover < 1) c = mixed(0, c, cover);
            std::uint32_t* out = pixels.row(y) + x + done;
            if (sameSize || (sameRows && !plain)) {
                const int left = int(q.from.x) + x + done - int(q.at.x);
                copy(out, n, q.sheet->row(int(q.from.y) + (sameSize ? y - int(q.at.y) : 0)) + left, {c, q.light});
            } else if (plain || evenRows) {
                std::uint32_t two[2];
                store(two, Ink(c, q.light)(plain ? pixel : rows(*q.sheet, int(q.from.x) << 16, way.v)));
                fill(out, n, two[0]);
            } else {
                const Way from{way.u + way.du * done, way.v + way.dv * done, way.du, way.dv};
                const bool isInked = c != 0xFFFFFFFF || q.light;
                (isInked ? stretch<true> : stretch<false>)(out, n, *q.sheet, from, {c, q.light});
            }
        }
    };

    for (int y = first; y < last; y++) {
        const Vec2 centre{middle - q.at.x, float(y) + middle - q.at.y};
        float from = float(open.x), to = float(open.x + open.width);
        within(centre.x * sx + centre.y * sy, sx, from, to);
        within(centre.x * tx + centre.y * ty, tx, from, to);
        const int x = int(std::ceil(from)), end = int(std::ceil(to));
        if (x >= end) continue;
        if (clip.corners <= 0) {
            draw(y, x, end - x, 1);
            continue;
        }
        // Round corners cut the row: whole pixels in its middle, a few covered ones at its ends.
        const RoundRow row(clip, y);
        const int whole = std::clamp(row.left, x, end), right = std::clamp(row.right, whole, end);
        const auto edge = [&](int i) {
            if (const float cover = row.cover(i); cover > 0) draw(y, i, 1, cover);
        };
        for (int i = std::max(x, row.first); i < whole; i++) edge(i);
        if (right > whole) draw(y, whole, right - whole, 1);
        for (int i = right; i < std::min(end, row.last); i++) edge(i);
    }
}

}
