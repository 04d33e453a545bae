#pragma once

#include "engine/base.h"
#include "engine/draw/memory.h"

struct SDL_Surface;

namespace eng {

struct Area {
    int x{}, y{}, width{}, height{};
    bool operator==(const Area&) const = default;
};

Area common(const Area&, const Area&);  // without width or height: they have none

// A picture in memory as the painter uses it: ARGB, colours already multiplied by their alpha. So scaled edges stay
// clean, and a pixel without alpha but with colour adds light.
struct Pixels {
    Int2 size;
    Paged<std::uint32_t> argb;

    Pixels() = default;
    explicit Pixels(Int2 size) : size(size), argb(std::size_t(size.x) * std::size_t(size.y)) {}
    static Pixels from(SDL_Surface*, bool isMultiplied = false);  // frees the surface; empty for none

    std::uint32_t* row(int y) { return argb.data() + std::ptrdiff_t(y) * size.x; }
    const std::uint32_t* row(int y) const { return argb.data() + std::ptrdiff_t(y) * size.x; }

    Pixels scaled(Int2) const;           // smooth in both directions
    Pixels sharpened(int longer) const;  // enlarged, with edges as clear as if it had been drawn so large
    Pixels part(Area) const;
    Pixels framed(Area) const;  // with a clear pixel all around, which keeps edges smooth when they are turned
    Pixels contoured(float width, std::uint32_t argb) const;  // with a line all around, outside its shape
    Pixels grey() const;
    Pixels white() const;  // its shape alone
};

Area inked(const Pixels&);  // the smallest area that holds everything visible

std::uint32_t multiplied(std::uint32_t straight);  // ARGB to colours multiplied by alpha, and back
std::uint32_t straightened(std::uint32_t multiplied);

}
