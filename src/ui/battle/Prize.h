#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/Sketch.h"

namespace DAded {
// Whoever joins the garden after the first win, a hero or a bee, waits on the field during the last wave, in a cage.
// The victory frees him, and only then the player sees what else he has won.
void DrawPrize(const BaseBattle&, float sinceVictory, Sketch&);  // seconds
eng::Task<> FreePrize(const BaseBattle&);
eng::Task<> WelcomeBee(const BaseBattle&);  // it says thank you, if one was freed
}
