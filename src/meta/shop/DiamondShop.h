#pragma once

#include "meta/shop/Define.h"
#include "meta/tables/ShopTables.h"

// Packs of diamonds or gold: for money, for an item, or free once a day and then for films.
namespace MainGame {

enum class PackWay { Money = 1, Item, Free };      // ShopResourceCfg.ResourceType
enum class PackShelf { Diamonds = 1, Gold };       // ShopResourceCfg.ShopType
enum class PackExtra { None, FirstTime, Always };  // ShopResourceCfg.ExtraType

namespace DiamondShop {

std::vector<const ZavUroz::ShopResourceCfg*> GetPacks(PackShelf);
// How much gold is in it: what the garden earns in some hours, or what the table says if that is more.
int GetGoldShopNum(const ZavUroz::ShopResourceCfg*);  // null: the free one
int GetAmount(const ZavUroz::ShopResourceCfg&);
bool HasExtra(const ZavUroz::ShopResourceCfg&);  // its bonus comes with the next purchase

eng::Task<bool> Pay(const ZavUroz::ShopResourceCfg&);      // for money
bool BuyForItem(const ZavUroz::ShopResourceCfg&);          // the player has agreed to the price
eng::Task<> TakeForFree(const ZavUroz::ShopResourceCfg&);  // once a day, then for films
bool IsFreeNow();
int GetFilmsLeft();

}

// An order names its pack, or its chapter gift, and what is in it arrives by the one road of all paid orders.
void RegisterDiamondShop();

}
