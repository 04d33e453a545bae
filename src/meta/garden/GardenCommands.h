#pragma once

namespace ZavUroz {

// What play scripts ask about the flowerpots: the plant, its stage, its bees, and how far it is in hundredths.
//
//   check pot 0 = "1 Seed 2 50"      check bees = 3
void RegisterGardenCommands();

}
