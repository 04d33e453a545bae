#pragma once

namespace MainGame {

// Packs of diamonds or gold for real money. An order names its pack, and what is in it arrives by the one road of all
// paid orders.
void RegisterDiamondShop();

}
