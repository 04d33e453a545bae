#pragma once

#include "engine/draw/raster.h"

#include <atomic>
#include <thread>

namespace eng {

// Draws the frames of a window where no graphics processor does it. The screen is a mosaic of small tiles: what a frame
// consists of is remembered for each of them, and only those on which something has changed are drawn again, by several
// threads. What lies wholly under something else is left out.
class Mosaic : public Target {
public:
    explicit Mosaic(Int2 size);
    ~Mosaic() override;

    void add(const Quad&, const Opening&) override;
    const std::vector<Area>& finish();  // draws the frame; where it differs from the last one

    const Pixels& pixels() const { return raster_.pixels; }

private:
    struct Piece {
        Quad quad;
        Opening clip;
        Area seen;
        bool isOpaque{};  // nothing below it can be seen
    };
    struct Row {
        std::vector<std::uint32_t> pieces;  // those that reach into it, from the lowest up
    };
    Area tileAt(int x, int y, int count = 1) const;  // on the screen; that many side by side
    void draw(const Area&);
    void help();
    void drawNext();

    Raster raster_;
    Int2 tiles_;
    std::vector<Piece> pieces_;
    std::vector<Row> rows_;                    // of tiles
    std::vector<std::uint64_t> marks_, last_;  // of each tile: what lies on it in this frame and the one before
    std::vector<Area> changed_;
    bool isNew_{true};  // nothing has been drawn yet

    // The helpers wait for a new round, then all take one changed place after another.
    std::atomic<std::uint32_t> round_{}, busy_{};
    std::atomic<std::size_t> next_{};
    std::atomic<bool> ends_{};
    std::vector<std::jthread> helpers_;
};

}
