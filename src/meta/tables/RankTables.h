#pragma once

#include "meta/tables/Cells.h"

// Ranks and seasons of arena and duel, and mail.
namespace ZavUroz {

// A gift for fighting often in the arena.
struct ArenaChallengeRewardCfg {
    int ID{};
    int ChallengeTimes{};
    int Reward{};  // DropCfg
};
FIELDS(ArenaChallengeRewardCfg, ID, ChallengeTimes, Reward)

// A rank of the duel, in rising order.
struct PvPRankCfg {
    int ID{};
    std::string NameKey;  // text key
    std::string RankColor;
    int StartNumb{};  // trophies that it spans; 0: endless
    std::string RankIcon;
    Floats RankInterval;  // range in which opponents are looked for
    int RankReward{};     // DropCfg; 0: none
    int SeasonReward{};   // DropCfg
    int RankProtect{};
    int SeasonRank{};  // rank in which the next season begins
};
FIELDS(PvPRankCfg, ID, NameKey, RankColor, StartNumb, RankIcon, RankInterval, RankReward, SeasonReward, RankProtect,
       SeasonRank)

// A season of the duel.
struct PvPSeasonCfg {
    int ID{};
    std::string NameKey;    // text key
    std::string StartTime;  // yyyyMMddHHmm at UTC+8
    int EndTime{};          // days
};
FIELDS(PvPSeasonCfg, ID, NameKey, StartTime, EndTime)

// A mail that the game writes itself.
struct EmailCfg {
    int ID{};
    std::string Title;  // text key
    std::string Text;   // text key, "{0}" filled
    int IsForever{};    // 1: never goes
    int ShowTime{};     // days
    int CanDelete{};    // 1: by the player
};
FIELDS(EmailCfg, ID, Title, Text, IsForever, ShowTime, CanDelete)
}
