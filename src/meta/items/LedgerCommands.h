#pragma once

namespace ZavUroz {

// What play scripts and developers can do with items and the clock, and ask about them.
//
//   do item 100001 500      do spend 100002 30      do drop 1001      do level 5
//   check item 100001 = 1500      check level = 5      check days = 2      check open Shop = no
void RegisterLedgerCommands();

}
