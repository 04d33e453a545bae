#pragma once

#include "data/Outbox.h"
#include "data/services/RankServices.h"
#include "framework/BaseManager.h"
#include "meta/activities/Define.h"
#include "meta/modes/DayTries.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tables/GlobalConfig.h"

namespace ZavUroz {

// The ranks of a round that is over: what they earn is still to be asked for.
struct RankClaim {
    int ActiveCenterId{};
    std::string GroupID;
};
FIELDS(RankClaim, ActiveCenterId, GroupID)

// The points of one battle, until the server has them.
struct PointReport {
    int ActiveCenterId{};
    std::string GroupID;  // empty: he was in none yet
    std::int64_t Points{}, Time{};
};
FIELDS(PointReport, ActiveCenterId, GroupID, Points, Time)

class RankedBossData : public DataBlock {
public:
    RankedBossData(std::string name, DayTries::Rules);

    DayTries Tries;
    Prop<int> ActiveCenterId{this, "ActiveCenterId"};   // the round that began last
    Prop<std::int64_t> MaxPoint{this, "MaxPoint"};      // of one battle
    Prop<std::int64_t> TotalPoint{this, "TotalPoint"};  // of all, as the server knows them
    Prop<std::string> GroupID{this, "GroupID"};         // empty: the player has not come yet
    Prop<int> GroupLevel{this, "GroupLevel"};
    Prop<std::vector<RankClaim>> Claims{this, "Claims"};
    Outbox<PointReport> Reports{this, "Reports"};
};
class ActiveDevilData : public RankedBossData {
public:
    ActiveDevilData();
};
class ActiveMixData : public RankedBossData {
public:
    ActiveMixData();
};

// What tells the two events apart.
struct RankedBossKind {
    EActivityType Type;
    GlobalConfig RankReward;  // [group level, ActiveRankCfg.RankGroup]
    const char* BuyReason;
    const char* Texts;  // what their keys begin with
};

// An event in which the points of all battles of a round count. The server puts the player into a group of about his
// level when he comes for the first time, and keeps its ranks. When the round is over, the rank is paid by mail.
class RankedBossManager : public IManager {
public:
    void Init() override;
    void EnterScene(BaseScene*) override;

    const RankedBossKind& Kind;
    RankedBossData& Data;

    void Begin(const ActiveCenterCfg& round) { Data.ActiveCenterId = round.ID; }
    void End();

    eng::Task<> Join();                                                        // asks for the group, unless he has one
    eng::Task<std::optional<Main::Module::Services::RankData>> GetRankList();  // throws the server's refusals
    std::vector<ActiveRankCfg> GetRewards(int groupLevel) const;               // by rank; none: logged

    // Reports the points of a battle until the server has them or refuses them, also after a restart.
    void EndBattle(std::int64_t points);

protected:
    RankedBossManager(const RankedBossKind&, RankedBossData&);

private:
    eng::Task<> ComeHome();
    eng::Task<> SendReports();
    eng::Task<> Send(PointReport);
    eng::Task<> ClaimRanks();
    eng::Task<> Claim(RankClaim);

    std::string Tag() const { return std::to_string(Data.ActiveCenterId); }
};

// The night of the imps
class ActiveDevilManager : public RankedBossManager {
public:
    ActiveDevilManager();
    static ActiveDevilManager& Ins() { return eng::ins<ActiveDevilManager>(); }
};

// The same night with a list of its own; it is no task of a season
class ActiveMixManager : public RankedBossManager {
public:
    ActiveMixManager();
    static ActiveMixManager& Ins() { return eng::ins<ActiveMixManager>(); }
};

}
