#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// How far the player has come in the campaign, and what hangs on it.
class LevelData : public DataBlock {
public:
    LevelData() : DataBlock("Level_DB", 1) {}

    Prop<int> CurrentLevel{this, "CurrentLevel", 1};                // the one to win next
    Prop<int> CurrentChapterLevel{this, "CurrentChapterLevel", 1};  // its chapter
    Prop<int> MaxLayer{this, "MaxLayer"};                           // furthest wave reached in it
    Prop<int> MainFailTimes{this, "MainFailTimes"};                 // battles lost in it
    Prop<int> ChapterPassLevel{this, "ChapterPassLevel", 1};
    Prop<std::vector<int>> ChaptersPaid{this, "ChaptersPaid"};  // for being passed: MapTitleCfg
    Prop<std::vector<int>> LevelBox{this, "LevelBox"};          // chests taken; three a chapter, counted from 1

    Prop<int> Timing{this, "Timing"};                                // Unix second since which a ticket grows back
    Prop<int> PatrolTimes{this, "PatrolTimes"};                      // today
    Prop<int> AFKTimeStamp{this, "AFKTimeStamp"};                    // Unix second since which idle rewards accrue
    Prop<eng::OrderedMap<int, int>> AFKRewards{this, "AFKRewards"};  // in the baskets: item, count
    Prop<int> AFKRewardTimes{this, "AFKRewardTimes"};                // intervals that are in them
    Prop<int> AFKAdTimes{this, "AFKAdTimes"};                        // today

    // Parts of the story that were seen
    Prop<eng::OrderedMap<std::string, bool>> PotatoStoryData{this, "PotatoStoryData"};
    Prop<std::vector<std::string>> PictorialPopNames{this, "PictorialPopNames"};  // monsters introduced so far
    Prop<bool> IsSpeedGuide{this, "IsSpeedGuide"};
    Prop<bool> IsSpeedPopGuide{this, "IsSpeedPopGuide"};
    Prop<int> CreatSupplyNum{this, "CreatSupplyNum"};  // kept for older versions

    void BeginNext();             // the level after the one that was won
    void ResetPatrolTimes();      // each day
    void UpdateLevelBox(int id);  // this chest is taken
    bool CheckPotatoState(const std::string& part) const;
    void SetPotatoState(const std::string& part);

private:
    bool OnCompatible(const eng::Json& stored, int oldVer) override;
};

}
