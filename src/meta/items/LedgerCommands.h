#pragma once

#include "meta/items/Define.h"

namespace ZavUroz {

namespace GameConfig {
namespace GMcode {  // the developer panel
inline constexpr int AddedDiamondNum = 10000;
inline constexpr int AddedGoldNum = 100000000;
inline constexpr IdAndCount ResList[] = {{ItemId::Ticket, 3000},
                                         {ItemId::ArenaTicket, 1},
                                         {ItemId::Food, 20000},
                                         {ItemId::Stone, 20000},
                                         {100103, 2000},
                                         {100104, 2000},
                                         {100105, 2000},
                                         {100106, 2000},
                                         {100107, 2000},
                                         {100108, 2000},
                                         {ItemId::Gene, 100},
                                         {102101, 100},
                                         {102102, 100},
                                         {102103, 100},
                                         {102104, 100},
                                         {102105, 100},
                                         {102106, 100},
                                         {100129, 10},
                                         {100130, 10},
                                         {100131, 10},
                                         {105101, 1},
                                         {105102, 1},
                                         {105103, 1},
                                         {ItemId::HouseDrawings, 1000},
                                         {100134, 1000},
                                         {107001, 10},
                                         {104010, 1000}};
}
}

// What play scripts and developers can do with items and the clock, and ask about them.
//
//   do item 100001 500      do spend 100002 30      do drop 1001      do level 5      do pass 3
//   check item 100001 = 1500      check level = 5      check days = 2      check open Shop = no
void RegisterLedgerCommands();

void PassLevel(int level);  // this one of the campaign and all before it are won

}
