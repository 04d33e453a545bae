#pragma once

#include "meta/common/Records.h"
#include "meta/tables/Cells.h"

// Check-in, timed activities and tasks.
namespace ZavUroz {

// A check-in calendar.
struct CheckInComplexCfg {
    int ID{};
    int CheckInType{};
    int GroupID{};      // CheckInDayCfg.GroupID
    int DayType{};      // 1 days since the first check-in, else number of check-ins
    int RefreshTime{};  // further loops; 99: endless
};
FIELDS(CheckInComplexCfg, ID, CheckInType, GroupID, DayType, RefreshTime)

// A day of a check-in calendar.
struct CheckInDayCfg {
    int ID{};
    int GroupID{};
    int Loop{};       // from 1
    int DayTime{};    // from 1
    int DayReward{};  // DropCfg
};
FIELDS(CheckInDayCfg, ID, GroupID, Loop, DayTime, DayReward)

// A round of a timed activity.
struct ActiveCenterCfg {
    int ID{};
    std::string ActiveName;  // text key
    std::string ActiveDis;   // text key
    std::string ActiveRule;  // text key
    std::string ActiveIcon;
    std::string ActiveUI;    // window
    int ActiveType{};        // EActivityType
    Ints EndDeleteItem;      // ItemsCfg taken away at its end
    int Position{};          // ActiveDefine::ActivePosition
    int CountDown{};         // 1: shown
    Texts GroupPara;         // group, place in it, icon, title, window, its title, its rules
    int RegisterDuration{};  // days since registration that open it; 0: at once
    std::string Time;        // yyyyMMddHHmm at UTC+8; empty: never
    int NeedLevel{};         // player level
    int Duration{};          // days
    int RoundID{};           // key of the activity's own tables
};
FIELDS(ActiveCenterCfg, ID, ActiveName, ActiveDis, ActiveRule, ActiveIcon, ActiveUI, ActiveType, EndDeleteItem,
       Position, CountDown, GroupPara, RegisterDuration, Time, NeedLevel, Duration, RoundID)

// The reward of a range of ranks.
struct ActiveRankCfg {
    int ID{};
    int ActiveID{};  // EActivityType
    int RankGroup{};
    Ints Rank;      // first, last
    int Reward{};   // DropCfg
    int EmailID{};  // EmailCfg
};
FIELDS(ActiveRankCfg, ID, ActiveID, RankGroup, Rank, Reward, EmailID)

// A round of the lucky wheel.
struct ActiveSecretTreasureCfg {
    int ID{};
    std::vector<IdAndCount> Consume;  // for one draw, for five
    int FreeTime{};                   // hours between two free draws
    int TurntableReward{};            // DropCfg
    int FinalReward{};                // item
    int ExchangeItem{};               // item
    int LuckLimit{};
    IntRows TotalReward;  // [draws, DropCfg]
    int ExchangeID{};     // ActiveSecretTreasureExchangeCfg.ExchangeID
};
FIELDS(ActiveSecretTreasureCfg, ID, Consume, FreeTime, TurntableReward, FinalReward, ExchangeItem, LuckLimit,
       TotalReward, ExchangeID)

// What the wheel's coins buy.
struct ActiveSecretTreasureExchangeCfg {
    int ID{};
    int ExchangeID{};
    IdAndCount Reward, Consume;
    int Limit{};
};
FIELDS(ActiveSecretTreasureExchangeCfg, ID, ExchangeID, Reward, Consume, Limit)

// A task of an activity.
struct ActiveTaskCfg {
    int ID{};
    int TaskGroupID{};         // ActiveCenterCfg.RoundID
    std::string TipsLanguage;  // text key of the tasks
    int MissionType{};         // TaskDefine::TaskType
    Ints Paragram;
    int RefreshType{};         // TaskDefine::TaskInitType
    int TaskShowCondition{};   // 1: after another task
    int ConditionParameter{};  // ActiveTaskCfg
    int TaskRefresh{};         // 0 once a round, 1 daily, else every so many days
    std::string TaskRefreshIcon;
    int Reward{};  // DropCfg
};
FIELDS(ActiveTaskCfg, ID, TaskGroupID, TipsLanguage, MissionType, Paragram, RefreshType, TaskShowCondition,
       ConditionParameter, TaskRefresh, TaskRefreshIcon, Reward)

// A round of the treasure hunt.
struct ActiveTemplate02Cfg {
    int ID{};
    std::vector<IdAndCount> Consume;  // for one draw, for ten
    Ints GameLoopID;                  // board of each loop; the last one repeats
    IntRows TotalReward;              // [loops, DropCfg, not read]
};
FIELDS(ActiveTemplate02Cfg, ID, Consume, GameLoopID, TotalReward)

// A row of a treasure board.
struct ActiveTemplate02_WaveCfg {
    int ID{};
    int GameLoopID{};   // board
    int WaveID{};       // row, from 1
    int WaveGroupID{};  // ActiveTemplate02_WaveRewardCfg.WaveGroupID
};
FIELDS(ActiveTemplate02_WaveCfg, ID, GameLoopID, WaveID, WaveGroupID)

// A treasure on such a row.
struct ActiveTemplate02_WaveRewardCfg {
    int ID{};
    int WaveGroupID{};
    int ItemsID{};  // reward
    int ItemsNum{};
    int LimitNum{};     // how often it is found
    int Probability{};  // weight
};
FIELDS(ActiveTemplate02_WaveRewardCfg, ID, WaveGroupID, ItemsID, ItemsNum, LimitNum, Probability)

// What an activity's coins buy.
struct ActivityExchangeCfg {
    int Id{};
    int Activity{};
    IdAndCount ExchangeItem;
    int Reward{};  // DropCfg with one item
    int LimitType{};
    int Type{};  // most exchanges
};
FIELDS(ActivityExchangeCfg, Id, Activity, ExchangeItem, Reward, LimitType, Type)

// A task.
struct TaskCfg {
    int ID{};
    std::string TipsLanguage;  // text key of the tasks
    int MissionType{};         // TaskDefine::TaskType
    Ints Paragram;             // of the kind
    int RefreshType{};         // TaskDefine::TaskInitType
    int Reward{};              // DropCfg
};
FIELDS(TaskCfg, ID, TipsLanguage, MissionType, Paragram, RefreshType, Reward)

// A set of tasks with boxes for its points.
struct TaskComplexCfg {
    int ID{};
    int TaskType{};        // TaskDefine::SubTaskType
    IntRows SubTaskID;     // TaskCfg: one list for each day
    IntRows ActivenesLv;   // [box, points]
    Ints ActivenesReward;  // DropCfg for each box
    Ints ActivenesRewardIcon;
};
FIELDS(TaskComplexCfg, ID, TaskType, SubTaskID, ActivenesLv, ActivenesReward, ActivenesRewardIcon)

// A chapter of main tasks.
struct TaskMainCfg {
    int ID{};
    std::string SortLanguage;   // text key of the tasks
    std::string NameLanguage;   // text key of the tasks
    std::string StoryLanguage;  // text key of the tasks
    std::string Picture;
    Ints SubtaskID;  // TaskCfg
    int Reward{};    // DropCfg
};
FIELDS(TaskMainCfg, ID, SortLanguage, NameLanguage, StoryLanguage, Picture, SubtaskID, Reward)
}
