#pragma once

#include "engine/draw/raster.h"

#include <array>
#include <functional>
#include <span>

namespace eng {

// A corner of a polygon on its way to a graphics processor, which knows only upright clips.
struct Corner {
    Vec2 at, from;                  // on the screen, and on the sheet
    std::array<float, 4> colour{};  // multiplied by its alpha
};

// Whether round corners cut something off this quad.
bool meetsCorners(const Quad&, const Opening&);

// Cuts a convex polygon along the round corners of a clip and gives its parts, convex again; those at the rim fade out
// over one pixel.
void cutRound(std::vector<Corner> polygon, const Opening&, const std::function<void(std::span<const Corner>)>& give);

}
