#pragma once

#include <array>

// Fixed numbers of battles.
namespace ZavUroz {

namespace GameConfig {
namespace Skill {
inline constexpr int NeedUseLastSkillWhenDead = 9005040;  // what its effects strike, the caster's last skill has struck
}
namespace SkillDmgIncConfig {          // a laser on who is soft
inline constexpr int IncValue = 1000;  // each hit makes the next one harder by so much, of 10,000
}
namespace PotatoStory {  // the battle that is a story
inline constexpr int PotatoPlotLevel = 3;
inline constexpr int StoryId1 = 10001, StoryId2 = 20001, StoryId3 = 30001, StoryId4 = 60001, StoryId5 = 50001;
// Its parts in LevelData::PotatoStoryData: the pear has come; Grumble has gone; the pear was asked into the city
inline constexpr const char *StartStory = "StartStory", *EndStory = "EndStory", *CityStory = "CityStory";
inline constexpr int SkillRate = 12000;
inline constexpr int StoryPotatoSkill = 10020, StoryPotatoEffectId = 8, StoryPotatoBornEffectId = 54,
                     StoryPotatoFallEffectId = 9, StoryPotatoThudEffectId = 97;
inline constexpr float StoryLastBossBloodHp = 0.2f;
inline constexpr std::array StoryXWaveConfig{0, 4, 500, 1};  // an entry of XWaveCfg.CreatRate
}
}
}
