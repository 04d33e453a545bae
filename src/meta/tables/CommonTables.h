#pragma once

#include "meta/tables/Cells.h"

// Sounds, global settings, and when a part of the game opens.
namespace ZavUroz {

// A sound by its name in SoundNameDefine.
struct SoundTableCfg {
    std::string ID;
    std::string Name;  // file under "Sound"
    int Cd{};          // least time between two, in ten-thousandths of a second
};
FIELDS(SoundTableCfg, ID, Name, Cd)

// Rewards that are shown in a window instead of flying.
struct RewardPopTableCfg {
    int ID{};
    std::string Win;    // package
    std::string Child;  // part of it
};
FIELDS(RewardPopTableCfg, ID, Win, Child)

// A setting of the rules, found by its key. Readers parse the texts.
struct GlobalCfg {
    int ID{};
    std::string Key;  // GlobalConfig
    TextRows Num;
};
FIELDS(GlobalCfg, ID, Key, Num)

// When a part of the game opens.
struct SystemUnlockCfg {
    int ID{};                  // PlayerSystemUnlock
    std::string SystemUnlock;  // its name
    std::string SystemName;    // text key
    int Type1{};               // SystemUnlockCondition
    int Pram1{};
    int Type2{};  // SystemUnlockCondition
    int Pram2{};
    int ShowLockType{};  // SystemUnlockCondition
    int ShowLockPram{};
    std::string Icon;
    Texts FlyToCityBtn;  // where the notice flies: 0 a part of the city, 1 an entry, 2 a tab; its name
    int IsPopView{};     // 1: with a notice
};
FIELDS(SystemUnlockCfg, ID, SystemUnlock, SystemName, Type1, Pram1, Type2, Pram2, ShowLockType, ShowLockPram, Icon,
       FlyToCityBtn, IsPopView)
}
