#pragma once

#include "engine/draw/draw.h"

#include <array>
#include <deque>

namespace DAded {

// What the field draws in one frame, sorted into planes. Things among the fighters lie before or behind them by their
// z, as they do. It keeps its memory from frame to frame.
struct Sketch {
    enum Plane { Ground, Bodies, Shots, Signs, Count };

    void Add(Plane plane, const eng::PicturePtr& picture, eng::Vec2 at, eng::Vec2 size, eng::Colour colour = {},
             float turn = 0, float z = 0, float flash = 0) {
        blits[plane].push_back({picture.get(), at, size, turn, z, colour, 0, flash});
    }
    // A straight strip from one place to the other.
    void Stroke(Plane plane, const eng::PicturePtr& picture, eng::Vec2 from, eng::Vec2 to, float width,
                eng::Colour colour = {}) {
        const eng::Vec2 way = to - from;
        Add(plane, picture, (from + to) * .5f, {width, way.length()}, colour, eng::angleOf(way) - 90);
    }
    void Write(std::string_view text, eng::Vec2 at, float height, eng::Colour colour, eng::Colour outline,
               float turn = 0) {
        prints.push_back({.text = text,
                          .at = at,
                          .height = height,
                          .turn = turn,
                          .colour = colour,
                          .outline = outline,
                          .outlineWidth = height * .13f,
                          .font = "title"});
    }
    // The same for a text that nobody else keeps.
    void Keep(std::string text, eng::Vec2 at, float height, eng::Colour colour, eng::Colour outline) {
        Write(kept.emplace_back(std::move(text)), at, height, colour, outline);
    }
    void Clear() {
        kept.clear();
        for (auto& plane : blits) plane.clear();
        prints.clear();
    }

    std::array<std::vector<eng::Blit>, Count> blits;
    std::vector<eng::Print> prints;  // their texts last until the next frame
    std::deque<std::string> kept;
};

}
