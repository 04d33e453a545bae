#pragma once

#include "framework/BaseManager.h"
#include "meta/common/Records.h"
#include "meta/player/Define.h"
#include "meta/player/PlayerDB.h"

namespace ZavUroz {
struct PlayerIconCfg;
struct SystemUnlockCfg;
}

namespace MainGame {

enum class PlayerIconType { Avatar = 1, Frame };

// The player's profile, and which parts of the game are open to him.
class PlayerManager : public BaseManager<PlayerManager> {
public:
    PlayerManager();
    void Init() override;
    void EnterScene(BaseScene*) override;

    PlayerDB& PlayerData;

    int GetLv() const { return PlayerData.Lv; }
    int GetEXP() const;
    std::string GetPlayerName();                // makes one up for a new player
    std::int64_t GetRegistTimestamp() const;    // of the first start
    int GetTickLimit() const;                   // tickets do not grow back beyond this
    float GetAFKAdd() const;                    // more idle income: 0.2 is a fifth
    bool CheckGuideComplete(int step) const;    // of the tutorial
    eng::Task<> ChangeAccount(bool isDeleted);  // this device forgets the player, and the game ends

    // Whether a part of the game is open. If it is not, `why` learns the condition that fails. One that is announced by
    // a notice counts as open for its buttons (`isPushUnlock`) once the player has seen that.
    bool CheckSystemUnlock(ZavUroz::PlayerSystemUnlock, ZavUroz::SystemUnlockStruct* why = nullptr,
                           bool isPushUnlock = false);
    bool CheckSystemCanShow(ZavUroz::PlayerSystemUnlock);  // open, or shown with a lock
    std::string GetSystemUnlockIcon(ZavUroz::PlayerSystemUnlock);
    const ZavUroz::SystemUnlockCfg* SystemUnlock(ZavUroz::PlayerSystemUnlock);  // its row; logged when missing
    // What the player must do first, for him to read; also as a tip.
    std::string SystemUnlockHud(const ZavUroz::SystemUnlockStruct& why, bool isShowHud, bool showSystemName) const;

    // Avatars and frames: PlayerIconCfg
    void UpdateAvatorUnlockState();  // whatever he has won by now
    bool IsNewUnlockAvatar(int id) const { return PlayerData.NewUnlockAvatarList->has(id); }
    void RemoveNewUnlockAvatar(int id) { PlayerData.NewUnlockAvatarList.Edit().erase(id); }
    const ZavUroz::PlayerIconCfg* GetPlayerAvatar();
    const ZavUroz::PlayerIconCfg* GetPlayerAvatarFrame();
    static const ZavUroz::PlayerIconCfg* GetIconCfgOrDefault(int id, PlayerIconType);  // of another player
    void UseIcon(const ZavUroz::PlayerIconCfg&);                                       // if he has won it
    static bool HasIconOf(int item);  // another one of this item would bring him nothing
    int RenamePrice() const;          // diamonds; the first time is free
    void Rename(std::string name);    // paid for already
    eng::Signal<> FaceChanged;        // his name, avatar or frame

    // How often something was done since the first day. For the last three, 0 asks for all kinds together.
    int GetAcquiredItemsNum(int item) { return Times(PlayerData.GetItmesNum, item); }
    int GetCostItemsNum(int item) { return Times(PlayerData.CostItemsNum, item); }
    int GetGiftTimes(int gift) { return Times(PlayerData.GiftTimes, gift); }                  // ShopGiftPackCfg
    int GetExchangeTimes(int exchange) { return Times(PlayerData.ExchangeTimes, exchange); }  // ActivityExchangeCfg
    int GetPayAdTimes(int what) { return Times(PlayerData.PayAdTimes, what); }
    int GetCollectTimes(int resource) { return TimesOrAll(PlayerData.CollectResTimes, resource); }
    int GetOpenTreasureBox(int box) { return TimesOrAll(PlayerData.OpenTreasureBoxTimes, box); }
    int GetHeroUpgradeTimes(int family) { return TimesOrAll(PlayerData.HeroUpgradeTimes, family); }

    void UpdateGetItmesNum(int item, int more) { Count(PlayerData.GetItmesNum, item, more); }
    void UpdateCostItmesNum(int item, int more) { Count(PlayerData.CostItemsNum, item, more); }
    void UpdateOpenTreasureBox(int box, int more) { Count(PlayerData.OpenTreasureBoxTimes, box, more); }
    void UpdateHeroUpgradeTimes(int family, int more) { Count(PlayerData.HeroUpgradeTimes, family, more); }
    void UpdateHeroComposeTimes(const ZavUroz::ItemCounts& made);
    void UpdateFruitComposeTimes(const ZavUroz::ItemCounts& made);
    void CountRecharge(int cents);  // money was spent

    // When the tasks of the first seven days began: now, or with the first start.
    void SetSevenUnlockTime(bool isNow);
    std::int64_t GetSevenTime();  // seconds since then

    // The news of this version, and its preview, are rewarded once.
    bool CanReceiveAnnouncementReward();
    bool CanReceiveVersionPreviewReward() const;

private:
    static int Times(Prop<Counts>&, int key);  // what was never counted is counted from now on
    static int TimesOrAll(Prop<Counts>&, int key);
    static void Count(Prop<Counts>&, int key, int more);
    void RenewDailyGifts();
    void ForgetFuture();
    void UseVouchers();
    void ReadUnlocks();
    bool CheckUnlockCondition(int type, int parameter, ZavUroz::SystemUnlockStruct& why) const;
    const ZavUroz::PlayerIconCfg* Chosen(Prop<int>& id, PlayerIconType);

    eng::Sub gained_;
    std::vector<const ZavUroz::SystemUnlockCfg*> systemUnlocks_;  // by PlayerSystemUnlock; read at first use
};

// One of the two month cards is running.
bool IsMonthCardValid(std::int64_t deadline);

}
