#pragma once

#include "engine/events.h"
#include "meta/common/Records.h"

// Shop and payments: what is sold, for what, how often, and what a purchase tells.
namespace ZavUroz {
struct ShopGiftPackCfg;

enum class EShopModule { ChapterGift, Box, Diamond, Gold, DailyShop };
enum class TreasureBoxType { Any = 0, Normal = 1, Superior = 2, Pet = 3, SuperiorPet = 4, S = 101, Fruit = 102 };
NAMES(TreasureBoxType, Any, Normal, Superior, Pet, SuperiorPet, S, Fruit)
enum class PurchaseType {  // MoneyTemplateCfg.ForPart: who delivers what was paid
    FirstRecharge = 1,
    MonthCard = 2,
    Fund = 3,
    PigBank = 4,
    Shop = 5,
    SeasonPass = 6,
    PushGiftPack = 7,
    AdMonthCard = 8,
    DailyGift = 9,
    CarnivalGift = 10,
    EndlessGift = 11,
    PotatoGift = 12,
    ChapterAchievement = 13,
    SevenDayActivity = 14,
    BossTreasure = 15,
};
enum class ADType {  // what a rewarded video is watched for
    Patrol = 100,
    Normal = 201,
    Superior = 202,
    PetBox = 203,
    QuickReward = 300,
    TrialTimes = 400,
    TrialSweep = 401,
    ReviveType = 900,
    RefreshSkill = 901,
    RichFreeGift = 1000,
    CarnivalFreeGift = 1001,
    SevenFreeGift = 1002,
    FirstRecharge = 2000,
    PigBank = 2001,
    SeasonPass = 2010,
    ShopRes = 2020,
    GiftPush = 3000,
};

namespace GameConfig {
namespace Purchase {
inline constexpr const char* CurrencySymbol = "$";
inline constexpr int FundBaseMoneyId = 4, FundPremiumMoneyId = 5;
inline constexpr int SeasonPassBaseId = 15, SeasonPassHighId = 16;
}
namespace Ads {  // times a day, and the tickets that one gives
inline constexpr int FreeDimondTimes = 1, AdDiamondTimes = 2, FreeGoldTimes = 1, AdGoldTimes = 3;
inline constexpr int AdTicketTimes = 3, DiamondBuyTicketTimes = 3, AdTicket = 5, DiamondTicket = 15;
}
}

// A pack on sale and what is in it.
struct GiftStruct {
    int Id{};
    const ShopGiftPackCfg* Config{};
    int ResidueNum{};  // purchases left
    ItemCounts RwdDic;
    bool Reddot{};
};

// Something of the daily shop.
struct DailyShopShow {
    ZavUroz::RewardShow RewardShow;
    int Discount{};      // tenths of the price
    int CurrencyType{};  // 1 gold, else diamonds
    int Price{};
    int ResiduesTimes{};
    int LimitTimes{};
};

struct OnOpenTreasureBox {
    int BoxType{}, OpenTimes{};
};
struct OnRecharge {
    int Amount{};  // cents
};

namespace EventConfig {
inline constexpr eng::Event<> OnBuyShopGoods{910};
inline constexpr eng::Event<ZavUroz::OnOpenTreasureBox> OnOpenTreasureBox{911};
inline constexpr eng::Event<> OnWatchAdvertisement{917};
inline constexpr eng::Event<ZavUroz::OnRecharge> OnRecharge{935};
}
}
