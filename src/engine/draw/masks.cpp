#include "engine/draw/masks.h"

#include <algorithm>
#include <cmath>

namespace eng {

const Mask& Masks::of(MaskShape s) {
    Mask& mask = made_[s];
    if (atlas_.has(mask.patch)) return mask;

    const Atlas::Making making(atlas_);
    mask.isPlain = !s.radius && !s.line && !s.blur;
    mask.out = s.blur;
    mask.in = std::max({s.radius, s.line, 1}) + s.blur;
    const int side = 2 * (mask.out + mask.in) + 1;
    const float middle = float(side) / 2, half = middle - float(s.blur), radius = float(s.radius + s.blur);
    // Nearer to the middle of a corner than this, all pixels are alike: most of them, where it is large.
    const float alike = std::max(radius - std::max(float(s.blur), .5f) - float(s.line), 0.f);
    const std::uint32_t within = s.line && !s.blur ? 0 : 0xFFFFFFFF;
    Pixels p({side + 2, side + 2});  // the clear pixel makes turned sides smooth
    for (int y = 0; y <= side / 2; y++)
        for (int x = 0; x <= side / 2; x++) {
            // How far outside the box this pixel lies; inside it is below zero.
            const float dx = std::abs(float(x) + .5f - middle) - half + radius,
                        dy = std::abs(float(y) + .5f - middle) - half + radius;
            const Vec2 off{std::max(dx, 0.f), std::max(dy, 0.f)};
            if (off.x * off.x + off.y * off.y < alike * alike) {
                p.row(y + 1)[x + 1] = within;
                continue;
            }
            const float outside = off.length() + std::min(std::max(dx, dy), 0.f) - radius;
            float cover = std::clamp(.5f - outside, 0.f, 1.f);
            if (s.line) cover -= std::clamp(.5f - outside - float(s.line), 0.f, 1.f);
            if (s.blur) {
                const float t = std::clamp(.5f - outside / float(2 * s.blur), 0.f, 1.f);
                cover = t * t * (3 - 2 * t);
            }
            p.row(y + 1)[x + 1] = std::uint32_t(cover * 255 + .5f) * 0x01010101;
        }
    for (int y = 0; y <= side / 2; y++) {  // the other corners are the same, turned
        std::uint32_t* const row = p.row(y + 1) + 1;
        std::reverse_copy(row, row + side / 2, row + side / 2 + 1);
        std::copy_n(row, side, p.row(side - y) + 1);
    }
    mask.patch = atlas_.add(p);
    return mask;
}

}
