#pragma once

#include "engine/events.h"

#include <array>

// Fixed numbers of battles, and what a battle tells the whole game.
namespace ZavUroz {

namespace GameConfig {
namespace Combat {  // a struck monster lights up
inline constexpr float flashTime = 0.2f, flashAlpha = 1, flashPower = 2;
}
namespace Skill {
inline constexpr int NeedUseLastSkillWhenDead = 9005040;
}
namespace SkillDmgIncConfig {
inline constexpr int IncValue = 1000;  // of 10,000
}
namespace PotatoStory {  // the battle that is a story
inline constexpr int PotatoPlotLevel = 3;
inline constexpr int PotatoHeroCID = 511999;
inline constexpr int StoryId1 = 10001, StoryId2 = 20001, StoryId3 = 30001, StoryId4 = 60001, StoryId5 = 50001;
// Its parts in LevelData::PotatoStoryData: the pear has come; Grumble has gone; the pear was asked into the city
inline constexpr const char *StartStory = "StartStory", *EndStory = "EndStory", *CityStory = "CityStory";
inline constexpr int PreWave = 3;
inline constexpr int LeastCount = 2;
inline constexpr int SkillRate = 12000;
inline constexpr int StoryPotatoSkill = 10020, StoryPotatoEffectId = 8, StoryPotatoBornEffectId = 54,
                     StoryPotatoFallEffectId = 9, StoryPotatoThudEffectId = 97;
inline constexpr float StoryLastBossBloodHp = 0.2f;
inline constexpr std::array StoryXWaveConfig{0, 4, 500, 1};  // an entry of XWaveCfg.CreatRate
}
}

struct BondsSkillEvent {
    int Index{};
};

namespace EventConfig {
inline constexpr eng::Event<> Sprint{1200};
inline constexpr eng::Event<> Runaway{1210};
inline constexpr eng::Event<> BagStartDrag{1801};
inline constexpr eng::Event<> BagEndDrag{1802};
inline constexpr eng::Event<ZavUroz::BondsSkillEvent> BondsSkillPlayerRelease{1803};
inline constexpr eng::Event<ZavUroz::BondsSkillEvent> BondsSkillOpponentRelease{1804};
}
}
