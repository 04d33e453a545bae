#pragma once

#include "engine/events.h"
#include "meta/common/Records.h"

// Activities that come and go, cards and passes: their kinds, their length, and what they tell.
namespace ZavUroz {

enum class EActivityType {  // ActiveCenterCfg.ActiveType
    DragonTreasure = 1001,  // the wheel
    EndlessGift,
    SeasonPass,
    ActiveTask,
    ActiveDevil,
    ActiveMix,
    ActiveFindTreasure,
};
enum class ActivePosition { None = 0, Left = 1, Right = 2, RightTop = 3, Up = 99 };  // ActiveCenterCfg.Position
enum class FundLevel { FundFree, FundBase, FundPremium };
enum class SeasonPassLevel { SeasonPassFree, SeasonPassBase, SeasonPassPremium };
enum class MonthCardType { AD = 1, Diamond };
enum class MonthCardDurationType { Week = 101, Month, Season, Forever };

namespace GameConfig {
namespace SeasonPass {
inline constexpr int SeasonDays = 28;
inline constexpr int BuyExpPrice = 100;
inline constexpr int DailyTaskExp = 10, WeeklyTaskExp = 20;
inline constexpr std::int64_t StartDateTime = 1711324800;  // 2024-03-25 00:00 UTC
}
namespace ActivitySwitch {  // days
inline constexpr int CarnivalDuration = 30, CarnivalTaskDuration = 27, RelicDuration = 30;
}
namespace Turntable {  // the wheel's lights; seconds and times
inline constexpr int TurnStartFlashNum = 5;
inline constexpr float TurnStartFlashShowTime = 0.12f, TurnStartFlashHideTime = 0.12f;
inline constexpr int TurnStartRotateNum = 1;
inline constexpr float TurnStartMoveTime = 0.005f, TurnStartStayTime = 0.05f;
inline constexpr int IdleTurnFlashNum = 1;
inline constexpr float SelectingMoveTime = 0.005f, SelectingStayTime = 0.08f, SelectedStayTime = 0.5f;
inline constexpr int SelectedIdleNum = 1;
inline constexpr float FlyTime = 0.5f, FlyTimeDur = 0.1f;
inline constexpr float TurnResultIntervalTime = 0.3f, TurnResultShowTime = 0.3f;
}
}

enum class EExchangeType { Able, Disable, Empty };

// One exchange of an activity's coins.
struct ExchangeStruct {
    int ID{};
    int MaxTimes{};
    int ResidueTimes{};
    int NeedHasNum{};
    RewardShow NeedShow;
    RewardShow RwdShow;
    EExchangeType State{};
};

// How far the player has come in one check-in calendar.
struct CheckInGroupInfo {
    std::vector<int> dates;  // game days of the current loop on which he checked in
    int curLoop{};
    int loopCount{};  // completed
};
FIELDS(CheckInGroupInfo, dates, curLoop, loopCount)

struct OnDevilsDamage {
    int Damage{};
};

namespace EventConfig {
inline constexpr eng::Event<> OnDevilsChallenge{941};
inline constexpr eng::Event<ZavUroz::OnDevilsDamage> OnDevilsSettle{942};
}
}
