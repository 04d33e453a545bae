#include "engine/paint/raster.h"

#include <cmath>
#include <cstring>

namespace eng {
namespace {

// The compiler turns these into the vector instructions of whatever processor it builds for.
typedef std::uint8_t Bytes4 __attribute__((vector_size(4)));
typedef std::uint8_t Bytes8 __attribute__((vector_size(8)));
typedef std::uint16_t Four __attribute__((vector_size(8)));
typedef std::uint16_t Eight __attribute__((vector_size(16)));

Four spread(std::uint32_t c) {
    Bytes4 b;
    std::memcpy(&b, &c, 4);
    return __builtin_convertvector(b, Four);
}

std::uint32_t packed(Four c) {
    const Bytes4 b = __builtin_convertvector(c, Bytes4);
    std::uint32_t result;
    std::memcpy(&result, &b, 4);
    return result;
}

// 0..255 as a factor of 0..256, so that full stays full.
Four factor(std::uint32_t c) {
    const Four f = spread(c);
    return f + (f >> 7);
}

std::uint32_t over(Four colour, std::uint32_t below) {
    const std::uint16_t through = 256 - (colour[3] + (colour[3] >> 7));
    const Four sum = colour + (spread(below) * through >> 8);
    return packed(sum > 255 ? Four{255, 255, 255, 255} : sum);
}

std::uint32_t mixed(std::uint32_t a, std::uint32_t b, float part) {
    const auto share = std::uint16_t(std::clamp(part, 0.f, 1.f) * 256);
    return packed((spread(a) * std::uint16_t(256 - share) + spread(b) * share) >> 8);
}

void fill(std::uint32_t* out, int count, std::uint32_t colour) {
    if (colour >> 24 == 255) {
        std::fill_n(out, count, colour);
        return;
    }
    const Four c = spread(colour);
    for (int i = 0; i < count; i++) out[i] = over(c, out[i]);
}

// u and v run over the sheet in 1/65536 pixels.
struct Way {
    std::int32_t u, v, du, dv;
};

Four sample(const Sheet& sheet, std::int32_t u, std::int32_t v) {
    const std::uint32_t* upper = sheet.argb.get() + std::ptrdiff_t(v >> 16) * sheet.size.x + (u >> 16);
    Bytes8 top, bottom;
    std::memcpy(&top, upper, 8);
    std::memcpy(&bottom, upper + sheet.size.x, 8);
    const auto x = std::uint16_t(u >> 8 & 255), y = std::uint16_t(v >> 8 & 255);
    const Eight rows =
        (__builtin_convertvector(top, Eight) * std::uint16_t(256 - y) + __builtin_convertvector(bottom, Eight) * y) >>
        8;
    const Four left = __builtin_shufflevector(rows, rows, 0, 1, 2, 3),
               right = __builtin_shufflevector(rows, rows, 4, 5, 6, 7);
    return (left * std::uint16_t(256 - x) + right * x) >> 8;
}

void copy(std::uint32_t* out, int count, const std::uint32_t* from, std::uint32_t colour) {
    const Four tint = factor(colour);
    for (int i = 0; i < count; i++)
        if (from[i]) out[i] = over(spread(from[i]) * tint >> 8, out[i]);
}

void stretch(std::uint32_t* out, int count, const Sheet& sheet, Way w, std::uint32_t colour) {
    const Four tint = factor(colour);
    for (int i = 0; i < count; i++, w.u += w.du, w.v += w.dv) {
        const Four c = sample(sheet, w.u, w.v);
        if (c[3]) out[i] = over(c * tint >> 8, out[i]);
    }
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

}

void Raster::add(const Quad& q, const Area& clip) {
    const float area = q.right.x * q.down.y - q.right.y * q.down.x;
    if (std::abs(area) < 1e-4f) return;

    const float low = q.at.y + std::min(0.f, q.right.y) + std::min(0.f, q.down.y);
    const float high = q.at.y + std::max(0.f, q.right.y) + std::max(0.f, q.down.y);
    const int first = int(std::clamp(std::ceil(low - .5f), float(clip.y), float(clip.y + clip.height)));
    const int last = int(std::clamp(std::ceil(high - .5f), float(clip.y), float(clip.y + clip.height)));

    // Shares of the way right (s) and down (t) change evenly from pixel to pixel.
    const float sx = q.down.y / area, sy = -q.down.x / area, tx = -q.right.y / area, ty = q.right.x / area;
    const bool upright = tx == 0 && sy == 0;
    const bool sameSize = upright && q.right.x == q.from.width && q.down.y == q.from.height &&
                          q.at.x == std::floor(q.at.x) && q.at.y == std::floor(q.at.y);

    // The middle of a box is one pixel of the sheet drawn large.
    std::optional<Four> plain;
    if (q.from.width == 0 && q.from.height == 0) plain = spread(q.sheet->row(int(q.from.y))[int(q.from.x)]);

    for (int y = first; y < last; y++) {
        const Vec2 centre{.5f - q.at.x, float(y) + .5f - q.at.y};
        const float s = centre.x * sx + centre.y * sy, t = centre.x * tx + centre.y * ty;
        float from = float(clip.x), to = float(clip.x + clip.width);
        within(s, sx, from, to);
        within(t, tx, from, to);
        const int x = int(std::ceil(from)), count = int(std::ceil(to)) - x;
        if (count <= 0) continue;

        std::uint32_t* out = pixels.row(y) + x;
        const float tHere = t + tx * float(x);
        const auto colour = [&](float at) { return q.top == q.bottom ? q.top : mixed(q.top, q.bottom, at); };
        if (sameSize) {
            copy(out, count, q.sheet->row(int(q.from.y) + y - int(q.at.y)) + int(q.from.x) + x - int(q.at.x),
                 colour(tHere));
            continue;
        }
        const float u = q.from.x + (s + sx * float(x)) * q.from.width - .5f, v = q.from.y + tHere * q.from.height - .5f;
        Way way{std::int32_t(u * 65536), std::int32_t(v * 65536), std::int32_t(sx * q.from.width * 65536),
                std::int32_t(tx * q.from.height * 65536)};
        // A gradient that runs along the row changes slowly: a colour for every eight pixels is smooth.
        const int stretchOfOneColour = upright || q.top == q.bottom ? count : 8;
        for (int done = 0; done < count; done += stretchOfOneColour) {
            const int n = std::min(stretchOfOneColour, count - done);
            const std::uint32_t c = colour(tHere + tx * float(done));
            if (plain)
                fill(out + done, n, packed(*plain * factor(c) >> 8));
            else
                stretch(out + done, n, *q.sheet, {way.u + way.du * done, way.v + way.dv * done, way.du, way.dv}, c);
        }
    }
}

}
