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
namespace ActivitySwitch {  // days
inline constexpr int CarnivalDuration = 30, CarnivalTaskDuration = 27;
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
