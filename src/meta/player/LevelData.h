#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// How far the player has come in the campaign, and what hangs on it.
class LevelData : public Tessel::DataBlock {
public:
    LevelData() : DataBlock("Level_DB", 1) {}

    Tessel::Prop<int> CurrentLevel{this, "CurrentLevel", 1};                // the one to win next
    Tessel::Prop<int> CurrentChapterLevel{this, "CurrentChapterLevel", 1};  // its chapter
    Tessel::Prop<int> MaxLayer{this, "MaxLayer"};                           // furthest wave reached in it
    Tessel::Prop<int> MainFailTimes{this, "MainFailTimes"};                 // battles lost in it
    Tessel::Prop<int> ChapterPassLevel{this, "ChapterPassLevel", 1};
    Tessel::Prop<std::vector<int>> ChaptersPaid{this, "ChaptersPaid"};  // for being passed: MapTitleCfg
    Tessel::Prop<std::vector<int>> LevelBox{this, "LevelBox"};          // chests taken; three a chapter, counted from 1

    Tessel::Prop<int> Timing{this, "Timing"};              // Unix second since which a ticket grows back
    Tessel::Prop<int> PatrolTimes{this, "PatrolTimes"};    // today
    Tessel::Prop<int> AFKTimeStamp{this, "AFKTimeStamp"};  // Unix second since which idle rewards accrue
    Tessel::Prop<eng::OrderedMap<int, int>> AFKRewards{this, "AFKRewards"};  // in the baskets: item, count
    Tessel::Prop<int> AFKRewardTimes{this, "AFKRewardTimes"};                // intervals that are in them
    Tessel::Prop<int> AFKAdTimes{this, "AFKAdTimes"};                        // today

    // Parts of the story that were seen
    Tessel::Prop<eng::OrderedMap<std::string, bool>> PotatoStoryData{this, "PotatoStoryData"};
    Tessel::Prop<std::vector<std::string>> PictorialPopNames{this, "PictorialPopNames"};  // monsters introduced so far
    Tessel::Prop<bool> IsSpeedGuide{this, "IsSpeedGuide"};
    Tessel::Prop<bool> IsSpeedPopGuide{this, "IsSpeedPopGuide"};
    Tessel::Prop<int> CreatSupplyNum{this, "CreatSupplyNum"};  // kept for older versions

    void BeginNext();             // the level after the one that was won
    void ResetPatrolTimes();      // each day
    void UpdateLevelBox(int id);  // this chest is taken
    bool CheckPotatoState(const std::string& part) const;
    void SetPotatoState(const std::string& part);

private:
    bool OnCompatible(const eng::Json& stored, int oldVer) override;
};

}
