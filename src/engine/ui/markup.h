#pragma once

#include "engine/draw/paint.h"

namespace eng::ui {
// How the letters of a text look where its markup says nothing else.
struct TextLook {
    float size{36};
    Colour colour;
    std::optional<Colour> bottom;
    float align{};  // 0 left, 0.5 centre, 1 right
    bool operator==(const TextLook&) const = default;
};

// A stretch of letters of one look, or a picture that stands among them. It may hold several lines.
struct Span {
    std::string text;
    TextLook look;
    std::string picture;                      // its address
    std::string pictureWidth, pictureHeight;  // "40", or "50%" of its own size; empty = as high as the letters
};

// Takes texts with tags apart: [color=#A,#B]…[/color], [size=40]…[/size], <br>, <p align='center'>…</p>,
// <img src=ui://P/I width=50% height=50%>. What is no tag stays as it is; an unclosed one runs to the end.
std::vector<Span> readMarkup(std::string_view text, const TextLook&);
}
