#pragma once

namespace ZavUroz {

// What play scripts and developers can do with heroes and divine trees, and ask about them. A hero is named by its
// number in the roster.
//
//   do hero 506001 3      do train 1 5      do place 1 0      do unplace 1      do compose 1      do return 1
//   do fruit 1000001 2    do attach 1000001      do detach 1000001
//   check heroes = 5      check hero 1 = 506002      check herolevel 1 = 5      check attribute 1 BasicAtk = 22
//   check formation = "1 2 0 0 0 0 0 0"      check tree 1 = "1000001 0 0 0 0"
void RegisterHeroCommands();

}
