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

class MainTaskData : public Tessel::DataBlock {
public:
    MainTaskData() : DataBlock("MainTask") {}

    Tessel::Prop<int> Chapter{this, "Chapter"};        // TaskMainCfg; one past the last: all are done
    Tessel::Prop<int> MainTaskID{this, "MainTaskID"};  // kept for older versions
    Tessel::Prop<Tasks> MainTasks{this, "MainTasks"};
    Tessel::Prop<Tasks> DailyTasks{this, "DailyTasks"};
    Tessel::Prop<Tasks> WeeklyTasks{this, "WeeklyTasks"};
    Tessel::Prop<Tasks> SevenDayTasks{this, "SevenDayTasks"};
    Tessel::Prop<Tasks> SevenDayWelfareTasks{this, "SevenDayWelfareTasks"};
    Tessel::Prop<Tasks> RichTempleTasks{this, "RichTempleTasks"};
    Tessel::Prop<Tasks> CarnivalTasks{this, "CarnivalTasks"};
    Tessel::Prop<std::vector<bool>> DailyReward{this, "DailyReward"};  // boxes that were claimed
    Tessel::Prop<std::vector<bool>> WeeklyReward{this, "WeeklyReward"};
    Tessel::Prop<std::vector<bool>> SevenDayReward{this, "SevenDayReward"};
};

// What the player's counters stood at when the game day began: the rest is from today.
class IntradayData : public Tessel::DataBlock {
public:
    using Counts = eng::OrderedMap<int, int>;
    IntradayData() : DataBlock("IntradayDB") {}

    Tessel::Prop<int> Recharge{this, "Recharge"};
    Tessel::Prop<int> DailyChallengeTimes{this, "DailyChallengeTimes"};
    Tessel::Prop<int> PatrolTimes{this, "PatrolTimes"};
    Tessel::Prop<int> PlantHarvestTimes{this, "PlantHarvestTimes"};
    Tessel::Prop<int> BeeAllocateTimes{this, "BeeAllocateTimes"};
    Tessel::Prop<int> GetMainLevelBoxTimes{this, "GetMainLevelBoxTimes"};  // kept for older versions
    Tessel::Prop<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};
    Tessel::Prop<int> LoginDays{this, "LoginDays"};
    Tessel::Prop<int> KillMonsterNum{this, "KillMonsterNum"};
    Tessel::Prop<int> BuyShopGoodsTimes{this, "BuyShopGoodsTimes"};
    Tessel::Prop<int> MainLevelChallengeTimes{this, "MainLevelChallengeTimes"};
    Tessel::Prop<std::vector<int>> TalentCounts{this, "TalentCounts", {0, 0}};  // technologies: normal, special
    Tessel::Prop<Counts> GetItemsNum{this, "GetItemsNum"};
    Tessel::Prop<Counts> OpenTreasureBoxTimes{this, "OpenTreasureBoxTimes"};
    Tessel::Prop<Counts> HeroUpgradeTimes{this, "HeroUpgradeTimes"};
    Tessel::Prop<Counts> CostItemsNum{this, "CostItemsNum"};
    Tessel::Prop<Counts> FruitComposeTimes{this, "FruitComposeTimes"};
    Tessel::Prop<Counts> HeroComposeTimes{this, "HeroComposeTimes"};

    void ResetData();  // a new day, which the player's login days count already
};

}
