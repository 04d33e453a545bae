#pragma once

#include "engine/draw/quad.h"

namespace eng {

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
