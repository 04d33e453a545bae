#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/guide/Define.h"
#include "meta/tables/TextTables.h"

#include <deque>

namespace MainGame {

class StoryData : public DataBlock {
public:
    StoryData() : DataBlock("Story_DB") {}
    Prop<eng::OrderedMap<int, int>> RecordStory{this, "RecordStory"};  // StoryPointCfg, 1: told to its end
};

// Tells the game's stories at their points of progress. Features announce what has happened, by
// StoryTriggerEvent::StoryTrigger, and the story that hangs on it is told, once or every time. Several wait in line.
class StoryManager : public BaseManager<StoryManager> {
public:
    StoryManager();
    void Init() override;
    bool IsTelling() const { return !due_.empty(); }

private:
    void OnStoryTrigger(const ZavUroz::StoryTriggered&);
    void DoStory(const ZavUroz::StoryPointCfg&);
    void EnterStory();
    eng::Task<> Tell(ZavUroz::StoryPointCfg);

    StoryData& data_;
    std::deque<const ZavUroz::StoryPointCfg*> due_;  // the first one is being told
    eng::Sub trigger_;
    eng::Scope telling_;
};

}
