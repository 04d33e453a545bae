#include "engine/draw/pixels.h"

#include <cmath>
#include <numbers>
#include <SDL.h>

namespace eng {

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

// Lanczos' kernel keeps edges sharp where a mean of neighbours would blur them.
float kernel(float x) {
    constexpr float lobes = 3, pi = std::numbers::pi_v<float>;
    if (x == 0) return 1;
    if (std::abs(x) >= lobes) return 0;
    return lobes * std::sin(pi * x) * std::sin(pi * x / lobes) / (pi * pi * x * x);
}

struct Taps {
    int first{};
    std::vector<float> weights;
};

std::vector<Taps> taps(int from, int to) {
    std::vector<Taps> all(to);
    const float step = float(from) / float(to), width = std::max(1.f, step);
    for (int i = 0; i < to; i++) {
        const float centre = (float(i) + .5f) * step - .5f;
        const int first = int(std::ceil(centre - 3 * width)), last = int(std::floor(centre + 3 * width));
        all[i].first = first;
        float sum = 0;
        for (int k = first; k <= last; k++) sum += all[i].weights.emplace_back(kernel((float(k) - centre) / width));
        for (float& w : all[i].weights) w /= sum;
    }
    return all;
}

}

Pixels Pixels::scaled(Int2 to) const {
    if (to.x == size.x && to.y == size.y) return *this;
    const auto columns = taps(size.x, to.x), rows = taps(size.y, to.y);
    std::vector<std::array<float, 4>> narrow(std::size_t(to.x) * size.y);
    for (int y = 0; y < size.y; y++)
        for (int x = 0; x < to.x; x++) {
            auto& sum = narrow[std::size_t(y) * to.x + x];
            for (std::size_t k = 0; k < columns[x].weights.size(); k++) {
                const int from = std::clamp(columns[x].first + int(k), 0, size.x - 1);
                const std::uint32_t c = row(y)[from];
                for (int i = 0; i < 4; i++) sum[i] += columns[x].weights[k] * float(c >> i * 8 & 255);
            }
        }
    Pixels result(to);
    for (int y = 0; y < to.y; y++)
        for (int x = 0; x < to.x; x++) {
            std::array<float, 4> sum{};
            for (std::size_t k = 0; k < rows[y].weights.size(); k++) {
                const int from = std::clamp(rows[y].first + int(k), 0, size.y - 1);
                for (int i = 0; i < 4; i++) sum[i] += rows[y].weights[k] * narrow[std::size_t(from) * to.x + x][i];
            }
            const float alpha = std::clamp(sum[3], 0.f, 255.f);
            std::uint32_t c = std::uint32_t(alpha + .5f) << 24;
            for (int i = 0; i < 3; i++) c |= std::uint32_t(std::clamp(sum[i], 0.f, alpha) + .5f) << i * 8;
            result.row(y)[x] = c;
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

Pixels Pixels::contoured(float width, std::uint32_t argb) const {
    const int reach = int(std::ceil(width)) + 1;
    const Int2 wide{size.x + 2 * reach, size.y + 2 * reach};
    std::vector<std::uint8_t> line(std::size_t(wide.x) * std::size_t(wide.y));
    for (int dy = -reach; dy <= reach; dy++)
        for (int dx = -reach; dx <= reach; dx++) {
            const float part = std::clamp(width + .5f - std::hypot(float(dx), float(dy)), 0.f, 1.f);
            const auto share = std::uint32_t(part * 256);
            if (!share) continue;
            for (int y = 0; y < size.y; y++) {
                std::uint8_t* to = &line[std::size_t(y + reach + dy) * std::size_t(wide.x) + std::size_t(reach + dx)];
                const std::uint32_t* from = row(y);
                for (int x = 0; x < size.x; x++) to[x] = std::max(to[x], std::uint8_t((from[x] >> 24) * share >> 8));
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
