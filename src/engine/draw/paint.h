#pragma once

#include "engine/draw/draw.h"

#include <optional>
#include <span>

namespace eng {

// Carries points from one plane to another: moves, turns, scales and mirrors. y points down, so a positive turn is
// clockwise, as in the UI.
struct Transform {
    Vec2 right{1, 0}, down{0, 1}, origin;  // where one unit right, one unit down and the point (0, 0) go

    Vec2 operator()(Vec2) const;
    Transform operator*(const Transform& inner) const;  // inner acts first, as with nested nodes
    Transform inverse() const;                          // of a flattened one: everything goes to the origin
    float scale() const;                                // how much larger things become, as a mean of both directions

    static Transform move(Vec2);
    static Transform scale(Vec2);
    static Transform turn(float degrees);
};

// What changes the look of a picture: its colour is multiplied, flash lays white over it, glow adds light.
struct Tint {
    Colour colour;
    float flash{}, glow{};  // 0..1
};

// A drawn box, from lowest to highest: soft shadow, fill, light edge, outline. What has no alpha is left out.
struct Box {
    Colour fill{0, 0, 0, 0};
    std::optional<Colour> bottom{};  // the fill fades to it from top to bottom
    bool sideways{};                 // or from left to right
    float radius{};                  // of the corners, at most half the shorter side
    Colour line{0, 0, 0, 0};         // outline, inside the box
    float lineWidth{};
    Colour edge{0, 0, 0, 0};  // light that falls on the upper rim, within the outline: "can be pressed"
    float edgeWidth{3};
    Colour lip{0, 0, 0, 0};  // the side of a thick thing, seen below it: "can be pressed", too
    float lipHeight{8};
    Colour shadow{0, 0, 0, 0};
    float blur{};               // how far the shadow fades out
    Vec2 drop{};                // where the shadow lies
    std::optional<Vec2> tip{};  // a speech bubble's: the point beyond one of its sides that it reaches, from its corner
};

// How a text is set. Sizes are in units of the plane it is drawn on; one letter is about 0.7 of the size high.
struct TextStyle {
    std::string_view font{};  // "" = the standard one
    float size{36};
    Colour colour{};
    std::optional<Colour> bottom{};  // the letters fade to it from top to bottom
    Colour outline{0, 0, 0, 0};
    float outlineWidth{};
    float outlineDrop{};  // so far down the outline goes on, like the side of a thick letter
};

// Draws for both the scene and the windows, on whatever the frame goes to: a window or a picture in memory. It opens
// fonts and makes its cached letters, corners and scaled pictures when they are first needed. ins<Painter>()
class Painter {
public:
    Painter();
    ~Painter();

    // Where and how the next things are drawn. Whoever changes it puts it back:  auto before = painter.state; ...
    struct State {
        Transform transform{};  // from the caller's units to pixels
        Rect clip{};            // in pixels; narrowed with clip()
        Rect round{};           // whose corners cut, too
        float corners{};
        float alpha{1};
        bool grey{};
    } state;
    // In the caller's units; a turned clip keeps its upright bounds. Of round ones inside each other, the corners of
    // the innermost count.
    void clip(Rect, float radius = 0);

    // A part of it: with a clip. One of another shape than its place is seen in its middle, or stands at its bottom.
    void picture(const Picture&, Rect place, const Tint& = {}, bool stands = false);
    void box(Rect place, const Box&);
    void line(Vec2 from, Vec2 to, float width, Colour, float glow = 0);
    void text(std::string_view line, Vec2 leftTop, const TextStyle&);  // one line, without wrapping

    float width(std::string_view line, const TextStyle&);
    float lineHeight(const TextStyle&);  // from one line's top to the next
    // How many bytes stand on the first line, the blank or line end after it included. At least one letter, unless the
    // line has begun with something else: then 0 when nothing more fits.
    std::size_t fit(std::string_view text, const TextStyle&, float width, bool begun = false);
    std::vector<std::string_view> wrap(std::string_view text, const TextStyle&, float width);

    Int2 size() const;                                           // of what is being drawn on, in pixels
    Image draw(Int2 pixels, const std::function<void()>& draw);  // draws into memory, on a clear ground; may be nested

    void drawTo(struct Target&, const std::function<void()>& draw);
    void takeTime();  // for the next frame: it shall be whole, however long its new pictures take

private:
    struct Parts;
    struct Shape {
        float radius{}, line{}, blur{};
    };
    void shape(Rect place, const Shape&, Colour top, Colour bottom, bool sideways = false);
    void tip(Rect place, const Box&);

    std::unique_ptr<Parts> parts_;
};

}
