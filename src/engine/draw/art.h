#pragma once

#include "engine/assets.h"
#include "engine/draw/atlas.h"
#include "engine/draw/face.h"
#include "engine/draw/letters.h"

#include <atomic>
#include <functional>
#include <map>

namespace eng {

// A picture in the sizes in which it is drawn, so that small ones are smooth and large ones sharp. What it was made
// from is only kept while it is needed.
class Sizes {
public:
    enum class Look { Plain, Grey, White };
    using Make = std::function<Pixels()>;
    // A picture whose edges become soft from so many pixels on is sharpened there; 0: never.
    explicit Sizes(Make make, float softFrom = 0) : make_(std::move(make)), softFrom_(softFrom) {}
    // A plain shape, drawn anew in each size up to the largest: scaling takes many times as long.
    using Shape = std::function<Pixels(int side)>;
    Sizes(int largest, Shape shape) : shape_(std::move(shape)), size_{largest, largest} {}
    explicit Sizes(Pixels captured) : original_(std::move(captured)), size_(original_.size) {}  // it stays
    Int2 size();
    bool isKnown() const { return size_.x > 0; }            // its size is; otherwise it has to be made first
    const Patch* at(float longerSide, Look, bool mayMake);  // null: it is not there yet, and may not be made now
    bool tidy();                                            // after the atlas; false: nothing is left of it

private:
    struct Made {
        int step;
        Look look;
        PatchPtr patch;
    };
    struct Sharp {
        Pixels pixels;
        std::atomic<bool> isReady{};
    };
    const Pixels& original();
    const Pixels* sharp(int side);  // null until the worker has made it
    const Patch* keep(int step, Look, const Pixels&);

    Make make_;
    Shape shape_;
    Pixels original_;
    Int2 size_;
    float softFrom_{};
    std::map<int, std::shared_ptr<Sharp>> sharp_;  // by their sides
    std::vector<Made> made_;
};

// What stands for a picture on the screen: a file's pixels, or else a glyph on a coloured box.
struct Art {
    std::shared_ptr<Sizes> image{};  // none: the label is written instead
    std::string label{};
    bool drawn{};      // the image keeps its shape
    float share{.8f};  // of its box that a drawn image fills
    Colour box{0, 0, 0, 0}, bottom{};
    Colour rim{0, 0, 0, 0};
    float corners{.2f};  // of the box, as a share of its shorter side
};

// Chooses the art of every picture. Drawn ones are looked up by name in the table pictures.txt.
//
// One line each: name, glyph, colour of the box and, if it shall fade to a second one, that; a third one is its rim.
// Instead of a glyph "-" leaves the box empty, and "=" is an empty one with sharp corners, for skies and grounds. "o"
// is round, for hills, "~" a soft round spot, and "*" a sunburst. A "+" before the colour, or in its place, draws a
// dark contour around the glyph: for all that acts, so that it stands out from the ground. A "*" there gives it a face
// besides: see Faces. A word in place of the glyph is a drawing of our own: see drawings.h.
class Gallery {
public:
    const Art& of(const Picture&);
    void tidy();                     // keeps what was drawn last
    void shrink(std::size_t limit);  // the same while frames are shown: see Atlas
    bool isUnfinished{};             // something was drawn that will be sharper soon

private:
    struct Row {
        std::string name, glyph;
        Colour box, bottom, rim{0, 0, 0, 0};
        bool isContoured{}, hasFace{};
    };
    void forget();  // what the atlas has forgotten
    void readTable();
    const Row* find(std::string_view name) const;
    std::shared_ptr<Art> draw(std::string_view name);
    std::shared_ptr<Sizes> known(const std::string& key, const Sizes::Make&, float softFrom = 0);
    std::shared_ptr<Sizes> glyph(const std::string&, bool isContoured);
    std::shared_ptr<Sizes> figure(const std::string& glyph, std::string_view traits);

    Letters& letters_{ins<Letters>()};
    Faces faces_;
    bool read_{};
    std::vector<Row> rows_;
    std::map<std::string, std::shared_ptr<Sizes>> known_;  // shared by all pictures that show the same
    std::map<std::string, Pixels> drawings_;  // by glyph: few, and too slow to be made for each look of a figure
};

}
