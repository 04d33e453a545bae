#pragma once

#include "meta/shop/Define.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz {

enum class EGiftType {  // ShopGiftPackCfg.Part
    BigRich = 1,
    Daily,
    Weekly,
    Monthly,
    Carnival,
    ChapterGift,
    BossTreasure,
    TeamShop,
    SevenWelfare1 = 101,
    Rank = 201
};

// Packs of one table that many offers share. How often each was taken stands in the player's profile.
namespace GiftPackTool {

std::vector<GiftStruct> GetGiftCfg(int giftType, bool soldOutLast, bool byStall);
std::vector<const ShopGiftPackCfg*> GetGiftPackCfgs(int part, int loop);
int GetShopGiftPackMaxLoop(int part);  // the highest that the player has reached; 0: none
void GiftTimesReset(int part, int loop);
bool IsFree(const ShopGiftPackCfg&);
bool HasFreeGift(int giftType);
bool CheckGiftLock(const ShopGiftPackCfg&);  // true: open
std::vector<GiftStruct> GetEnableGiftsByType(int giftType);
const ShopGiftPackCfg* CarnivalPackOf(int moneyTemplate);

}
}
