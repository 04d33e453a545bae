#pragma once

#include "engine/draw/raster.h"

#include <span>

struct SDL_Renderer;
struct SDL_Vertex;

namespace eng {
struct Corner;

// Draws the frames of a window with the graphics processor: as many quads at once as share a sheet and a clip. A frame
// that equals the last one is left out, as the window shows it already.
class Batches : public Target {
public:
    Batches(Int2 size, SDL_Renderer*);
    ~Batches() override;

    void add(const Quad&, const Opening&) override;
    bool finish();                    // shows the frame; false: it is the last one again
    void forget() { isNew_ = true; }  // the window has lost what it showed

private:
    struct Piece {
        Quad quad;
        Opening clip;
    };
    void draw(const Piece&);
    void put(const Piece&, int strength, int alpha);
    void put(std::span<const Corner> polygon);
    void flush();

    SDL_Renderer* renderer_;
    std::vector<Piece> pieces_;
    std::uint64_t mark_{}, last_{};  // of all pieces: in this frame and the one before
    bool isFresh_{};                 // one of them shows a new picture: the marks don't tell
    bool isNew_{true};               // the window shows nothing yet

    // What goes to the processor next
    const Sheet* sheet_{};
    Area seen_;
    std::vector<SDL_Vertex> vertices_;
    std::vector<int> corners_;
};

}
