#pragma once

#include "engine/task.h"
#include "meta/shop/Define.h"

// More tickets than grow back by themselves: for diamonds or for a film, each three times a day.
namespace ZavUroz::TicketShop {

// So many tickets for one of them
inline constexpr int ForDiamonds = GameConfig::Ads::DiamondTicket, ForFilm = GameConfig::Ads::AdTicket;
int GetPrice();  // diamonds
int GetPurchasesLeft();
int GetFilmsLeft();

bool Buy(std::function<void()> left = {});  // false: the player has been told why not
eng::Task<bool> Watch();                    // the tickets come also when whoever asked has gone meanwhile

}
