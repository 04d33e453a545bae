#pragma once

#include "engine/events.h"
#include "meta/items/Define.h"

#include <array>

// The campaign and the other ways to fight, as the city counts them: tickets, times a day, and what they tell.
namespace ZavUroz {

enum class ChallengeView { VirusHome = 1, PastWars, FightDay, TeamUp, Arena, Pvp };
enum class DailyChallengeState { Challengeable = 1, Purchasable, UnChallengeable };

namespace GameConfig {
struct Speed {
    float shown;
    float timeScale;
};
inline constexpr Speed CombatSpeed[] = {{1, 1.2f}, {2, 1.8f}};
namespace Level {
inline constexpr int RefreshTime = 1200;  // seconds until the next ticket
inline constexpr int TicketLimit = 30;
}
namespace PVPConfig {
inline constexpr int PVPCommonLevelId = 1001;
}
namespace DailyChallengeConfig {
inline constexpr int TicketCost = 5;
inline constexpr int FreeDailyChallengTimes = 2, ExtraDailyChallengTimes = 1;
inline constexpr int ExtraCostId = ItemId::Diamond, ExtraCostCount = 100;
inline constexpr std::array FirstBuffList{400108, 400201, 400204, 400207};  // SkillListCfg, on the first day
}
}

struct OnTaskLevelFinish {
    int LevelID{};
    int Layer{};  // the wave reached
    int IsWin{};
};
struct OnConsumeTicket {
    int TicketNum{};
};
struct OnPastWarsWin {
    int Chpater{}, Level{};
};

namespace EventConfig {
inline constexpr eng::Event<ZavUroz::OnTaskLevelFinish> OnTaskLevelFinish{903};
inline constexpr eng::Event<> OnTaskChallenge{908};
inline constexpr eng::Event<ZavUroz::OnConsumeTicket> OnConsumeTicket{916};
inline constexpr eng::Event<> OnDailyChallenge{923};
inline constexpr eng::Event<ZavUroz::OnPastWarsWin> OnPastWarsWin{932};
inline constexpr eng::Event<> OnPatrol{936};
inline constexpr eng::Event<> OnTeamUpChallenge{943};
}
}
