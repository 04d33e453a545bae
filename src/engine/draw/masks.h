#pragma once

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
    Patch patch;
    int out{}, in{};
};

class Masks {
public:
    explicit Masks(Atlas& atlas) : atlas_(atlas) {}
    const Mask& of(MaskShape);

private:
    Atlas& atlas_;
    std::map<MaskShape, Mask> made_;
    int age_{};
};

}
