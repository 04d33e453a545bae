#pragma once

#include "engine/draw/pixels.h"

#include <string_view>

namespace eng {
class Painter;

// Plants for which the emoji font has no glyph, drawn from shapes. pictures.txt and faces.txt name them in its place.
// Empty for a name that is none of them.
Pixels plant(Painter&, std::string_view name);

}
