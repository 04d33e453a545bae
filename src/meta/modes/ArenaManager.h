#pragma once

#include "data/Outbox.h"
#include "data/services/RankServices.h"
#include "framework/BaseManager.h"
#include "meta/common/Records.h"
#include "meta/modes/DayTries.h"
#include "meta/tables/RankTables.h"
#include "meta/tasks/Define.h"

namespace ZavUroz {

// The damage of one fight, until the server has it.
struct DamageReport {
    std::string Group;
    std::int64_t Damage{}, Time{};
    int Seconds{};
};
FIELDS(DamageReport, Group, Damage, Time, Seconds)

// What a player has done in the arena, and what he has been told about it.
class ArenaData : public DataBlock {
public:
    ArenaData();

    DayTries Tries;
    Prop<std::string> SettledGroup{this, "SettledGroup"};                        // its week has been announced
    Prop<int> ArenaSeasonChallengeCount{this, "ArenaSeasonChallengeCount"};      // fights
    Prop<Ints> ArenaSeasonReceiveBoxs{this, "ArenaSeasonReceiveBoxs"};           // ArenaChallengeRewardCfg
    Prop<int> SeasonIDForChallengeCount{this, "SeasonIDForChallengeCount", -1};  // to which both belong
    Prop<int> SeasonIDForSeasonSettlement{this, "SeasonIDForSeasonSettlement"};  // its end has been announced
    Prop<int> MaxDamageTimeWeekly{this, "MaxDamageTimeWeekly"};                  // seconds of the best fight
    Prop<std::int64_t> MaxDamageWeekly{this, "MaxDamageWeekly"};
    Prop<int> PrepareAdTimes{this, "PrepareAdTimes"};  // kept for older versions
    Outbox<DamageReport> Reports{this, "Reports"};
};

enum class EArenaState { Normal, OutOfTickets, PreSettlement, Settlement, SeasonEnd };

// The weekly arena: everybody hits the same guest, and who does most damage in his group rises. Seasons, groups and
// ranks are the server's, and so are the rewards of weeks and seasons, which come by mail. What it tells stays in
// memory; after a refusal or without a network there is none of it.
class ArenaManager : public BaseManager<ArenaManager> {
public:
    using Season = Main::Module::Services::ArenaSeason;
    using Group = Main::Module::Services::GroupData;
    using Tier = Main::Module::Services::GroupConfig;

    ArenaManager();
    void Init() override;
    void EnterScene(BaseScene*) override;

    ArenaData& Data;
    const std::optional<Season>& GetSeason() const { return season_; }
    const std::optional<Group>& GetGroup() const { return group_; }
    const Tier* GetTier() const;                        // the player's; null: the server has not told
    const Tier* GetTier(int rank) const;                // GroupConfig.rank_group
    int GetCurrentLevel() const;                        // ArenaLevelCfg; 0: there is none now
    std::int64_t GetDamage() const { return damage_; }  // his best of the week, as the server knows it
    bool IsSeasonEnd() const { return isSeasonEnd_; }   // there is no season just now

    // Asks the server for what is missing or out of date. No: the player has been told why he cannot enter.
    eng::Task<bool> Prepare();
    void Forget();      // what the server has told is over
    bool DropIfOver();  // the same, if it is: yes
    EArenaState CalArenaState() const;
    EArenaState GetPhase() const;  // the same, whatever tries are left

    // The end of a week and of a season is announced once each, whatever becomes of it. Its mail is fetched along.
    struct WeekResult {
        int Rank{}, Tier{};     // last week's rank, 0: he has not fought; and where he is now
        std::int64_t Damage{};  // his best of last week
    };
    eng::Task<std::optional<WeekResult>> TakeWeekResult();  // none: nothing new, or no answer
    bool TakeSeasonResult();                                // yes: it is over, and he has not heard of it

    void BeginBattle();
    // A fight is over: it costs the try also when he leaves. What was decided counts for the season, and its damage is
    // reported until the server has it or refuses it.
    void EndBattle(std::int64_t damage, int seconds, bool isDecided);
    ItemCounts GetRewards(int seconds) const;  // of a fight that has lasted so long; boxes are still closed
    void Sweep();                              // his best fight of the week counts once more

    std::vector<ArenaChallengeRewardCfg> GetBoxes() const;
    TaskDefine::TaskBoxState GetBoxState(const ArenaChallengeRewardCfg&) const;
    void ReceiveBox(const ArenaChallengeRewardCfg&);

private:
    bool IsSeasonSettlement() const;
    void RenewSeason();
    eng::Task<> AskForSeason();
    void Report(std::int64_t damage, int seconds);
    eng::Task<> SendReports();
    eng::Task<> Send(DamageReport);
    void BeginSeason();  // what was left of the last one is paid

    std::optional<Season> season_;
    std::optional<Group> group_;
    std::int64_t damage_{}, askedAt_{};
    bool isSeasonEnd_{};
};

}
