#pragma once

#include "framework/BaseManager.h"
#include "meta/player/Define.h"
#include "meta/player/PlayerDB.h"

namespace MainGame {

// The player's profile, and which parts of the game are open to him.
class PlayerManager : public Tessel::BaseManager<PlayerManager> {
public:
    PlayerManager();
    void Init() override;

    PlayerDB& PlayerData;

    int GetLv() const { return PlayerData.Lv; }
    int GetEXP() const;
    int GetTickLimit() const;  // tickets do not grow back beyond this

    // What was gained and spent since the first day.
    int GetAcquiredItemsNum(int item) const;
    int GetCostItemsNum(int item) const;
    void UpdateGetItmesNum(int item, int more);
    void UpdateCostItmesNum(int item, int more);

    int GetGiftTimes(int gift) const;          // how often this pack was taken: ShopGiftPackCfg
    int GetExchangeTimes(int exchange) const;  // ActivityExchangeCfg
    void CountRecharge(int cents);             // money was spent

    bool CheckGuideComplete(int step) const;  // of the tutorial

    // Whether a part of the game is open. If it is not, `why` learns the condition that fails.
    bool CheckSystemUnlock(ZavUroz::PlayerSystemUnlock, ZavUroz::SystemUnlockStruct* why = nullptr);
    bool CheckSystemCanShow(ZavUroz::PlayerSystemUnlock);  // open, or shown with a lock
    std::string GetSystemUnlockIcon(ZavUroz::PlayerSystemUnlock) const;

private:
    void RenewDailyGifts();
    bool CheckUnlockCondition(int type, int parameter, ZavUroz::SystemUnlockStruct& why) const;
};

}
