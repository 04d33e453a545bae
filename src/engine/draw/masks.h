#pragma once

#include "engine/app.h"
#include "engine/draw/atlas.h"

#include <map>

namespace eng {

// The outer shape of a box in pixels: rounded corners, and either all of it, or only a rim, or its soft shadow.
struct MaskShape {
    int radius{}, line{}, blur{};
    auto operator<=>(const MaskShape&) const = default;
};

// A small white box with these corners; out and in tell how far a corner reaches beyond the sides and into them. One
// pixel stands between the corners.
struct Mask {
    PatchPtr patch;  // with a clear pixel all around
    bool isPlain{};  // a single pixel, drawn large
    int out{}, in{};
};

class Masks {
public:
    const Mask& of(MaskShape);

private:
    Atlas& atlas_{ins<Atlas>()};
    std::map<MaskShape, Mask> made_;
};

}
