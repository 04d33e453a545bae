#pragma once

#include "engine/fields.h"

// The kinds and states that the whole game shares. Saved data and tables hold their numbers, so a number never changes.
namespace ZavUroz {

// Rewards and items
enum class RewardType { Item = 0, Hero = 1, DivineTreeFruit = 2, Bee = 9, Flowerpot = 10, UnDefined = 100 };
enum class ResourceType {  // ItemsCfg.Type
    Other = 0,
    Currency = 1,
    Production = 2,
    EquipCompose = 3,
    EquipUpgrade = 4,
    BuildingItem = 5,
    BoxKey = 6,
    HeroCompose = 7,
    HeroUpgrade = 8,
    Bee = 9,
    Pot = 10,
    RandomDrop = 100,
    RandomDropMap = 101,
    SelectDrop = 201,
};
enum class EDropType { DAdedSkill = 1, Common = 2, DAdedCoin = 3, XRandomBox = 4 };  // DropCfg.Type
enum class EQuality { Gray = 1, Green, Blue, Purple, Gold, Red };
enum class ShowRewardType { PopWin, FlyAnim };
enum class SeniorRewardShowType { None, Once, Always };  // the column FirstShow: a reveal of its own
enum class TipNeedType {
    Items = 1,
    MainCityLv,
    PlayerLv,
    People,
    Hero,
    Chip,
    Pet,
    Building,
    QianDai,
    DivineTreeFruit,
};
enum class ResLackPop {  // where a shortage was noticed
    ShopDiamond = 1,
    ShopGold = 2,
    AFK = 4,
    CombatMain = 5,
    ShopDaily = 6,
    PastWars = 7,
    CombatDaily = 8,
    TaskDaily = 9,
    DailyGiftPack = 10,
};

// Heroes
enum class SortModeType { Quality, Type, Level };

// Tasks
namespace TaskDefine {
enum class SubTaskType {
    MainTask = 0,
    DailyTask = 1,
    WeeklyTask = 2,
    SevenDayTask = 3,
    RichTempleTask = 4,
    Carnival = 5,
    SevenDayWelfare = 33,
};
enum class State { Skip = 1, Completed, Receive };
enum class ShowState { Completed = 1, UnCompleted, Lock, Receive };
enum class TaskType {  // TaskCfg.MissionType
    Level = 3,
    LevelLayer = 4,
    HeroUpgrade = 5,
    GetItems = 6,
    PowerUpgrade = 7,
    Challenge = 8,
    PlayerLV = 9,
    BuyShopGoods = 11,
    OpenTreasureBox = 12,
    GoldCost = 14,
    DiamondCost = 15,
    KillMonster = 16,
    Login = 17,
    ConsumeTicket = 18,
    WatchAdvertisement = 19,
    HeroUpgradeTimes = 21,
    BattleHero = 22,
    DailyChallenge = 25,
    PastWars = 32,
    Recharge = 36,  // amounts paid
    AllPeriodTask = 37,
    CumulativeRechargeDays = 38,  // days with a payment
    Patrol = 39,
    CumulativeHeroLevel = 40,
    ActivateTree = 41,
    FruitAttach = 42,
    FruitCompose = 43,
    HeroCompose = 44,
    HeroTotalLV = 45,
    HeroLVCount = 46,
    DevilsTimes = 47,
    DevilsDamageOnce = 48,
    DevilsTotal = 49,
    HarvestPlant = 50,
    AllocateBee = 51,
};
enum class TaskInitType { AllTime = 1, Start, Intraday };  // since when a task counts
enum class TaskBoxState { Opened = 1, Available, Deficiency };
}

// City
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
enum class OpenSimState {  // the window that the city opens by itself when it is entered next
    Default,
    TechWin,
    DailyChallenge,
    Trial,
    PastWars,
    Relic,
    BattleActivity,
    VirusHome,
    Arena,
    Hero,
    PVP,
    Devil,
    PPVE,
};
enum class EMainBtnTag { Shop = 1, Hero, Combat, Test, DivineTree, Tech };
enum class ECityLeftBtn {
    Task7Day = 1,
    FirstRecharge,
    MonthCard,
    AdMonthCard,
    DailyGiftPack,
    PiggyBank,
    Fund,
    PotatoGift,
    BossTreasure = 43,
};
enum class ECityRightBtn { Bag = 11, CheckIn7, TaskDay, AFK };
enum class ECityRightTopBtn { Friend = 0, Setting = 10, Mail = 9 };
enum class BtnState { HideRedPoint, ShowRedPonit, Lock, Hide, New };
enum class ActivePosition { None = 0, Left = 1, Right = 2, RightTop = 3, Up = 99 };  // ActiveCenterCfg.Position
enum class ChallengeView { VirusHome = 1, PastWars, FightDay, TeamUp, Arena, Pvp };
enum class DailyChallengeState { Challengeable = 1, Purchasable, UnChallengeable };
enum class EnterGamePopView {  // what waits to be shown when the city is entered
    ChapterUnlock,
    PlayerUpgrade,
    CheckIn,
    PotatoGift,
    FirstRecharge,
    PiggyBank,
    GiftPackPush,
    FuncUnlock,
    MonthCard,
    AdMonthCard,
    MonthCardReward,
    ChapterGift,
    BossTreasure,
    SevenActivity,
    ContinueCombat,
};

// Shop and offers
enum class EShopModule { ChapterGift, Box, Diamond, Gold, DailyShop };
enum class TreasureBoxType { Any = 0, Normal = 1, Superior = 2, Pet = 3, SuperiorPet = 4, S = 101, Fruit = 102 };
NAMES(TreasureBoxType, Any, Normal, Superior, Pet, SuperiorPet, S, Fruit)
enum class ShopCurrencyType { Advertising, Gold, Diamond };
enum class FirstChargeType { Normal = 1, Middle, High };
enum class FundLevel { FundFree, FundBase, FundPremium };
enum class SeasonPassLevel { SeasonPassFree, SeasonPassBase, SeasonPassPremium };
enum class MonthCardType { AD = 1, Diamond };
enum class MonthCardDurationType { Week = 101, Month, Season, Forever };
enum class PurchaseType {  // MoneyTemplateCfg.ForPart: who delivers what was paid
    FirstRecharge = 1,
    MonthCard = 2,
    Fund = 3,
    PigBank = 4,
    Shop = 5,
    SeasonPass = 6,
    PushGiftPack = 7,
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

// The keys of SoundTableCfg
enum class SoundNameDefine {
    Loading = 1,
    BackgroundMusic,
    BattleBackgroundMusic,
    ResourcesForSale,
    OrderCompleted,
    ClickTheButton,
    BattleVictory,
    BattleLost,
    ClickOnOpenSpace,
    LevelUp,
    HeroHit,
    HeroCure,
    BossWarning,
    Bosswave,
    BossBrith,
    ExpAdd,
    CityLevelUp,
    EquipUpgrade,
    ShopBuy,
    StorySound,
    RewardItem,
    BattleBagGroundMusic,
    BattleStartDrag,
    BattleEndDrag,
    BattleMix,
    GetCoins,
    TurnAnim,
    TurnSelect,
};
NAMES(SoundNameDefine, Loading, BackgroundMusic, BattleBackgroundMusic, ResourcesForSale, OrderCompleted,
      ClickTheButton, BattleVictory, BattleLost, ClickOnOpenSpace, LevelUp, HeroHit, HeroCure, BossWarning, Bosswave,
      BossBrith, ExpAdd, CityLevelUp, EquipUpgrade, ShopBuy, StorySound, RewardItem, BattleBagGroundMusic,
      BattleStartDrag, BattleEndDrag, BattleMix, GetCoins, TurnAnim, TurnSelect)
}
