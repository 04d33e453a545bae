#pragma once

namespace DAded {

// Fills the battle's scene: pests come over the meadow to the wall, and the heroes behind it throw seeds at them.
void FillMeadow();

}
