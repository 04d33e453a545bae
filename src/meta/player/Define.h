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
}
namespace Community {
inline constexpr int FeedbackAward = 200;  // diamonds
}
namespace RewardLv {
inline constexpr int Email = 4;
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
    std::string Name;  // of PlayerSystemUnlock
};

namespace EventConfig {
inline constexpr eng::Event<> CityLvUp{501};
inline constexpr eng::Event<> EXPChange{502};
inline constexpr eng::Event<> OnProsperityUpgrade{909};
inline constexpr eng::Event<> OnLogin{915};
inline constexpr eng::Event<ZavUroz::SystemFirstUnlock> SystemUnlockFirst{1901};
}
}
