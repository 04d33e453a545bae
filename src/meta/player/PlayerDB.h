#pragma once

#include "data/DataBlock.h"

namespace MainGame {

// Who the player is and what he has done so far.
class PlayerDB : public Tessel::DataBlock {
public:
    PlayerDB() : DataBlock("PlayerDB", 3) {}

    Tessel::Prop<int> Lv{this, "Lv", 1};
    Tessel::Prop<int> IsOldUser{this, "IsOldUser", -1};  // 1: began before the garden; -1: not decided yet
    Tessel::Prop<int> IsFirstCombatComplete{this, "IsFirstCombatComplete"};  // 0: the game begins with a battle
    Tessel::Prop<int> LastLoginTime{this, "LastLoginTime", -1};              // game day of the last reset; -1: none yet
    Tessel::Prop<int> LoginDays{this, "LoginDays"};
    Tessel::Prop<int> OfflineTime{this, "OfflineTime"};  // Unix second at which the game was last known to run

    Tessel::Prop<int> ShowAnnouncement{this, "ShowAnnouncement", 1};  // 1: today's news have not been shown yet

    // Since the first day: item, count
    Tessel::Prop<eng::OrderedMap<int, int>> GetItmesNum{this, "GetItmesNum"};
    Tessel::Prop<eng::OrderedMap<int, int>> CostItemsNum{this, "CostItemsNum"};

    // Money spent, in cents: since the first day, and by UTC days since 1970
    Tessel::Prop<int> RechageAmount{this, "RechageAmount"};
    Tessel::Prop<eng::OrderedMap<int, int>> DailyRechage{this, "DailyRechage"};

    Tessel::Prop<eng::OrderedMap<int, int>> GiftTimes{this, "GiftTimes"};          // ShopGiftPackCfg, times taken
    Tessel::Prop<eng::OrderedMap<int, int>> ExchangeTimes{this, "ExchangeTimes"};  // ActivityExchangeCfg, times made
    Tessel::Prop<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};    // rewarded videos

    // Parts of the game that were found open: PlayerSystemUnlock
    Tessel::Prop<eng::OrderedMap<int, bool>> SystemUnlockFlag{this, "SystemUnlockFlag"};

    Tessel::Prop<int> SpeedIndex{this, "SpeedIndex"};                             // of battles: GameConfig::CombatSpeed
    Tessel::Prop<int> ChallengeTimes{this, "ChallengeTimes"};                     // campaign battles begun in the city
    Tessel::Prop<int> IsPictorialBookShow{this, "IsPictorialBookShow"};           // 1: the picture book was open once
    Tessel::Prop<std::vector<int>> ConditionGuideIds{this, "ConditionGuideIds"};  // steps of the tutorial that are done
};

}
