#pragma once

#include "framework/BaseManager.h"
#include "meta/common/Records.h"
#include "meta/modes/DayTries.h"
#include "meta/tables/RankTables.h"
#include "meta/tasks/Define.h"

namespace ZavUroz {

// How far a player has come in the duels.
class PvPData : public DataBlock {
public:
    PvPData();

    DayTries Tries;
    Prop<Ints> SeasonReceiveBoxs{this, "SeasonReceiveBoxs"};  // PvPRankCfg whose basket is taken
    Prop<int> TrophyNum{this, "TrophyNum"};
    Prop<int> InitalTrophy{this, "InitalTrophy"};  // when the last duel began
    Prop<int> JoinSeasonID{this, "JoinSeasonID"};  // PvPSeasonCfg; 0: none
};

// Trophies lift a player through the ranks of a season, and are never lost. Only this game counts them: the server
// knows no more than the gardens that others have packed.
class PvPManager : public BaseManager<PvPManager> {
public:
    PvPManager();
    void Init() override;

    PvPData& Data;

    const PvPRankCfg& GetRank() const { return FindRankCfgByTrophies(Data.TrophyNum); }
    static const PvPRankCfg& FindRankCfgByTrophies(int trophies);
    static int GetFirstTrophy(int rank);  // with which it begins; an unknown one lies behind all

    static const PvPSeasonCfg* FindCurrentPvPSeasonCfg();   // null: there is none just now
    static const PvPSeasonCfg* FindCloseAreanaSeasonCfg();  // that, or the next one
    static std::int64_t EndOf(const PvPSeasonCfg&);         // Unix seconds

    // What the player has won in the season that he took part in, with the baskets that he left. It is his already, and
    // his rank the one with which the new season begins.
    struct SeasonEnd {
        int Season{}, Trophies{};
        std::vector<RewardShow> Rewards{};
    };
    std::optional<SeasonEnd> OnPvPViewOpen();  // whoever looks at the duels joins the season that runs

    TaskDefine::TaskBoxState GetBoxState(const PvPRankCfg&) const;
    void ReceiveBox(const PvPRankCfg&);
    std::vector<const PvPRankCfg*> GetBoxesLeft() const;  // reached, and not taken yet

    void Begin();  // a duel: it costs a try
    void OnWaveEnd(bool isWon) { Data.TrophyNum += isWon; }
};

}
