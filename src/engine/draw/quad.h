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

Area seenOf(const Quad&, const Opening&);    // the pixels that it can touch
bool isOpaque(const Quad&, const Opening&);  // an even colour, or one that fades into another, with nothing below it
bool holds(const Area& outer, const Area& inner);

// Numbers that tell whether a frame, or a part of one, equals the last one: all its quads are stirred into one mark.
std::uint64_t markOf(const Quad&, const Opening&);
std::uint64_t stirred(std::uint64_t mark, std::uint64_t word);
bool isFresh(const Quad&);  // its mark doesn't tell: another picture lies in the same place of the sheet now

}
