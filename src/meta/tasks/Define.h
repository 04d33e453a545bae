#pragma once

#include "engine/events.h"

// Tasks: their kinds and states, how lists show them, and the events that only they count. What else they count is told
// by the features that it belongs to.
namespace ZavUroz {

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

// A task and a box of a task list, as their cells show them.
struct TaskRewardItem {
    int Id{};
    int Num{};
    int Quality{};
    std::string Icon;
};

struct TaskItem {
    int TaskId{};
    bool IsUnlock{};
    std::string Title;
    std::vector<int> Progress;  // done, wanted
    TaskDefine::State State{};
    std::vector<TaskRewardItem> RewardList;
};

struct TaskBoxShow {
    int Activity{};
    TaskDefine::TaskBoxState State{};
    bool Up{};
    int ItemId{};
    int Num{};
};

struct OnTaskDataRefresh {
    TaskDefine::SubTaskType Type{};
};
struct OnKillMonster {
    int Num{};
};

namespace EventConfig {
inline constexpr eng::Event<ZavUroz::OnTaskDataRefresh> OnTaskDataChanged{504};
inline constexpr eng::Event<> OnTaskRedPointEvent{907};
inline constexpr eng::Event<ZavUroz::OnKillMonster> OnKillMonster{914};
inline constexpr eng::Event<> OnPlantHarvest{945};
inline constexpr eng::Event<> OnBeeAllocate{946};
}
}
