#pragma once

#include "engine/draw/pixels.h"

#include <functional>
#include <map>
#include <string>

namespace eng {
class Painter;

// Faces and hats for figures that are only a glyph. The table faces.txt has one line for each glyph: how far it is
// turned to stand upright, how large and how plump it is then, where its eyes sit and their size, its mood, and where a
// hat sits. Places are shares of a square around the figure.
//
// A picture that asks for a face may say more of it behind its name: "Carrot@2lh" wears the second form's hat, looks to
// the left and is hurt.
//   l r u d  where it looks   b  its eyes are closed   f  it fights   h  it is hurt   w  it has won   2 3  its hat
class Faces {
public:
    using DrawGlyph = std::function<void(const std::string& glyph, Rect place)>;
    Pixels figure(Painter&, const std::string& glyph, std::string_view traits, const DrawGlyph&);

private:
    enum class Mood { Brave, Vain, Hot, Sad, Kind, Surprised };
    struct Face {
        float turn{}, scale{1}, plump{1};  // of the glyph; plump ones are wider than it
        Vec2 eyes{.5f, .5f};
        float size{.16f};
        Mood mood{Mood::Kind};
        Vec2 hat{.5f, .14f};
        float hatSize{.5f};
    };
    void readTable();
    void drawFace(Painter&, const Face&, std::string_view traits, float side, Colour lid) const;

    bool read_{};
    std::map<std::string, Face, std::less<>> faces_;
};

}
