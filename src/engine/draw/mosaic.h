#pragma once

#include "engine/draw/raster.h"

#include <atomic>
#include <thread>

namespace eng {

// Draws the frames of a window where no graphics processor does it. The screen is a mosaic of small tiles: what a frame
// consists of is remembered for each of them, and only those on which something has changed are drawn again, by several
// threads. What lies wholly under something else is left out, and what stands still under something that moves is drawn
// once and kept.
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
    struct Layer {
        std::uint32_t piece{};
        std::uint64_t mark{};  // of this one and all below it
    };
    struct Tile {
        std::vector<Layer> layers, last;  // from the lowest that can be seen up, in this frame and the one before
        std::uint64_t mark{}, lastMark{};
        std::size_t kept{};        // so many layers of it lie in kept_
        std::uint64_t keptMark{};  // of the uppermost of them

        bool isKept() const { return kept && kept <= layers.size() && layers[kept - 1].mark == keptMark; }
        std::size_t still() const;  // so many layers are those of the last frame
    };
    struct Row {
        std::vector<std::uint32_t> pieces;  // those that reach into it, from the lowest up
    };
    Area tileAt(int x, int y, int count = 1) const;  // on the screen; that many side by side
    void drawRow(const Area&);
    void draw(const Area&);
    void drawOnKept(Tile&, const Area&);
    void add(const Piece&, const Area&);
    void blacken(const Area&);
    static bool hidesAll(const Piece&, const Area&);
    void help();
    void drawNext();

    Raster raster_;
    Pixels kept_;
    Int2 count_;  // of tiles
    std::vector<Piece> pieces_;
    std::vector<Tile> tiles_;
    std::vector<Row> rows_;  // of tiles
    std::vector<Area> changed_;
    bool isNew_{true};  // nothing has been drawn yet

    // The helpers wait for a new round, then all take one changed place after another.
    std::atomic<std::uint32_t> round_{}, busy_{};
    std::atomic<std::size_t> next_{};
    std::atomic<bool> ends_{};
    std::vector<std::jthread> helpers_;
};

}
