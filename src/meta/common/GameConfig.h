#pragma once

// What the whole game goes by. The kinds, numbers, records and events of a feature stand in its own Define.h; what is
// balanced stands in the config tables.
namespace ZavUroz {

enum class OpenSimState {  // the window that the city opens by itself when it is entered next
    Default,
    TechWin,
    DailyChallenge,
    Trial,
    PastWars,
    Relic,
    BattleActivity,
    VirusHome,
    Arena,
    Hero,
    PVP,
    Devil,
    PPVE,
    Mix,
};

// What the app was started with. The boot sequence fills it; it lasts as long as the app.
struct CommonConfig {
    bool isGuide{};                        // the tutorial runs
    bool isGreeted{};                      // new days and new parts of the game are announced
    bool GMOrderEnable{};                  // the developer panel is there
    int InitLanguage{-1};                  // a forced language; below 0: the player's own
    ZavUroz::OpenSimState OpenSimState{};  // what the city opens when it is entered next
};
namespace SceneConfig {
inline constexpr const char* SimSceneName = "City";
inline constexpr const char* CombatSceneName = "XScene";
}

namespace GameConfig {
inline constexpr float PERCENT_B = 100;
inline constexpr float PERCENT_W = 10000;
}
}
