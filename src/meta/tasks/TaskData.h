#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// How far the player has come with one task.
struct NewTaskStruct {
    int TaskID{};
    int IsNew{1};  // kept for older versions
    int IsCompleted{};
    int IsReceive{};  // its reward was claimed
    int Progress{};
};
FIELDS(NewTaskStruct, TaskID, IsNew, IsCompleted, IsReceive, Progress)

using Tasks = eng::OrderedMap<int, NewTaskStruct>;  // by TaskCfg

class MainTaskData : public DataBlock {
public:
    MainTaskData() : DataBlock("MainTask") {}

    Prop<int> Chapter{this, "Chapter"};        // TaskMainCfg; one past the last: all are done
    Prop<int> MainTaskID{this, "MainTaskID"};  // kept for older versions
    Prop<Tasks> MainTasks{this, "MainTasks"};
    Prop<Tasks> DailyTasks{this, "DailyTasks"};
    Prop<Tasks> WeeklyTasks{this, "WeeklyTasks"};
    Prop<Tasks> SevenDayTasks{this, "SevenDayTasks"};
    Prop<Tasks> SevenDayWelfareTasks{this, "SevenDayWelfareTasks"};
    Prop<Tasks> RichTempleTasks{this, "RichTempleTasks"};
    Prop<Tasks> CarnivalTasks{this, "CarnivalTasks"};
    Prop<std::vector<bool>> DailyReward{this, "DailyReward"};  // boxes that were claimed
    Prop<std::vector<bool>> WeeklyReward{this, "WeeklyReward"};
    Prop<std::vector<bool>> SevenDayReward{this, "SevenDayReward"};
};

// What the player's counters stood at when the game day began: the rest is from today.
class IntradayData : public DataBlock {
public:
    using Counts = eng::OrderedMap<int, int>;
    IntradayData() : DataBlock("IntradayDB") {}

    Prop<int> Recharge{this, "Recharge"};
    Prop<int> DailyChallengeTimes{this, "DailyChallengeTimes"};
    Prop<int> PatrolTimes{this, "PatrolTimes"};
    Prop<int> PlantHarvestTimes{this, "PlantHarvestTimes"};
    Prop<int> BeeAllocateTimes{this, "BeeAllocateTimes"};
    Prop<int> GetMainLevelBoxTimes{this, "GetMainLevelBoxTimes"};  // kept for older versions
    Prop<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};
    Prop<int> LoginDays{this, "LoginDays"};
    Prop<int> KillMonsterNum{this, "KillMonsterNum"};
    Prop<int> BuyShopGoodsTimes{this, "BuyShopGoodsTimes"};
    Prop<int> MainLevelChallengeTimes{this, "MainLevelChallengeTimes"};
    Prop<std::vector<int>> TalentCounts{this, "TalentCounts", {0, 0}};  // technologies: normal, special
    Prop<Counts> GetItemsNum{this, "GetItemsNum"};
    Prop<Counts> OpenTreasureBoxTimes{this, "OpenTreasureBoxTimes"};
    Prop<Counts> HeroUpgradeTimes{this, "HeroUpgradeTimes"};
    Prop<Counts> CostItemsNum{this, "CostItemsNum"};
    Prop<Counts> FruitComposeTimes{this, "FruitComposeTimes"};
    Prop<Counts> HeroComposeTimes{this, "HeroComposeTimes"};

    void ResetData();  // a new day, which the player's login days count already
};

}
