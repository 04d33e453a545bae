#pragma once

#include "engine/draw/pixels.h"

#include <string_view>

namespace eng {
class Painter;

// What the emoji font has no glyph for, drawn from shapes. pictures.txt and faces.txt name it in a glyph's place.
// Empty for a name that is none of them.
Pixels drawing(Painter&, std::string_view name);

}
