#pragma once

#include "engine/events.h"

#include <array>

// What the city shows: its buttons, what waits to be seen when it is entered, and its camera.
namespace ZavUroz {

enum class EMainBtnTag { Shop = 1, Hero, Combat, Test, DivineTree, Tech };
enum class BtnState { HideRedPoint, ShowRedPonit, Lock, Hide, New };
enum class EnterGamePopView {  // what waits to be shown when the city is entered
    ChapterUnlock,
    PlayerUpgrade,
    CheckIn,
    PotatoGift,
    FirstRecharge,
    PiggyBank,
    GiftPackPush,
    FuncUnlock,
    MonthCard,
    AdMonthCard,
    MonthCardReward,
    ChapterGift,
    BossTreasure,
    SevenActivity,
    ContinueCombat,
    SeasonEnd,
};

namespace GameConfig {
namespace CityScene2 {  // the city's camera
inline constexpr float MinSize = 4, MaxSize = 9;
inline constexpr std::array<float, 4> MinSizeBound{15.36f, -15.51f, -28.97f, 31.01f};
inline constexpr std::array<float, 4> MaxSizeBound{10.36f, -7.5f, -10.45f, 28.17f};
}
}

namespace EventConfig {
inline constexpr eng::Event<> LoadingEnd{50};
inline constexpr eng::Event<> CityViewRedPoint{2001};
}
}
