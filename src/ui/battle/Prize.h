#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/Sketch.h"

namespace DAded {
// A bee that joins the garden after the first win waits on the field during the last wave, in a cage. The victory frees
// it, and only then the player sees what else he has won.
void DrawPrize(const BaseBattle&, float sinceState, Sketch&);  // seconds since the wave began, or was won
eng::Task<> FreePrize(const BaseBattle&);
eng::Task<> WelcomeBee(const BaseBattle&);  // it says thank you, if one was freed
}
