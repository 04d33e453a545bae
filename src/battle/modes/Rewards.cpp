#include "battle/modes/PVPBattle.h"
#include "data/LocalDataManager.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/PvPManager.h"
#include "meta/player/PlayerManager.h"

#include <fmt/format.h>

// What a battle pays, and what is told about it.
namespace DAded {

ItemCounts BaseBattle::DrawRewards() {
    ItemCounts rewards;
    if (result.IsMainNewLV) RewardTools::MergeIntDic(rewards, result.firstRewards);
    if (BattleData.WaveReward > 0)
        for (int wave = 0; wave < result.WinWaveCount; wave++)
            RewardTools::MergeIntDic(rewards, RewardTools::RollDrop(BattleData.WaveReward).items);
    return rewards;
}

// All of it is the player's, and on disk, before anybody sees it: nothing is lost when the game ends here. What the end
// has counted, like the try that is used up, gets there along with it and not before.
void BaseBattle::PayRewards() {
    ItemCounts rewards = DrawRewards();
    RewardTools::MergeIntDic(rewards, trophies.drops);
    result.rewards = RewardTools::CalRandomItems(rewards);
    RewardTools::ReceiveCommonItemDict(result.rewards, fmt::format("FightEnd_{}", eng::nameOf(BattleData.BattleType)));
    PlayerManager::Ins().PlayerData.IsFirstCombatComplete = 1;
    LocalDataManager::Ins().CheckSave();
    Report();
}

static std::string_view KindOf(int reward) {
    switch (RewardTools::GetRewardTypeById(reward)) {
    case RewardType::DivineTreeFruit: return "fruit";
    case RewardType::Hero: return "hero";
    default: return "item";
    }
}

// What the player has built in this battle.
template <class R> static R ReportOf(const BaseBattle& battle) {
    R report;
    report.fight_level = battle.player.Lv;
    report.silver_get_total = battle.player.TotalSliverCoin;
    report.hero_combination = HeroRoleManager::Ins().GetHeroCidAndLvList();
    for (const auto& [card, count] : battle.cards.Taken())
        report.skill_get_combination.insert(report.skill_get_combination.end(), std::size_t(count), card);
    for (const BagGrid::Piece* piece : battle.grid.In(BagGrid::Place::Grid))
        if (piece->Item.FrozenRound <= 0)
            report.xhero_get_combination.push_back(piece->Hero ? piece->Hero->ID : piece->Item.Id);
    report.grid_have = int(battle.grid.Opened().size());
    return report;
}

void BaseBattle::Report() const {
    const Fighter* wall = fighters.Wall();
    auto report = ReportOf<ta::LevelChallengeResult>(*this);
    report.level_type = Rules.LevelType;
    report.chapter_id = BattleData.BattleId;
    report.chapter_result = BattleState == EBattleState::Win;
    report.level_floor = ReportedWave();
    if (BattleData.BattleType == CombatType::Arena) report.level_score = result.points;
    report.fence_hp = wall ? wall->attributes.GetBaseValue(AttrType::MaxHP) : 0;
    for (const auto& [id, count] : result.rewards)
        report.challenge_reward.push_back({std::string(KindOf(id)), id, count});
    for (int i = 0; i < waves.CurrentWaveIndex; i++)
        report.fight_wave_time.push_back({i + 1, waves.All[std::size_t(i)].time});
    report.awaked_skill_id = bag.GetBagRoleBondsSkillListIds(*this);
    TASDK::Ins().Track(report);
}

void PVPBattle::Report() const {
    const auto& duels = PvPManager::Ins();
    auto report = ReportOf<ta::PvPBattleResult>(*this);
    report.pvp_wave_win_num = won_;
    report.pvp_retry_num = GetCurHp();
    report.pvp_trophies_num = duels.Data.TrophyNum;
    report.pvp_rank_before = duels.FindRankCfgByTrophies(duels.Data.InitalTrophy).ID;
    report.pvp_rank = duels.GetRank().ID;
    TASDK::Ins().Track(report);
}

}
