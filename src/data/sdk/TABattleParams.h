#pragma once

#include "data/sdk/TAEvents.h"
#include "engine/fields.h"

// What the analytics events of battles carry. See TAParams.h.
namespace ta {
namespace TAEvents = Tessel::SDK::Analytics::TAEvents;

struct PvPBattleStart {
    static constexpr const char* Event = TAEvents::PvPBattleStart;
    std::vector<int> hero_combination;
    int pvp_battle_num{}, pvp_rank{};
};
FIELDS(PvPBattleStart, hero_combination, pvp_battle_num, pvp_rank)

struct PvPTimeBuy {
    static constexpr const char* Event = TAEvents::PvPTimeBuy;
    int pvp_buy_num{}, pvp_rank{};
};
FIELDS(PvPTimeBuy, pvp_buy_num, pvp_rank)

struct ResourceGroup {
    std::string resource_type;
    int resource_id{}, resource_num{};
};
FIELDS(ResourceGroup, resource_type, resource_id, resource_num)

struct SkillDetail {
    int skill_id{};
};
FIELDS(SkillDetail, skill_id)

struct StartChallengeChapter {
    static constexpr const char* Event = TAEvents::StartChallengeChapter;
    std::string level_type;
    int challenge_way{}, chapter_id{}, tickets_remaining{}, fence_hp{};
    std::vector<int> hero_combination;
};
FIELDS(StartChallengeChapter, level_type, challenge_way, chapter_id, tickets_remaining, fence_hp, hero_combination)

struct FightWaveTime {
    int wave{}, time{};
};
FIELDS(FightWaveTime, wave, time)

struct LevelChallengeResult {
    static constexpr const char* Event = TAEvents::LevelChallengeResult;
    std::string level_type;
    int chapter_id{}, chapter_result{}, level_floor{};
    std::int64_t level_score{};
    int fight_level{}, silver_get_total{}, fence_hp{};
    std::vector<int> skill_get_combination, xhero_get_combination, hero_combination;
    std::vector<ResourceGroup> challenge_reward;
    std::vector<FightWaveTime> fight_wave_time;
    int grid_have{};
    std::vector<int> awaked_skill_id;
};
FIELDS(LevelChallengeResult, level_type, chapter_id, chapter_result, level_floor, level_score, fight_level,
       silver_get_total, fence_hp, skill_get_combination, xhero_get_combination, hero_combination, challenge_reward,
       fight_wave_time, grid_have, awaked_skill_id)

struct FightRebrith {
    static constexpr const char* Event = TAEvents::FightRebrith;
    int rebrith_type{}, rebrith_level{}, rebrith_wave{};
    std::string level_type;
};
FIELDS(FightRebrith, rebrith_type, rebrith_level, rebrith_wave, level_type)

struct MonsterObj {
    int monster_id{}, monster_num{};
};
FIELDS(MonsterObj, monster_id, monster_num)

struct LevelConfirmLeave {
    static constexpr const char* Event = TAEvents::LevelConfirmLeave;
    int chapter_id{}, level_floor{};
    std::string level_type;
};
FIELDS(LevelConfirmLeave, chapter_id, level_floor, level_type)

struct HomeResidenceTime {
    static constexpr const char* Event = TAEvents::HomeResidenceTime;
    int residence_time{}, fight_num{};
};
FIELDS(HomeResidenceTime, residence_time, fight_num)

struct FightDayStart {
    static constexpr const char* Event = TAEvents::FightDayStart;
    int fight_day_difficulty{};
    std::vector<int> fight_day_buff, fight_day_monster, hero_combination;
    int fight_day_times{}, fight_day_way{}, fight_day_mainlevel{}, fight_day_highwave{};
};
FIELDS(FightDayStart, fight_day_difficulty, fight_day_buff, fight_day_monster, hero_combination, fight_day_times,
       fight_day_way, fight_day_mainlevel, fight_day_highwave)

struct FightDayBuy {
    static constexpr const char* Event = TAEvents::FightDayBuy;
    int fight_day_buy_type{};
};
FIELDS(FightDayBuy, fight_day_buy_type)

struct FightTowerBoxNum {
    int box_tower_type{}, box_tower_num{};
};
FIELDS(FightTowerBoxNum, box_tower_type, box_tower_num)

struct FightTowerBox {
    static constexpr const char* Event = TAEvents::FightTowerBox;
    std::vector<FightTowerBoxNum> box_tower;
    int box_tower_integral{};
};
FIELDS(FightTowerBox, box_tower, box_tower_integral)

struct TowerBoxReward {
    int resource_id{}, resource_num{};
    std::string resource_type;
};
FIELDS(TowerBoxReward, resource_id, resource_num, resource_type)

struct FightOpenBox {
    static constexpr const char* Event = TAEvents::FightOpenBox;
    int box_tower_type{}, box_open_num{}, box_residue_num{};
    std::vector<TowerBoxReward> box_tower_reward;
    int box_open_integral{}, box_final_integral{};
};
FIELDS(FightOpenBox, box_tower_type, box_open_num, box_residue_num, box_tower_reward, box_open_integral,
       box_final_integral)

struct BoxTower {
    int box_tower_num{}, box_tower_type{};
};
FIELDS(BoxTower, box_tower_num, box_tower_type)

struct FightObtainBox {
    static constexpr const char* Event = TAEvents::FightObtainBox;
    int box_source{};
    std::vector<BoxTower> box_tower;
};
FIELDS(FightObtainBox, box_source, box_tower)

struct FightTowerSweep {
    static constexpr const char* Event = TAEvents::FightTowerSweep;
    int sweep_level{}, sweep_num{};
};
FIELDS(FightTowerSweep, sweep_level, sweep_num)

struct FightTowerStart {
    static constexpr const char* Event = TAEvents::FightTowerStart;
    int fight_tower_level{}, fight_tower_boss{}, fight_tower_challenge_num{};
    std::vector<int> fight_tower_skill, equip_combination, pet_combination, player_attribute;
};
FIELDS(FightTowerStart, fight_tower_level, fight_tower_boss, fight_tower_challenge_num, fight_tower_skill,
       equip_combination, pet_combination, player_attribute)

struct FightTowerResult {
    static constexpr const char* Event = TAEvents::FightTowerResult;
    int fight_tower_level{}, fight_tower_boss{};
    std::vector<int> fight_tower_skill, equip_combination, pet_combination, player_attribute;
    int fight_tower_vf{}, fight_tower_round{}, fight_tower_challenge_num{}, fight_tower_pass_num{};
};
FIELDS(FightTowerResult, fight_tower_level, fight_tower_boss, fight_tower_skill, equip_combination, pet_combination,
       player_attribute, fight_tower_vf, fight_tower_round, fight_tower_challenge_num, fight_tower_pass_num)

struct XEquipDetails {
    int xequip_id{}, xequip_num{};
};
FIELDS(XEquipDetails, xequip_id, xequip_num)

struct LevelChallengeWaveResult {
    static constexpr const char* Event = TAEvents::LevelChallengeWaveResult;
    std::string level_type;
    int chapter_id{}, level_wave{}, fight_level{};
};
FIELDS(LevelChallengeWaveResult, level_type, chapter_id, level_wave, fight_level)

struct ChallengeLevelupRefresh {
    static constexpr const char* Event = TAEvents::ChallengeLevelupRefresh;
    std::string level_type;
    int chapter_id{}, level_wave{}, refresh_type{}, refresh_money{}, refresh_num{};
    std::vector<int> refresh_result;
};
FIELDS(ChallengeLevelupRefresh, level_type, chapter_id, level_wave, refresh_type, refresh_money, refresh_num,
       refresh_result)

struct ChallengeLevelupChoose {
    static constexpr const char* Event = TAEvents::ChallengeLevelupChoose;
    std::string level_type;
    int chapter_id{}, level_wave{};
    std::vector<int> refresh_result;
    int choose_result{}, fight_level{};
};
FIELDS(ChallengeLevelupChoose, level_type, chapter_id, level_wave, refresh_result, choose_result, fight_level)

struct ChallengeShopRefresh {
    static constexpr const char* Event = TAEvents::ChallengeShopRefresh;
    std::string level_type;
    int chapter_id{}, level_wave{}, refresh_type{};
    std::vector<int> refresh_result;
};
FIELDS(ChallengeShopRefresh, level_type, chapter_id, level_wave, refresh_type, refresh_result)

struct ChallengeShopBuy {
    static constexpr const char* Event = TAEvents::ChallengeShopBuy;
    std::string level_type;
    int chapter_id{}, level_wave{};
    std::vector<std::string> xhero_list;
    int grid_have{}, grid_no_use{};
    std::vector<int> awaked_skill_id;
};
FIELDS(ChallengeShopBuy, level_type, chapter_id, level_wave, xhero_list, grid_have, grid_no_use, awaked_skill_id)

struct DeathFight {
    static constexpr const char* Event = TAEvents::DeathFight;
    int chapter_id{}, level_floor{}, death_xequip{}, death_result{};
};
FIELDS(DeathFight, chapter_id, level_floor, death_xequip, death_result)

struct XequipShop {
    int xequip_id{}, xequip_price{};
};
FIELDS(XequipShop, xequip_id, xequip_price)

struct XequipBox {
    static constexpr const char* Event = TAEvents::XequipBox;
    std::string level_type;
    int chapter_id{}, level_floor{}, xequip_id{}, xequip_result{};
    std::string xequip_sort;
};
FIELDS(XequipBox, level_type, chapter_id, level_floor, xequip_id, xequip_result, xequip_sort)

struct BossChallengeTime {
    static constexpr const char* Event = TAEvents::BossChallengeTime;
    std::string level_type;
    int chapter_id{}, chapter_result{}, challenge_time{};
};
FIELDS(BossChallengeTime, level_type, chapter_id, chapter_result, challenge_time)

struct ArenaBuffRefresh {
    static constexpr const char* Event = TAEvents::ArenaBuffRefresh;
    int arena_refresh_type{}, arena_refresh_time{};
    std::vector<int> arena_buff_id;
};
FIELDS(ArenaBuffRefresh, arena_refresh_type, arena_refresh_time, arena_buff_id)

struct ArenaStartFight {
    static constexpr const char* Event = TAEvents::ArenaStartFight;
    int arena_start_time{};
    std::vector<int> choose_weapon, equip_combination, talent_combination, pet_combination, arena_buff_combination;
    std::vector<std::string> player_attribute;
    int arena_damage{}, arena_rank{}, arena_cup{}, arena_group{};
};
FIELDS(ArenaStartFight, arena_start_time, choose_weapon, equip_combination, talent_combination, pet_combination,
       arena_buff_combination, player_attribute, arena_damage, arena_rank, arena_cup, arena_group)

struct ArenaEndFight {
    static constexpr const char* Event = TAEvents::ArenaEndFight;
    int arena_end_damage{};
    std::vector<int> equip_combination, talent_combination, pet_combination, arena_buff_combination;
    std::vector<std::string> player_attribute;
    int arena_damage{}, arena_rank{}, arena_cup{}, arena_group{};
};
FIELDS(ArenaEndFight, arena_end_damage, equip_combination, talent_combination, pet_combination, arena_buff_combination,
       player_attribute, arena_damage, arena_rank, arena_cup, arena_group)

struct ArenaReward {
    int item_id{}, item_num{};
    std::string item_type;
};
FIELDS(ArenaReward, item_id, item_num, item_type)

struct ArenaResultDay {
    static constexpr const char* Event = TAEvents::ArenaResultDay;
    std::int64_t arena_damage{};
    int arena_rank{}, arena_cup{}, arena_group{};
    std::vector<ArenaReward> arena_reward;
};
FIELDS(ArenaResultDay, arena_damage, arena_rank, arena_cup, arena_group, arena_reward)

struct ArenaResultGroup {
    static constexpr const char* Event = TAEvents::ArenaResultGroup;
    std::int64_t arena_damage{};
    int arena_rank{}, arena_cup{}, arena_group{}, arena_get_cup{};
    std::vector<ArenaReward> arena_reward;
};
FIELDS(ArenaResultGroup, arena_damage, arena_rank, arena_cup, arena_group, arena_get_cup, arena_reward)

struct ArenaResultSeason {
    static constexpr const char* Event = TAEvents::ArenaResultSeason;
    std::int64_t arena_damage{};
    int arena_rank{}, arena_cup{}, arena_group{};
    std::vector<ArenaReward> arena_reward;
};
FIELDS(ArenaResultSeason, arena_damage, arena_rank, arena_cup, arena_group, arena_reward)

struct PvPRankReward {
    std::string resource_type;
    int resource_id{}, resource_num{};
};
FIELDS(PvPRankReward, resource_type, resource_id, resource_num)

struct PvPRankRewardGet {
    static constexpr const char* Event = TAEvents::PvPRankRewardGet;
    int pvp_rank{};
    std::vector<PvPRankReward> pvp_rank_reward;
};
FIELDS(PvPRankRewardGet, pvp_rank, pvp_rank_reward)

struct PvPSeasonRewardGet {
    static constexpr const char* Event = TAEvents::PvPSeasonRewardGet;
    int pvp_rank{};
    std::vector<PvPRankReward> pvp_season_reward;
};
FIELDS(PvPSeasonRewardGet, pvp_rank, pvp_season_reward)

struct PvPWaveResult {
    static constexpr const char* Event = TAEvents::PvPWaveResult;
    int fence_hp{}, pvp_wave_win_num{}, pvp_retry_num{};
    bool pvp_wave_win{};
    int pvp_wave_time{}, pvp_wave_match_self{}, pvp_wave_match_enemy{};
    std::vector<int> awaked_skill_id;
};
FIELDS(PvPWaveResult, fence_hp, pvp_wave_win_num, pvp_retry_num, pvp_wave_win, pvp_wave_time, pvp_wave_match_self,
       pvp_wave_match_enemy, awaked_skill_id)

struct PvPBattleResult {
    static constexpr const char* Event = TAEvents::PvPBattleResult;
    int fight_level{}, grid_have{}, silver_get_total{};
    std::vector<int> skill_get_combination, xhero_get_combination, hero_combination;
    int pvp_wave_win_num{}, pvp_retry_num{}, pvp_trophies_num{}, pvp_rank_before{}, pvp_rank{};
};
FIELDS(PvPBattleResult, fight_level, grid_have, silver_get_total, skill_get_combination, xhero_get_combination,
       hero_combination, pvp_wave_win_num, pvp_retry_num, pvp_trophies_num, pvp_rank_before, pvp_rank)

struct DemonFightResult {
    static constexpr const char* Event = TAEvents::DemonFightResult;
    std::int64_t demon_score{}, demon_score_total{}, demon_socre_high{};
    int demon_rank{};
};
FIELDS(DemonFightResult, demon_score, demon_score_total, demon_socre_high, demon_rank)

struct DemonRankReward {
    static constexpr const char* Event = TAEvents::DemonRankReward;
    std::int64_t demon_score_total{};
    int demon_rank{}, email_reward_id{};
};
FIELDS(DemonRankReward, demon_score_total, demon_rank, email_reward_id)

struct FightGroupStart {
    static constexpr const char* Event = TAEvents::FightGroupStart;
    int fight_group_is_invite{};
    std::string fight_group_friend_id;
    int fight_group_left_time{};
    std::vector<int> fight_group_my_plant, fight_group_friend_plant;
};
FIELDS(FightGroupStart, fight_group_is_invite, fight_group_friend_id, fight_group_left_time, fight_group_my_plant,
       fight_group_friend_plant)

struct FightGroupReward {
    int item_id{}, item_num{};
};
FIELDS(FightGroupReward, item_id, item_num)

struct FightGroupResult {
    static constexpr const char* Event = TAEvents::FightGroupResult;
    int fight_group_is_invite{};
    std::string fight_group_friend_id;
    int fight_group_stage{};
    std::int64_t fight_group_my_damage{}, fight_group_friend_damage{};
    std::vector<FightGroupReward> fight_group_reward;
};
FIELDS(FightGroupResult, fight_group_is_invite, fight_group_friend_id, fight_group_stage, fight_group_my_damage,
       fight_group_friend_damage, fight_group_reward)

}
