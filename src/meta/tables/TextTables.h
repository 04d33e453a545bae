#pragma once

#include "meta/tables/Cells.h"

// Texts in all languages, tutorial and stories.
namespace ZavUroz {

// A text of the game, by its key.
struct LanguageCfg {
    std::string ID;
    std::string Key;
    std::string Chinese;
    std::string English;
    std::string Malay;
    std::string Vietnamese;
    std::string Thai;
    std::string Indonesian;
};
FIELDS(LanguageCfg, ID, Key, Chinese, English, Malay, Vietnamese, Thai, Indonesian)

// A text of the tutorial.
struct GuideLanguageCfg {
    std::string ID;
    std::string Key;
    std::string Chinese;
    std::string English;
    std::string Arabic;
    std::string Turkish;
    std::string Indonesian;
    std::string Thai;
    std::string Vietnamese;
    std::string Portuguese;
    std::string Malay;
};
FIELDS(GuideLanguageCfg, ID, Key, Chinese, English, Arabic, Turkish, Indonesian, Thai, Vietnamese, Portuguese, Malay)

// A text of the tasks.
struct TaskLanguageCfg {
    int ID{};
    std::string Key;
    std::string Chinese;
    std::string English;
    std::string Malay;
    std::string Vietnamese;
    std::string Thai;
    std::string Indonesian;
};
FIELDS(TaskLanguageCfg, ID, Key, Chinese, English, Malay, Vietnamese, Thai, Indonesian)

// A line of a story.
struct StoryLanguageCfg {
    int ID{};
    int StoryID{};
    std::string Key;
    std::string Chinese;
    std::string English;
    std::string Thai;
    std::string Vietnamese;
    std::string Indonesian;
    std::string Portuguese;
    std::string Turkish;
    std::string Arabic;
    std::string Malay;
};
FIELDS(StoryLanguageCfg, ID, StoryID, Key, Chinese, English, Thai, Vietnamese, Indonesian, Portuguese, Turkish, Arabic,
       Malay)

// A step of the tutorial.
struct GuideConfigCfg {
    int ID{};
    int NextId{};                // GuideConfigCfg
    int TAId{};                  // step number for analytics
    int Type{};                  // 0 story, 1 place of the map, 2 part of a window, 3 chapter
    int StoryId{};               // StoryCfg
    int IsMask{};                // 1: dark around it
    std::string GuideWin;        // window
    std::string GetGuideObjFun;  // that part: its path in the window, or a name that the window gives it
    std::string GuideCallback;   // action that the window has exposed for a tap; none: the part itself is tapped
    Ints ClickMaskType;          // what a tap beside it does; 0: the overlay closes with the step
    int GuideWidth{};
    int GuideHeight{};
    int GuideAngle{};           // radius of its corners
    Floats GuidePos;            // x, y, z in the world
    std::string SpeakLanguage;  // text key of the tutorial
    std::string TagLanguage;    // text key of the tutorial
    int ArrowDir{};             // 1 text below, 2 no arrows, else text above
};
FIELDS(GuideConfigCfg, ID, NextId, TAId, Type, StoryId, IsMask, GuideWin, GetGuideObjFun, GuideCallback, ClickMaskType,
       GuideWidth, GuideHeight, GuideAngle, GuidePos, SpeakLanguage, TagLanguage, ArrowDir)

// A line of a dialogue.
struct StoryCfg {
    int ID{};
    std::string NameKey;  // text key
    std::string Character;
    int Position{};         // 1 left, 2 right
    std::string StoryLang;  // text key of the stories
    int NextID{};           // StoryCfg; 0: the end
};
FIELDS(StoryCfg, ID, NameKey, Character, Position, StoryLang, NextID)

// What starts a story.
struct StoryPointCfg {
    int ID{};
    int Point{};      // StoryTriggerType
    Ints StoryNum;    // of the trigger, such as campaign levels
    int StoryPlay{};  // 0 once, 1 every time
    int StoryText{};  // StoryCfg
};
FIELDS(StoryPointCfg, ID, Point, StoryNum, StoryPlay, StoryText)
}
