#include "engine/draw/masks.h"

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
    Pixels p({side + 2, side + 2});  // the clear pixel makes turned sides smooth
    const auto mirrored = [side](int at) { return std::min(at, side - 1 - at); };
    for (int y = 0; y <= side / 2; y++)
        for (int x = 0; x <= side / 2; x++) {
            // How far outside the box this pixel lies; inside it is below zero.
            const float dx = std::abs(float(x) + .5f - middle) - half + radius,
                        dy = std::abs(float(y) + .5f - middle) - half + radius;
            const float outside =
                Vec2{std::max(dx, 0.f), std::max(dy, 0.f)}.length() + std::min(std::max(dx, dy), 0.f) - radius;
            float cover = std::clamp(.5f - outside, 0.f, 1.f);
            if (s.line) cover -= std::clamp(.5f - outside - float(s.line), 0.f, 1.f);
            if (s.blur) {
                const float t = std::clamp(.5f - outside / float(2 * s.blur), 0.f, 1.f);
                cover = t * t * (3 - 2 * t);
            }
            p.row(y + 1)[x + 1] = std::uint32_t(cover * 255 + .5f) * 0x01010101;
        }
    for (int y = 0; y < side; y++)  // the other corners are the same, turned
        for (int x = 0; x < side; x++) p.row(y + 1)[x + 1] = p.row(mirrored(y) + 1)[mirrored(x) + 1];
    mask.patch = atlas_.add(p);
    return mask;
}

}
