#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/Sketch.h"

namespace DAded {
// The ground turns red where something will strike, and fills from the middle until it does.
void DrawWarnings(BaseBattle&, Sketch&);
}
