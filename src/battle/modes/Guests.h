#pragma once

#include "battle/entities/EntityManager.h"

namespace DAded {
// A boss whom nobody can beat: he stays for as long as the battle lasts, and only the damage counts.

Fighter* InviteGuest(BaseBattle&, int monster);   // where bosses stand; his arms reach the wall from there
void KeepWell(BaseBattle&, Fighter& guest);       // for OnLifeChanged: below half of his life he has all of it again
eng::Task<> ShowIn(BaseBattle&, Fighter& guest);  // heroes and guest wait until he has come
}
