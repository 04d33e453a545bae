#pragma once

#include "data/services/Item.h"
#include "data/services/ServiceBase.h"

namespace Main::Module::Services {

// ---- The weekly arena. All times are Unix seconds ----

// One tier of a season. The intervals of the weekly settlement end at the ranks of settlement_rank.
struct GroupConfig {
    int rank_group{};
    std::string rank_group_name;  // language key
    std::string rank_group_icon;
    std::vector<Item> reach_rewards;
    int up{}, maintain{}, down{};  // how many of a group rise, stay and fall
    std::vector<int> settlement_rank;
    std::vector<std::vector<Item>> settlement_rewards;  // one list for each interval
    int reset_rank{};
    std::vector<Item> season_rewards;
};
FIELDS(GroupConfig, rank_group, rank_group_name, rank_group_icon, reach_rewards, up, maintain, down, settlement_rank,
       settlement_rewards, reset_rank, season_rewards)

struct ArenaSeason {
    int season_id{};
    std::string season_name;
    std::int64_t end_time{};       // the settlement runs from here
    std::int64_t show_end_time{};  // to here
    std::vector<int> arena_level;  // ArenaLevelCfg of each tier, the first tier's first
    std::vector<GroupConfig> rank_group_config;
    bool on_season{};
    int rank_group{};  // the player's tier
    int duration{};
};
FIELDS(ArenaSeason, season_id, season_name, end_time, show_end_time, arena_level, rank_group_config, on_season,
       rank_group, duration)

// The player's group of this week.
struct GroupData {
    std::string group;
    std::string old_group;
    std::int64_t not_allowed_battle_time{};  // no battles from here to settlement_start_time
    std::int64_t settlement_start_time{};
    std::int64_t settlement_end_time{};
    int rank_group{};
    int rank{};
    bool on_rank{};
};
FIELDS(GroupData, group, old_group, not_allowed_battle_time, settlement_start_time, settlement_end_time, rank_group,
       rank, on_rank)

struct RankItem {
    std::int64_t rank_value{};
    int rank{};
    std::string name;
    int icon{};
    int frame{};
    std::string frid;
};
FIELDS(RankItem, rank_value, rank, name, icon, frame, frid)

// A leaderboard, with the player's own place first.
struct RankData {
    bool on_rank{};
    std::int64_t rank_value{};
    int rank{};
    std::string uname;
    int icon{};
    int frame{};
    std::vector<RankItem> rank_list;
    int group_level{};  // of a boss event: chooses the rewards
};
FIELDS(RankData, on_rank, rank_value, rank, uname, icon, frame, rank_list, group_level)

class ArenaService : public Tessel::Service::ServiceBase {
public:
    static ArenaService& Ins() { return eng::ins<ArenaService>(); }

    struct Group {
        std::optional<GroupData> Data;  // none: the request failed
        std::int64_t RankValue{};       // the player's best damage
    };
    eng::Task<std::optional<ArenaSeason>> InitSeason();  // throws the server's refusals
    eng::Task<Group> GetGroup();
    // Returns the player's best damage; 0 when there was no answer. Throws the server's refusals.
    eng::Task<std::int64_t> UpdGroup(std::string group, std::string uname, int icon, int frame, std::int64_t rankValue,
                                     std::int64_t checkTime);
    eng::Task<std::optional<RankData>> GetRankList(std::string group);  // throws the server's refusals
    eng::Task<> ClearUserData();                                        // for the developer panel
};

// ---- The ranked boss events. Their groups differ by event and by the players' level ----

struct CrusadeGroup {
    std::string group;
    int group_level{};
};
FIELDS(CrusadeGroup, group, group_level)

class CrusadeService : public Tessel::Service::ServiceBase {
public:
    static CrusadeService& Ins() { return eng::ins<CrusadeService>(); }

    struct Standing {
        std::int64_t Total{};
        int Rank{};
    };
    // The tag is the event's id in the activity centre.
    eng::Task<std::optional<CrusadeGroup>> GetGroup(std::string tag, int lv);
    // The total is 0 when there was no answer. Throws the server's refusals.
    eng::Task<Standing> UpdGroup(std::string group, std::string tag, std::string uname, int icon, int frame,
                                 std::int64_t rankValue, std::int64_t checkTime);
    eng::Task<std::optional<RankData>> GetRankList(std::string group, std::string tag);  // throws refusals
    eng::Task<> ClearUserData();
};

}
