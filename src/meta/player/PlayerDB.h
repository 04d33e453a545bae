#pragma once

#include "data/DataBlock.h"

#include <limits>

namespace MainGame {

using Date = std::vector<int>;  // year, month, day, hour, minute and second in UTC; empty: never
using Counts = eng::OrderedMap<int, int>;

constexpr std::int64_t forEver = std::numeric_limits<std::int64_t>::max();  // the end of a card that has none

// Who the player is and what he has done so far.
class PlayerDB : public DataBlock {
public:
    PlayerDB() : DataBlock("PlayerDB", 3) {}

    // Who he is
    Prop<int> Lv{this, "Lv", 1, "Lv_"};
    Prop<std::string> NickName{this, "NickName"};  // empty until somebody asks for it
    Prop<int> ChangeNameTimes{this, "ChangeNameTimes"};
    Prop<int> AvatarID{this, "AvatarID"};  // PlayerIconCfg; 0: none chosen yet
    Prop<int> AvatarFrameID{this, "AvatarFrameID"};
    Prop<eng::OrderedMap<int, bool>> UnlockAvatarList{this, "UnlockAvatarList"};        // avatars and frames
    Prop<eng::OrderedMap<int, bool>> NewUnlockAvatarList{this, "NewUnlockAvatarList"};  // not looked at yet
    Prop<int> IsOldUser{this, "IsOldUser", -1};  // 1: began before the garden; -1: not decided yet

    // His time in the game
    Prop<Date> RegistTime{this, "RegistTime"};           // the first start
    Prop<int> LastLoginTime{this, "LastLoginTime", -1};  // game day of the last reset; -1: none yet
    Prop<int> LoginDays{this, "LoginDays"};
    Prop<int> OfflineTime{this, "OfflineTime"};  // Unix second at which the game was last known to run
    Prop<int> IsFirstCombatComplete{this, "IsFirstCombatComplete"};  // 0: the game begins with a battle
    Prop<int> IsPictorialBookShow{this, "IsPictorialBookShow"};      // 1: the picture book was open once
    Prop<int> SpeedIndex{this, "SpeedIndex"};                        // of battles: GameConfig::CombatSpeed

    // What he has been told
    Prop<eng::OrderedMap<int, bool>> SystemUnlockFlag{this, "SystemUnlockFlag"};  // PlayerSystemUnlock
    Prop<std::vector<int>> ConditionGuideIds{this, "ConditionGuideIds"};          // done steps of the tutorial
    Prop<eng::OrderedMap<std::string, int>> MailSeenList{this, "MailSeenList"};
    Prop<int> ShowAnnouncement{this, "ShowAnnouncement", 1};       // 1: today's news have not been shown yet
    Prop<std::string> NewPlayerVersion{this, "NewPlayerVersion"};  // major and minor, with which he began
    Prop<std::string> AnnouncementRewardVersion{this, "AnnouncementRewardVersion"};  // rewarded last
    Prop<std::string> VersionPreviewRewardVersion{this, "VersionPreviewRewardVersion"};

    // What he has done since the first day
    Prop<Counts> GetItmesNum{this, "GetItmesNum"};    // item, count
    Prop<Counts> CostItemsNum{this, "CostItemsNum"};  // item, count
    Prop<int> KillMonsterNum{this, "KillMonsterNum"};
    Prop<int> ChallengeTimes{this, "ChallengeTimes"};  // campaign battles begun in the city
    Prop<int> DailyChallengeTimes{this, "DailyChallengeTimes"};
    Prop<int> PatrolTimes{this, "PatrolTimes"};
    Prop<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};  // rewarded videos
    Prop<int> BuyShopGoogdsTimes{this, "BuyShopGoogdsTimes"};
    Prop<int> PlantHarvestTimes{this, "PlantHarvestTimes"};
    Prop<int> BeeAllocateTimes{this, "BeeAllocateTimes"};
    Prop<Counts> CollectResTimes{this, "CollectResTimes"};            // by resource
    Prop<Counts> OpenTreasureBoxTimes{this, "OpenTreasureBoxTimes"};  // by box
    Prop<Counts> HeroUpgradeTimes{this, "HeroUpgradeTimes"};          // by family
    Prop<Counts> PetUpgradeTimes{this, "PetUpgradeTimes"};
    Prop<Counts> FruitComposeTimes{this, "FruitComposeTimes"};  // by quality
    Prop<Counts> HeroComposeTimes{this, "HeroComposeTimes"};    // by quality
    Prop<Counts> GiftTimes{this, "GiftTimes"};                  // ShopGiftPackCfg, times taken
    Prop<Counts> ExchangeTimes{this, "ExchangeTimes"};          // ActivityExchangeCfg, times made
    Prop<Counts> PayAdTimes{this, "PayAdTimes"};                // ADType of what is paid with films, seen so far

    // Today
    Prop<int> AdDimondTimes{this, "AdDimondTimes"};
    Prop<int> FreeDimondTimes{this, "FreeDimondTimes"};
    Prop<int> FreeGoldTimes{this, "FreeGoldTimes"};
    Prop<int> AdGoldTimes{this, "AdGoldTimes"};
    Prop<int> AdTicketTimes{this, "AdTicketTimes"};
    Prop<int> BuyTicketWithDiamondTimes{this, "BuyTicketWithDiamondTimes"};

    // Money spent, in cents: since the first day, and by UTC days since 1970
    Prop<int> RechageAmount{this, "RechageAmount"};
    Prop<Counts> DailyRechage{this, "DailyRechage"};

    // Cards end at a Unix second; 0: never owned
    Prop<std::int64_t> MonthCardDeadline{this, "MonthCardDeadline"};
    Prop<std::int64_t> AdMonthCardDeadline{this, "AdMonthCardDeadline"};
    Prop<std::int64_t> LastMonthCardReceiveTime{this, "LastMonthCardReceiveTime"};
    Prop<float> MonthCardRechargeAmount{this, "MonthCardRechargeAmount"};

    // The first purchase, by offer: FirstRechargeCfg
    Prop<std::vector<int>> NewFirstRechargeBuyIds{this, "NewFirstRechargeBuyIds"};
    Prop<eng::OrderedMap<int, std::vector<int>>> NewFirstRechargeReceive{this, "NewFirstRechargeReceive"};  // days
    Prop<eng::OrderedMap<int, Date>> NewFirstRechargeBuyTime{this, "NewFirstRechargeBuyTime"};
    Prop<Date> FirstRechargePopTime{this, "FirstRechargePopTime"};

    // The growth fund: its levels by kind, and those rewarded by kind and campaign level
    Prop<eng::OrderedMap<int, std::vector<int>>> AllFundBuy{this, "AllFundBuy"};
    Prop<eng::OrderedMap<int, eng::OrderedMap<int, std::vector<int>>>> AllFundReceive{this, "AllFundReceive"};

    // Other offers
    Prop<int> IsPotatoGiftBuy{this, "IsPotatoGiftBuy"};
    Prop<Date> PotatoGiftPopTime{this, "PotatoGiftPopTime"};
    Prop<eng::OrderedMap<int, Date>> BossTreasurePopDic{this, "BossTreasurePopDic"};  // ShopGiftPackCfg, opened
    Prop<std::vector<int>> BuyBossTreasureIds{this, "BuyBossTreasureIds"};
    Prop<std::vector<int>> ChapterAchievement{this, "ChapterAchievement"};
    Prop<std::vector<int>> OldGift{this, "OldGift"};          // packs whose mark of a new one was seen
    Prop<std::vector<int>> GetCodeIds{this, "GetCodeIds"};    // GiftCodeCfg
    Prop<Counts> GiftPackLoopDict{this, "GiftPackLoopDict"};  // by DailyGiftPackType
    Prop<Counts> GiftPackRefreshCountDict{this, "GiftPackRefreshCountDict"};

    // Events
    Prop<Date> SevenUnlockTime{this, "SevenUnlockTime"};  // of the tasks of the first seven days
    Prop<Date> SevenActivityPopTime{this, "SevenActivityPopTime"};
    Prop<Counts> ActivitStartTime{this, "ActivitStartTime"};  // Unix second by kind

    // Kept for older versions
    Prop<eng::OrderedMap<std::string, int>> EndlessGift{this, "EndlessGift"};
    Prop<std::vector<int>> EndlessGiftStartTime{this, "EndlessGiftStartTime"};
    Prop<Counts> BuildingRedDot{this, "BuildingRedDot"};
    Prop<bool> CanPetShow{this, "CanPetShow"};
    Prop<int> BuyAreneTicketWithDiamondTimes{this, "BuyAreneTicketWithDiamondTimes"};
    Prop<bool> IsFirstRecharge{this, "IsFirstRecharge"};
    Prop<Date> FirstRechargeTime{this, "FirstRechargeTime"};
    Prop<std::vector<int>> FirstRechargeReceive{this, "FirstRechargeReceive"};

    // The speed that he has chosen for battles
    void SwitchSpeed();
    int GetSpeedIndex() const;      // always one that exists
    float GetCurShowSpeed() const;  // 1 or 2, as he reads it
    float GetCurTimeSpeed() const;  // what the clock runs at

private:
    bool OnCompatible(const eng::Json& stored, int oldVer) override;
};

}
