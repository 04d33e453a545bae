#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/Sketch.h"

namespace DAded {
// Whoever joins the garden after the first win waits on the field during the last wave, in a cage. The victory frees
// him, and only then the player sees what else he has won.
void DrawPrize(const BaseBattle&, float sinceVictory, Sketch&);  // seconds
eng::Task<> FreePrize(const BaseBattle&);
}
