#pragma once

#include "engine/ui/ui.h"

namespace ZavUroz {

// Shows a part of a window until the next press anywhere.
void ShowUntilPress(eng::ui::Window&, eng::ui::Node&);

// Puts a bubble above or below a place of the screen, so that all of it can be seen, and lets its tip point there.
void PlaceBubble(eng::ui::Component& bubble, eng::Vec2 place);
// The same, but never below it: at the upper edge it lies over the place.
void PlaceAbove(eng::ui::Component& bubble, eng::Vec2 place);

}
