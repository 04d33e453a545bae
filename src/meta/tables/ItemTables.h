#pragma once

#include "meta/common/Records.h"
#include "meta/tables/Cells.h"

// Items, what they look like, where they come from, and what drops.
namespace ZavUroz {

// An item of the inventory: money, tickets, materials, boxes.
struct ItemsCfg {
    int ID{};
    std::string NameKey;  // text key
    std::string Icon;
    std::string TipsKey;  // text key
    int Type{};           // ResourceType
    Ints TypePar;         // RandomDrop: DropCfg; HeroCompose: family; SelectDrop: DropCfg to choose from
    float PurchasePrice{};
    float SalePrice{};
    int Quality{};  // EQuality
    int Rarity{};
    int Overlay{};  // 1: all in one cell
    int Sort{};
    Ints Obtain;            // ways to get it
    std::string ObtainKey;  // text key
    int FirstShow{};        // SeniorRewardShowType
};
FIELDS(ItemsCfg, ID, NameKey, Icon, TipsKey, Type, TypePar, PurchasePrice, SalePrice, Quality, Rarity, Overlay, Sort,
       Obtain, ObtainKey, FirstShow)

// Where to get an item that the player lacks. The id is the item's.
struct ItemsGoCfg {
    int ID{};             // ItemsCfg
    std::string LackDes;  // text key
    Ints GoInterface;     // places to go to
};
FIELDS(ItemsGoCfg, ID, LackDes, GoInterface)

// The frame of a quality.
struct QualityIconCfg {
    int ID{};                // EQuality
    std::string TypeIcon;    // square frame
    std::string TypeBgIcon;  // round frame
};
FIELDS(QualityIconCfg, ID, TypeIcon, TypeBgIcon)

// A level of the player.
struct PlayerExpCfg {
    int ID{};                        // player level
    int Exp{};                       // experience that ends it
    std::vector<IdAndCount> Reward;  // on reaching it
};
FIELDS(PlayerExpCfg, ID, Exp, Reward)

// An avatar, or a frame around it.
struct PlayerIconCfg {
    int ID{};
    int Type{};  // 1 avatar, 2 frame
    std::string Icon;
    int Quality{};
    int LockWay{};         // 0 free, 1 hero, 2 campaign level, 3 item
    int WayParameter{};    // id of that hero, level or item
    std::string LockText;  // text key
};
FIELDS(PlayerIconCfg, ID, Type, Icon, Quality, LockWay, WayParameter, LockText)

// A reward table: fixed items, then random ones.
struct DropCfg {
    int ID{};
    int Type{};        // EDropType; rewards have 2, coins of a battle 3, its boxes 4
    std::string Icon;  // of what lies on the field
    int SkillID{};
    std::vector<IdAndCount> FixDrop;
    int RandomType{};         // 0 at most one row, 1 every row for itself
    IntRows RandomDropItem;   // [reward, count, chance of 10000]
    IntRows RandomDropQuote;  // [DropCfg, times, chance of 10000]
};
FIELDS(DropCfg, ID, Type, Icon, SkillID, FixDrop, RandomType, RandomDropItem, RandomDropQuote)
}
