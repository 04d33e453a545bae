#pragma once

#include "engine/events.h"

#include <array>

// The tutorial and the stories: the steps that the code knows, what the first battles offer, and on what stories hang.
namespace ZavUroz {

namespace GameConfig {
namespace Guide {
inline constexpr int Guide101 = 101, Guide102 = 102, Guide103 = 103, Guide104 = 104, Guide105 = 105;
inline constexpr int Guide106 = 106, Guide107 = 107, Guide108 = 108, Guide109 = 109, Guide110 = 110;
inline constexpr int Guide111 = 111, Guide112 = 112, Guide113 = 113, Guide114 = 114, Guide115 = 115, Guide116 = 116;
inline constexpr int ShopGuideId = 10001, ChallengeGuideId = 20001, TowerBoxGuideId = 40001, PastWarGuideId = 50001;
inline constexpr int GardenGuideId = 30001, GardenEndGuideId = 30008;
inline constexpr int HeroGuideId = 60001, TalentGuideId = 80001;
inline constexpr int ChapterGuideId = 110000;  // and the chapter
inline constexpr int DevilGuideStartId = 90001, DevilGuide90005 = 90005, DevilGuide90006 = 90006,
                     DevilGuideEndId = 90007;
inline constexpr float Delay = 0.7f;  // seconds before a tap counts
inline constexpr int MonsterGuideLv = 2;
inline constexpr std::array AddCoinWithLayer{10, 0, 0};

struct Offer {  // kind of backpack item (1 purse, 2 cell, 10 hero) and its id
    int type;
    int id;
};
inline constexpr Offer RefreshRole[][3] = {
    {{10, 506001}, {10, 501001}, {10, 502001}},
    {{10, 506001}, {10, 507001}, {1, 101}},
    {{2, 203}, {10, 506001}, {1, 101}},
    {{10, 501001}, {10, 506001}, {1, 101}},
};
}
}

namespace EventConfig {
inline constexpr eng::Event<> CompleteGuide{102};
}

enum class StoryTriggerType {  // StoryPointCfg.Point
    GUIDESTEP = 1,
    TASKSTEPBEGIN,
    TASKSTEPEND,
    BATTLELVBEGIN,
    BATTLELVEND,
    BUILDINGBEGIN,
    BUILDINGDONE,
    BUILDINGUPGRADE,
};

struct StoryTriggered {
    StoryTriggerType Type{};
    int Id{};  // of the step, task, level or building
    int Lv{};  // of the building
};
struct StoryEnded {
    int Point{};  // StoryPointCfg
};
// Two events of the game's text bus: something happened that a story may hang on, and a story was told to its end.
namespace StoryTriggerEvent {
inline constexpr eng::TextEvent<StoryTriggered> StoryTrigger{"StoryTrigger"};
inline constexpr eng::TextEvent<StoryEnded> StoryEnd{"StoryEnd"};
}
}
