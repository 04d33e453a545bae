#pragma once

#include "engine/assets.h"
#include "engine/draw/atlas.h"
#include "engine/draw/face.h"

#include <map>

namespace eng {

class Letters;

// A picture in all the sizes in which it has been drawn so far, so that small ones are smooth and large ones sharp.
class Sizes {
public:
    enum class Look { Plain, Grey, White };
    explicit Sizes(Pixels original) : original_(std::move(original)) {}
    Int2 size() const { return original_.size; }
    const Patch& at(Atlas&, float longerSide, Look);

private:
    struct Made {
        int step;
        Look look;
        Patch patch;
    };
    Pixels original_;
    std::vector<Made> made_;
    int age_{};
};

// What stands for a picture on the screen: a file's pixels, or else a glyph on a coloured box.
struct Art {
    std::shared_ptr<Sizes> image{};  // none: the label is written instead
    std::string label{};
    bool drawn{};      // the image keeps its shape
    float share{.8f};  // of its box that a drawn image fills
    Colour box{0, 0, 0, 0}, bottom{};
    float corners{.2f};  // of the box, as a share of its shorter side
};

// Chooses the art of every picture. Drawn ones are looked up by name in the table pictures.txt.
class Gallery {
public:
    explicit Gallery(Letters& letters) : letters_(letters) {}
    const Art& of(const Picture&);

private:
    struct Row {
        std::string name, glyph;
        Colour box, bottom;
        bool isContoured{}, hasFace{};
    };
    void readTable();
    const Row* find(std::string_view name) const;
    std::shared_ptr<Art> draw(std::string_view name);
    std::shared_ptr<Sizes> glyph(const std::string&, bool isContoured);
    std::shared_ptr<Sizes> figure(const std::string& glyph, std::string_view traits);

    Letters& letters_;
    Faces faces_;
    bool read_{};
    std::vector<Row> rows_;
    std::map<std::pair<std::string, bool>, std::shared_ptr<Sizes>> glyphs_;  // shared by all pictures that show it
};

}
