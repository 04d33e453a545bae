#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/modes/Define.h"
#include "meta/tables/ModeTables.h"

namespace ZavUroz {

class PastWarsData : public DataBlock {
public:
    PastWarsData() : DataBlock("PastWars_DB") {}
    Prop<Texts> ReceivedList{this, "ReceivedList"};              // "3-0": the reward of the third war's first level
    Prop<eng::OrderedMap<int, int>> WarsData{this, "WarsData"};  // levels won of each war
};

enum class PastWarDefine { Received, Cur, Lock, UnReceive };  // a level: paid, next to fight, closed, won and not paid

// Wars of old times, in levels that are fought one after the other, as often as it takes. Each pays its winner once.
class PastWarsManager : public BaseManager<PastWarsManager> {
public:
    PastWarsManager();

    PastWarsData& Data;

    bool IsOpen(const FightPastChallengeCfg&) const;  // the campaign has come far enough
    int GetWarIndex(int war) const;                   // levels won
    int CountLeft() const;                            // levels to win in all open wars
    PastWarDefine GetLevelState(const FightPastChallengeCfg&, int level) const;
    bool ReceiveReward(const FightPastChallengeCfg&, int level);  // shows it; false: it was not won, or is paid
    bool HasReward() const;

    // The level that is fought next
    void StartCombat(int war, int level);
    const FightPastChallengeCfg* GetCurWar() const;  // null: none was chosen
    int CurId{}, CurIndex{};
    void PassCombat();  // it is won
};

}
