#pragma once

#include "engine/draw/atlas.h"

namespace eng {

// Where may be drawn: an area of pixels, and within it only what lies inside the round corners of another one.
struct Opening {
    Area area, round{};
    float corners{};  // their radius; none: only the area counts
};

// The one thing that is ever drawn: a part of a sheet on a parallelogram of pixels, y down. Its colours are multiplied
// by their alpha; a colour without alpha adds light. A part without width and height is one pixel: a plain area.
struct Quad {
    Vec2 at, right, down;  // upper left corner, and the way to the next ones
    const Sheet* sheet{};
    Rect from;
    std::uint32_t top{0xFFFFFFFF}, bottom{0xFFFFFFFF};
    bool sideways{};       // the two colours are the left and the right one
    std::uint8_t light{};  // how much of itself it adds once more, as light
};

// What quads go to: a picture in memory or a window.
struct Target {
    explicit Target(Int2 size, bool isLive = false) : size(size), isLive(isLive) {}
    virtual ~Target() = default;
    virtual void add(const Quad&, const Opening&) = 0;
    Int2 size;
    bool isLive;  // shows frame after frame: what takes long to make may be missing in some of them
};

// Draws quads into memory. It is our own because the usual software renderer picks the nearest pixel when it turns or
// scales, and is slow at it.
struct Raster : Target {
    explicit Raster(Int2 size) : Target(size), pixels(size) {}
    void add(const Quad&, const Opening&) override;
    Pixels pixels;
};

}
