#pragma once

#include "engine/task.h"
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
bool IsForFilm(const ShopGiftPackCfg&);      // where price 0 asks for one, but for the first daily ones
bool HasFreeNow(int giftType);               // one that waits for him, and costs nothing or a film: that has a red dot
bool CheckGiftLock(const ShopGiftPackCfg&);  // true: open
std::vector<GiftStruct> GetEnableGiftsByType(int giftType);

// What a pack costs. Not for endless gifts, which write their prices in another way.
struct PackPrice {
    enum Kind { Free, Money, Item } Kind{};
    int Id{};     // MoneyTemplateCfg, or the item
    int Count{};  // of the item
};
PackPrice PriceOf(const ShopGiftPackCfg&);
std::string MoneyText(int moneyTemplate);          // "$4.99"; empty: there is no such price
std::string SumText(double sum);                   // "$4.50": two places in every price that is to be paid
std::string OldPriceText(const ShopGiftPackCfg&);  // "$8", or how many of the item; empty: it never cost more

// Gives what is in the pack, counts it, and answers how to show it. None: it cannot be given, and nothing has happened.
// The delivery of a paid pack is this, once its order has told which one it is:
//
//   return GiftPackTool::Deliver(eng::parseInt(ext.Ext), "DailyGift");
std::optional<std::function<void()>> Deliver(int pack, std::string_view reason);
// The same for what is no such pack. `Met`: those in it who are rare introduce themselves, if they are new or always.
enum class Met { Never, New, Always };
std::optional<std::function<void()>> GiveDrop(int drop, std::string_view reason, Met = Met::Never);

// The player wants it: he pays what it costs, and gets it. An order for money carries `ext` to its delivery. `left`: he
// goes where he gets what is missing.
struct PackReasons {
    std::string_view Spent, Got;
};
eng::Task<bool> Buy(const ShopGiftPackCfg&, std::string ext, PackReasons, std::function<void()> left = {});
// The same where price 0 asks for a film. Its delivery finds the pack with PackOf(ext).
eng::Task<bool> BuyOrWatch(const ShopGiftPackCfg&, PackReasons, std::function<void()> left = {});
int PackOf(std::string_view ext);  // "511;603": money template 511 for pack 603. 0: none

}
}
