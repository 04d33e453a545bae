#pragma once

#include "engine/app.h"
#include "engine/draw/atlas.h"

#include <map>
#include <SDL_ttf.h>
#include <span>
#include <unordered_map>

namespace eng {

// One letter with the marks that belong to it, or one emoji: what is measured, drawn and never torn apart.
struct Glyph {
    std::string_view text;
    std::uint32_t code{};  // of the first character
    bool single{};         // no marks: code says it all
};
Glyph nextGlyph(std::string_view text, std::size_t& at);

// A letter as it is drawn at one size. left and top lead from the pen, on the base line, to the patch, in pixels.
struct Letter {
    PatchPtr patch{};  // none for a blank
    float left{}, top{}, width{}, height{};
    float advance{};  // to the next letter, as a share of the size
    bool emoji{};     // keeps its own colours
};

// The fonts, and the letters that were drawn, kept in the atlas. All sizes are in pixels a em.
class Letters {
public:
    ~Letters();

    int font(std::string_view name, std::string_view text);  // the number that the other calls want for this text
    float advance(int font, const Glyph&);                   // the way to the next letter at size 1
    const Letter& letter(int font, const Glyph&, int size, int outline);
    bool has(int font, std::string_view line, int size, int outline);  // all of its letters are drawn already
    Pixels emoji(std::string_view text);  // as large as the font has it; empty when it has none
    void tidy();                          // after the atlas

private:
    struct Face {
        ~Face();
        void use(int wanted, int outline);

        TTF_Font* font{};
        std::span<std::byte> file{};  // mapped into memory: it is read for every single letter
        int size{};
        bool emoji{};
        float fat{};  // so much, as a share of the size, its letters grow to all sides
    };
    struct Measure {
        Face* face{};
        float advance{};
        bool emoji{};
    };
    std::uint64_t key(int font, const Glyph&);
    std::uint64_t key(int font, const Glyph&, int size, int outline);
    const Measure& measure(int font, const Glyph&);
    Face* face(const std::string& file);
    Letter draw(const Measure&, const Glyph&, int size, int outline);

    Atlas& atlas_{ins<Atlas>()};
    struct Font {
        std::string name;
        std::vector<std::string> files;
        int plain{-1};  // the font of plain texts, where that is another one
    };
    std::vector<Font> fonts_;
    std::map<std::string, std::unique_ptr<Face>> faces_;
    std::map<std::string, std::uint64_t, std::less<>> joined_;  // letters with marks get a code of their own
    std::unordered_map<std::uint64_t, Measure> measures_;
    std::unordered_map<std::uint64_t, Letter> letters_;
};

}
