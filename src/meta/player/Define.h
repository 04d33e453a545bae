#pragma once

#include "engine/events.h"
#include "engine/fields.h"

// The player: which parts of the game are open to him, his limits, and what his profile tells.
namespace ZavUroz {

enum class SystemUnlockCondition { Default, PassLv, Build, PlayerLv };
enum class PlayerSystemUnlock {  // SystemUnlockCfg.ID; also the ids of the city's buttons
    Friend,
    Task7Day,
    FirstRecharge,
    MonthCard,
    AdMonthCard,
    DailyGiftPack,
    PiggyBank,
    Fund,
    PotatoGift,
    Mail,
    Setting,
    Bag,
    CheckIn7,
    TaskDay,
    AFK,
    GiftPackPush,
    ServerLaunchCarnival,
    TaskWeek,
    Shop,
    FightBoss,
    FightPastChallenge,
    Power,
    FightDay,
    Chip,
    QuickReward,
    Hero1,
    Hero2,
    Hero3,
    Hero4,
    Hero5,
    Hero6,
    Hero7,
    Hero8,
    Equip,
    BattleActivity,
    RichGame,
    VirusHome,
    DeathChallenge,
    XEquipBox,
    CombatSpeed,
    Arena,
    PVP,
    DivineTree,
    BossTreasure,
    TeamUp,
    AutoMixLevel,
    Garden,
};
NAMES(PlayerSystemUnlock, Friend, Task7Day, FirstRecharge, MonthCard, AdMonthCard, DailyGiftPack, PiggyBank, Fund,
      PotatoGift, Mail, Setting, Bag, CheckIn7, TaskDay, AFK, GiftPackPush, ServerLaunchCarnival, TaskWeek, Shop,
      FightBoss, FightPastChallenge, Power, FightDay, Chip, QuickReward, Hero1, Hero2, Hero3, Hero4, Hero5, Hero6,
      Hero7, Hero8, Equip, BattleActivity, RichGame, VirusHome, DeathChallenge, XEquipBox, CombatSpeed, Arena, PVP,
      DivineTree, BossTreasure, TeamUp, AutoMixLevel, Garden)

namespace GameConfig {
namespace PlayerConfig {
inline constexpr int NameMaxLength = 12;
inline constexpr int ChangeNameDiamond = 100;
inline constexpr int ReStartTime = 300;  // seconds
}
namespace Community {
inline constexpr int FacebookAward = 300, FeedbackAward = 200;  // diamonds
}
namespace RewardLv {
inline constexpr int SettingFacebook = 10000, Email = 4;
}
namespace OldUser {  // the notice for players of the first releases
inline constexpr int RewardDropId = 10109;
inline constexpr const char* AnnouncementLanguageKey_Google = "Notice_text_Google";
inline constexpr const char* AnnouncementLanguageKey_Apple = "Notice_text_Apple";
inline constexpr const char* AnnouncementTitle = "Notice_title";
inline constexpr const char* AnnouncementBtnCaption = "Notice_obtain";
inline constexpr const char* Announcement = "Notice_tips";
inline constexpr int AnnouncementDalyTime = 1000;  // ms
}
}

// Why a part of the game is still closed.
struct SystemUnlockStruct {
    SystemUnlockCondition Type{};
    int UnlockLv{};
    std::string NameKey;
    std::string SystemName;
};

struct SystemFirstUnlock {
    std::string Name;
};  // of PlayerSystemUnlock

namespace EventConfig {
inline constexpr eng::Event<> CityLvUp{501};
inline constexpr eng::Event<> EXPChange{502};
inline constexpr eng::Event<> OnProsperityUpgrade{909};
inline constexpr eng::Event<> OnLogin{915};
inline constexpr eng::Event<ZavUroz::SystemFirstUnlock> SystemUnlockFirst{1901};
}
}
