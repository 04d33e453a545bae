#pragma once

#include "data/DataBlock.h"

#include <limits>

namespace MainGame {

using Date = std::vector<int>;  // year, month, day, hour, minute and second in UTC; empty: never
using Counts = eng::OrderedMap<int, int>;

constexpr std::int64_t forEver = std::numeric_limits<std::int64_t>::max();  // the end of a card that has none

// Who the player is and what he has done so far.
class PlayerDB : public Tessel::DataBlock {
public:
    PlayerDB() : DataBlock("PlayerDB", 3) {}

    // Who he is
    Tessel::Prop<int> Lv{this, "Lv", 1, "Lv_"};
    Tessel::Prop<std::string> NickName{this, "NickName"};  // empty until somebody asks for it
    Tessel::Prop<int> ChangeNameTimes{this, "ChangeNameTimes"};
    Tessel::Prop<int> AvatarID{this, "AvatarID"};  // PlayerIconCfg; 0: none chosen yet
    Tessel::Prop<int> AvatarFrameID{this, "AvatarFrameID"};
    Tessel::Prop<eng::OrderedMap<int, bool>> UnlockAvatarList{this, "UnlockAvatarList"};        // avatars and frames
    Tessel::Prop<eng::OrderedMap<int, bool>> NewUnlockAvatarList{this, "NewUnlockAvatarList"};  // not looked at yet
    Tessel::Prop<int> IsOldUser{this, "IsOldUser", -1};  // 1: began before the garden; -1: not decided yet

    // His time in the game
    Tessel::Prop<Date> RegistTime{this, "RegistTime"};           // the first start
    Tessel::Prop<int> LastLoginTime{this, "LastLoginTime", -1};  // game day of the last reset; -1: none yet
    Tessel::Prop<int> LoginDays{this, "LoginDays"};
    Tessel::Prop<int> OfflineTime{this, "OfflineTime"};  // Unix second at which the game was last known to run
    Tessel::Prop<int> IsFirstCombatComplete{this, "IsFirstCombatComplete"};  // 0: the game begins with a battle
    Tessel::Prop<int> IsPictorialBookShow{this, "IsPictorialBookShow"};      // 1: the picture book was open once
    Tessel::Prop<int> SpeedIndex{this, "SpeedIndex"};                        // of battles: GameConfig::CombatSpeed

    // What he has been told
    Tessel::Prop<eng::OrderedMap<int, bool>> SystemUnlockFlag{this, "SystemUnlockFlag"};  // PlayerSystemUnlock
    Tessel::Prop<std::vector<int>> ConditionGuideIds{this, "ConditionGuideIds"};          // done steps of the tutorial
    Tessel::Prop<eng::OrderedMap<std::string, int>> MailSeenList{this, "MailSeenList"};
    Tessel::Prop<int> ShowAnnouncement{this, "ShowAnnouncement", 1};       // 1: today's news have not been shown yet
    Tessel::Prop<std::string> NewPlayerVersion{this, "NewPlayerVersion"};  // major and minor, with which he began
    Tessel::Prop<std::string> AnnouncementRewardVersion{this, "AnnouncementRewardVersion"};  // rewarded last
    Tessel::Prop<std::string> VersionPreviewRewardVersion{this, "VersionPreviewRewardVersion"};

    // What he has done since the first day
    Tessel::Prop<Counts> GetItmesNum{this, "GetItmesNum"};    // item, count
    Tessel::Prop<Counts> CostItemsNum{this, "CostItemsNum"};  // item, count
    Tessel::Prop<int> KillMonsterNum{this, "KillMonsterNum"};
    Tessel::Prop<int> ChallengeTimes{this, "ChallengeTimes"};  // campaign battles begun in the city
    Tessel::Prop<int> DailyChallengeTimes{this, "DailyChallengeTimes"};
    Tessel::Prop<int> PatrolTimes{this, "PatrolTimes"};
    Tessel::Prop<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};  // rewarded videos
    Tessel::Prop<int> BuyShopGoogdsTimes{this, "BuyShopGoogdsTimes"};
    Tessel::Prop<int> PlantHarvestTimes{this, "PlantHarvestTimes"};
    Tessel::Prop<int> BeeAllocateTimes{this, "BeeAllocateTimes"};
    Tessel::Prop<Counts> CollectResTimes{this, "CollectResTimes"};            // by resource
    Tessel::Prop<Counts> OpenTreasureBoxTimes{this, "OpenTreasureBoxTimes"};  // by box
    Tessel::Prop<Counts> HeroUpgradeTimes{this, "HeroUpgradeTimes"};          // by family
    Tessel::Prop<Counts> PetUpgradeTimes{this, "PetUpgradeTimes"};
    Tessel::Prop<Counts> FruitComposeTimes{this, "FruitComposeTimes"};  // by quality
    Tessel::Prop<Counts> HeroComposeTimes{this, "HeroComposeTimes"};    // by quality
    Tessel::Prop<Counts> GiftTimes{this, "GiftTimes"};                  // ShopGiftPackCfg, times taken
    Tessel::Prop<Counts> ExchangeTimes{this, "ExchangeTimes"};          // ActivityExchangeCfg, times made
    Tessel::Prop<Counts> PayAdTimes{this, "PayAdTimes"};                // pack that is paid with videos, watched so far

    // Today
    Tessel::Prop<int> AdDimondTimes{this, "AdDimondTimes"};
    Tessel::Prop<int> FreeDimondTimes{this, "FreeDimondTimes"};
    Tessel::Prop<int> FreeGoldTimes{this, "FreeGoldTimes"};
    Tessel::Prop<int> AdGoldTimes{this, "AdGoldTimes"};
    Tessel::Prop<int> AdTicketTimes{this, "AdTicketTimes"};
    Tessel::Prop<int> BuyTicketWithDiamondTimes{this, "BuyTicketWithDiamondTimes"};

    // Money spent, in cents: since the first day, and by UTC days since 1970
    Tessel::Prop<int> RechageAmount{this, "RechageAmount"};
    Tessel::Prop<Counts> DailyRechage{this, "DailyRechage"};

    // Cards end at a Unix second; 0: never owned
    Tessel::Prop<std::int64_t> MonthCardDeadline{this, "MonthCardDeadline"};
    Tessel::Prop<std::int64_t> AdMonthCardDeadline{this, "AdMonthCardDeadline"};
    Tessel::Prop<std::int64_t> LastMonthCardReceiveTime{this, "LastMonthCardReceiveTime"};
    Tessel::Prop<float> MonthCardRechargeAmount{this, "MonthCardRechargeAmount"};
    Tessel::Prop<bool> IsMonthCardShown{this, "IsMonthCardShown"};  // the diamond card has introduced itself

    // The first purchase, by offer: FirstRechargeCfg
    Tessel::Prop<std::vector<int>> NewFirstRechargeBuyIds{this, "NewFirstRechargeBuyIds"};
    Tessel::Prop<eng::OrderedMap<int, std::vector<int>>> NewFirstRechargeReceive{this,
                                                                                 "NewFirstRechargeReceive"};  // days
    Tessel::Prop<eng::OrderedMap<int, Date>> NewFirstRechargeBuyTime{this, "NewFirstRechargeBuyTime"};
    Tessel::Prop<Date> FirstRechargePopTime{this, "FirstRechargePopTime"};

    // The growth fund: its levels by kind, and those rewarded by kind and campaign level
    Tessel::Prop<eng::OrderedMap<int, std::vector<int>>> AllFundBuy{this, "AllFundBuy"};
    Tessel::Prop<eng::OrderedMap<int, eng::OrderedMap<int, std::vector<int>>>> AllFundReceive{this, "AllFundReceive"};

    // Other offers
    Tessel::Prop<int> IsPotatoGiftBuy{this, "IsPotatoGiftBuy"};
    Tessel::Prop<Date> PotatoGiftPopTime{this, "PotatoGiftPopTime"};
    Tessel::Prop<eng::OrderedMap<int, Date>> BossTreasurePopDic{this, "BossTreasurePopDic"};  // ShopGiftPackCfg, opened
    Tessel::Prop<std::vector<int>> BuyBossTreasureIds{this, "BuyBossTreasureIds"};
    Tessel::Prop<std::vector<int>> ChapterAchievement{this, "ChapterAchievement"};
    Tessel::Prop<std::vector<int>> OldGift{this, "OldGift"};          // packs whose mark of a new one was seen
    Tessel::Prop<std::vector<int>> GetCodeIds{this, "GetCodeIds"};    // GiftCodeCfg
    Tessel::Prop<Counts> GiftPackLoopDict{this, "GiftPackLoopDict"};  // by DailyGiftPackType
    Tessel::Prop<Counts> GiftPackRefreshCountDict{this, "GiftPackRefreshCountDict"};

    // Events
    Tessel::Prop<Date> SevenUnlockTime{this, "SevenUnlockTime"};  // of the tasks of the first seven days
    Tessel::Prop<Date> SevenActivityPopTime{this, "SevenActivityPopTime"};
    Tessel::Prop<Counts> ActivitStartTime{this, "ActivitStartTime"};  // Unix second by kind

    // Kept for older versions
    Tessel::Prop<eng::OrderedMap<std::string, int>> EndlessGift{this, "EndlessGift"};
    Tessel::Prop<std::vector<int>> EndlessGiftStartTime{this, "EndlessGiftStartTime"};
    Tessel::Prop<Counts> BuildingRedDot{this, "BuildingRedDot"};
    Tessel::Prop<bool> CanPetShow{this, "CanPetShow"};
    Tessel::Prop<int> BuyAreneTicketWithDiamondTimes{this, "BuyAreneTicketWithDiamondTimes"};
    Tessel::Prop<bool> IsFirstRecharge{this, "IsFirstRecharge"};
    Tessel::Prop<Date> FirstRechargeTime{this, "FirstRechargeTime"};
    Tessel::Prop<std::vector<int>> FirstRechargeReceive{this, "FirstRechargeReceive"};

    // The speed that he has chosen for battles
    void SwitchSpeed();
    int GetSpeedIndex() const;      // always one that exists
    float GetCurShowSpeed() const;  // 1 or 2, as he reads it
    float GetCurTimeSpeed() const;  // what the clock runs at

private:
    bool OnCompatible(const eng::Json& stored, int oldVer) override;
};

}
