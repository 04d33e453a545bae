#include "engine/draw/pixels.h"

#include <bit>
#include <cmath>
#include <numbers>
#include <SDL.h>

namespace eng {

Area common(const Area& a, const Area& b) {
    const int x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0, std::min(a.x + a.width, b.x + b.width) - x),
            std::max(0, std::min(a.y + a.height, b.y + b.height) - y)};
}

std::uint32_t multiplied(std::uint32_t c) {
    const std::uint32_t a = c >> 24;
    if (a == 255) return c;
    const auto part = [&](int shift) { return (((c >> shift & 255) * a + 127) / 255) << shift; };
    return a << 24 | part(16) | part(8) | part(0);
}

std::uint32_t straightened(std::uint32_t c) {
    const std::uint32_t a = c >> 24;
    if (a == 255 || a == 0) return a ? c : 0;
    const auto part = [&](int shift) { return std::min(255u, ((c >> shift & 255) * 255 + a / 2) / a) << shift; };
    return a << 24 | part(16) | part(8) | part(0);
}

Pixels Pixels::from(SDL_Surface* surface, bool isMultiplied) {
    if (!surface) return {};
    SDL_Surface* argb = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_ARGB8888, 0);
    SDL_FreeSurface(surface);
    if (!argb) return {};
    Pixels result({argb->w, argb->h});
    for (int y = 0; y < argb->h; y++) {
        const auto* source =
            reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(argb->pixels) + y * argb->pitch);
        std::transform(source, source + argb->w, result.row(y),
                       [=](std::uint32_t c) { return isMultiplied ? c : multiplied(c); });
    }
    SDL_FreeSurface(argb);
    return result;
}

namespace {

// How much a neighbour counts by its distance. Lanczos' kernel keeps edges sharp where a mean would blur them.
using Kernel = float (*)(float);
constexpr float lobes = 3;  // beyond them a neighbour counts nothing
float lanczos(float x) {
    constexpr float pi = std::numbers::pi_v<float>;
    if (x == 0) return 1;
    if (std::abs(x) >= lobes) return 0;
    return lobes * std::sin(pi * x) * std::sin(pi * x / lobes) / (pi * pi * x * x);
}
// Leaves soft edges, but no echo of them beside.
float mitchell(float x) {
    x = std::abs(x);
    if (x < 1) return ((7 * x - 12) * x * x + 16 / 3.f) / 6;
    return x < 2 ? (((-7 / 3.f * x + 12) * x - 20) * x + 32 / 3.f) / 6 : 0;
}

struct Taps {
    int first{};
    std::vector<float> weights;
};

std::vector<Taps> taps(int from, int to, Kernel kernel) {
    std::vector<Taps> all(to);
    const float step = float(from) / float(to), width = std::max(1.f, step);
    for (int i = 0; i < to; i++) {
        const float centre = (float(i) + .5f) * step - .5f;
        const int first = int(std::ceil(centre - lobes * width)), last = int(std::floor(centre + lobes * width));
        all[i].first = first;
        float sum = 0;
        for (int k = first; k <= last; k++) sum += all[i].weights.emplace_back(kernel((float(k) - centre) / width));
        for (float& w : all[i].weights) w /= sum;
    }
    return all;
}

// The four channels of a pixel are worked on at once.
typedef float Four __attribute__((vector_size(16)));
typedef std::uint8_t Bytes __attribute__((vector_size(4)));

// Only the rows that count for the next one of the result are kept, and the outermost pixels stand as often beside each
// row as they are asked for: fresh memory and checks would cost more than the sums.
Pixels resized(const Pixels& from, Int2 to, Kernel kernel) {
    const Int2 size = from.size;
    if (size.x <= 0 || size.y <= 0 || to.x <= 0 || to.y <= 0) return Pixels(to);
    const auto columns = taps(size.x, to.x, kernel), rows = taps(size.y, to.y, kernel);
    const int before = std::max(0, -columns.front().first),
              after = std::max(0, columns.back().first + int(columns.back().weights.size()) - size.x);
    std::size_t rowsKept = 0;
    for (auto& row : rows) rowsKept = std::max(rowsKept, row.weights.size());
    Paged<Four> kept(rowsKept * std::size_t(to.x)), line(std::size_t(before + size.x + after));
    const auto narrow = [&](int y) { return &kept[std::size_t(y) % rowsKept * std::size_t(to.x)]; };
    const auto makeNarrow = [&](int y) {
        Four* const begin = &line[std::size_t(before)];
        for (int x = 0; x < size.x; x++) begin[x] = __builtin_convertvector(std::bit_cast<Bytes>(from.row(y)[x]), Four);
        std::fill_n(line.begin(), before, begin[0]);
        std::fill_n(begin + size.x, after, begin[size.x - 1]);
        Four* out = narrow(y);
        for (int x = 0; x < to.x; x++) {
            const Four* near = begin + columns[x].first;
            Four sum{};
            for (float weight : columns[x].weights) sum += weight * *near++;
            out[x] = sum;
        }
    };
    Pixels result(to);
    Paged<Four> sums(to.x);
    for (int y = 0, made = 0; y < to.y; y++) {
        std::ranges::fill(sums, Four{});
        int near = rows[y].first;
        while (made < std::min(near + int(rows[y].weights.size()), size.y)) makeNarrow(made++);
        for (float weight : rows[y].weights) {
            const Four* above = narrow(std::clamp(near++, 0, size.y - 1));
            for (int x = 0; x < to.x; x++) sums[x] += weight * above[x];
        }
        for (int x = 0; x < to.x; x++) {
            const float alpha = std::clamp(sums[x][3], 0.f, 255.f);
            const Four most{alpha, alpha, alpha, alpha};
            const Four whole = __builtin_elementwise_min(__builtin_elementwise_max(sums[x], Four{}), most) + .5f;
            result.row(y)[x] = std::bit_cast<std::uint32_t>(__builtin_convertvector(whole, Bytes));
        }
    }
    return result;
}

}

Pixels Pixels::scaled(Int2 to) const { return to.x == size.x && to.y == size.y ? *this : resized(*this, to, lanczos); }

namespace {

// How much a picture changes at each pixel, 0..1, softened so that it rises towards the middle of every edge.
Paged<float> edgesOf(const Pixels& p) {
    constexpr float full = 40;  // a change over two pixels that counts as an edge, of 255
    const auto [width, height] = p.size;
    Paged<float> edges(p.argb.size()), next(edges.size());
    for (int y = 0; y < height; y++) {
        const std::uint32_t *above = p.row(std::max(y - 1, 0)), *here = p.row(y),
                            *below = p.row(std::min(y + 1, height - 1));
        for (int x = 0; x < width; x++) {
            const std::uint32_t left = here[std::max(x - 1, 0)], right = here[std::min(x + 1, width - 1)];
            int sum = 0;
            for (int shift = 0; shift < 32; shift += 8) {
                const int across = int(right >> shift & 255) - int(left >> shift & 255),
                          down = int(below[x] >> shift & 255) - int(above[x] >> shift & 255);
                sum += across * across + down * down;
            }
            edges[std::size_t(y) * width + x] = std::min(std::sqrt(float(sum)) / full, 1.f);
        }
    }
    // Each round takes the mean of five in both directions.
    const auto mean = [](Paged<float>& to, const Paged<float>& from, std::ptrdiff_t step) {
        const auto last = std::ptrdiff_t(from.size()) - 2 * step;
        for (std::ptrdiff_t i = 2 * step; i < last; i++)
            to[i] = (from[i - 2 * step] + from[i - step] + from[i] + from[i + step] + from[i + 2 * step]) * .2f;
    };
    for (int round = 0; round < 2; round++) mean(next, edges, 1), mean(edges, next, width);
    return edges;
}

// The colour between four pixels.
std::uint32_t between(const Pixels& p, float x, float y) {
    const int left = int(x), top = int(y);
    const std::uint32_t across = std::uint32_t((x - float(left)) * 256), down = std::uint32_t((y - float(top)) * 256);
    const std::uint32_t *upper = p.row(top) + left, *lower = p.row(top + 1) + left;
    std::uint32_t c = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const auto part = [shift](std::uint32_t colour) { return colour >> shift & 255; };
        const std::uint32_t a = part(upper[0]) * (256 - across) + part(upper[1]) * across,
                            b = part(lower[0]) * (256 - across) + part(lower[1]) * across;
        c |= (a * (256 - down) + b * down + (1 << 15)) >> 16 << shift;
    }
    return c;
}

}

// Every pixel near an edge takes its colour from a little further away from it. So the soft band between two colours
// becomes narrow, without the halos that a stronger contrast would leave.
Pixels Pixels::sharpened(int longer) const {
    const Pixels whole = framed({0, 0, size.x, size.y});
    const float scale = float(longer) / float(std::max(whole.size.x, whole.size.y));
    const int width = int(std::lround(float(whole.size.x) * scale)),
              height = int(std::lround(float(whole.size.y) * scale));
    const float reach = float(longer) / 48;
    Pixels result = resized(whole, {width, height}, mitchell);
    for (int round = 0; round < 2; round++) {
        const Paged<float> edges = edgesOf(result);
        const Pixels before = result;
        for (int y = 1; y < height - 1; y++)
            for (int x = 1; x < width - 1; x++) {
                const float* edge = &edges[std::size_t(y) * width + x];
                const float aside = (edge[1] - edge[-1]) * reach, down = (edge[width] - edge[-width]) * reach;
                if (std::abs(aside) + std::abs(down) < .05f) continue;
                result.row(y)[x] = between(before, std::clamp(float(x) - aside, 0.f, float(width) - 1.01f),
                                           std::clamp(float(y) - down, 0.f, float(height) - 1.01f));
            }
    }
    return result;
}

Pixels Pixels::part(Area a) const {
    Pixels result({a.width, a.height});
    for (int y = 0; y < a.height; y++) std::copy_n(row(a.y + y) + a.x, a.width, result.row(y));
    return result;
}

Pixels Pixels::framed(Area a) const {
    Pixels result({a.width + 2, a.height + 2});
    for (int y = 0; y < a.height; y++) std::copy_n(row(a.y + y) + a.x, a.width, result.row(y + 1) + 1);
    return result;
}

static void raise(std::uint8_t* __restrict to, const std::uint8_t* __restrict from, int count, std::uint16_t share) {
    for (int i = 0; i < count; i++) to[i] = std::max(to[i], std::uint8_t(std::uint16_t(from[i] * share) >> 8));
}

Pixels Pixels::contoured(float width, std::uint32_t argb) const {
    constexpr std::uint16_t whole = 256;
    const int reach = int(std::ceil(width)) + 1;
    const Int2 wide{size.x + 2 * reach, size.y + 2 * reach};
    // Of the contour that a pixel makes around itself: its edge is soft.
    std::vector<std::vector<std::uint16_t>> shares(std::size_t(reach) + 1);
    for (int dy = 0; dy <= reach; dy++)
        for (int dx = 0; dx <= reach; dx++) {
            const float part = std::clamp(width + .5f - std::hypot(float(dx), float(dy)), 0.f, 1.f);
            shares[std::size_t(dy)].push_back(std::uint16_t(part * whole));
        }

    Paged<std::uint8_t> line(std::size_t(wide.x) * std::size_t(wide.y));
    std::vector<std::uint8_t> alpha(std::size_t(wide.x)), spread, before;
    for (int y = 0; y < size.y; y++) {
        for (int x = 0; x < size.x; x++) alpha[std::size_t(reach + x)] = std::uint8_t(row(y)[x] >> 24);
        // The nearer another row, the further this one spreads in it.
        spread = alpha;
        int covered = -1;  // pixels to both sides
        for (int dy = reach; dy >= 0; dy--) {
            const auto& share = shares[std::size_t(dy)];
            while (share[std::size_t(covered + 1)] == whole) {
                if (++covered == 0) continue;
                before = spread;
                raise(&spread[1], &before[0], wide.x - 1, whole);
                raise(&spread[0], &before[1], wide.x - 1, whole);
            }
            for (int side = dy ? -1 : 1; side <= 1; side += 2) {
                std::uint8_t* to = &line[std::size_t(y + reach + side * dy) * std::size_t(wide.x)];
                if (covered >= 0) raise(to, spread.data(), wide.x, whole);
                for (int dx = covered + 1; dx <= reach && share[std::size_t(dx)]; dx++)
                    for (const int shift : {dx, -dx})
                        raise(to + reach + shift, &alpha[std::size_t(reach)], size.x, share[std::size_t(dx)]);
            }
        }
    }
    Pixels result(wide);
    for (std::size_t i = 0; i < line.size(); i++) {
        const std::uint32_t c = argb & 0xFFFFFF;
        result.argb[i] = multiplied(std::uint32_t(line[i]) << 24 | c);
    }
    for (int y = 0; y < size.y; y++) {
        std::uint32_t* to = result.row(y + reach) + reach;
        for (int x = 0; x < size.x; x++) {
            const std::uint32_t over = row(y)[x], left = 255 - (over >> 24), under = to[x];
            const auto part = [&](int shift) {
                return std::min(255u, (over >> shift & 255) + (under >> shift & 255) * left / 255) << shift;
            };
            to[x] = part(24) | part(16) | part(8) | part(0);
        }
    }
    return result;
}

Pixels Pixels::grey() const {
    Pixels result = *this;
    for (auto& c : result.argb) {
        const std::uint32_t light = ((c >> 16 & 255) * 77 + (c >> 8 & 255) * 150 + (c & 255) * 29) >> 8;
        c = (c & 0xFF000000) | light * 0x010101;
    }
    return result;
}

Pixels Pixels::white() const {
    Pixels result = *this;
    for (auto& c : result.argb) c = (c >> 24) * 0x01010101;
    return result;
}

Area inked(const Pixels& p) {
    int left = p.size.x, right = 0, top = p.size.y, bottom = 0;
    for (int y = 0; y < p.size.y; y++)
        for (int x = 0; x < p.size.x; x++)
            if (p.row(y)[x]) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = y + 1;
            }
    return right > left ? Area{left, top, right - left, bottom - top} : Area{};
}

}
