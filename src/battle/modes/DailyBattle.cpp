#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/settings/LanguageManager.h"

#include <fmt/format.h>

namespace DAded {
namespace {
constexpr std::size_t cards = 2;  // of the day: a gift and a nuisance

BattleStruct Today() {
    auto& daily = DailyChallengeManager::Ins();
    daily.CheckContent();
    const auto& data = daily.Data;
    const auto* level = TableManager::Ins().Row<XLevelCfg>(data.ChallengeLevel);
    const auto* place = TableManager::Ins().Row<XLevelCfg>(data.MapLevelID);
    Ints buffs = data.BuffList;
    buffs.resize(std::min(buffs.size(), cards));
    return {.BattleType = CombatType::DailyChallenge,
            .BattleId = data.ChallengeLevel,
            .WaveId = daily.GetCurDifficultyCfg().WaveID,
            .WaveReward = level ? level->WaveReward : -1,
            .MapId = place ? place->MapID : 1,
            .MonsterIds = data.MonsterList,
            .LevelBuff = buffs};
}
}

// The challenge of the day. Its pests are as strong as the player's best hero for each cell, so it is hard for
// everybody, and every wave that he reaches brings points.
class DailyBattle : public BaseBattle {
public:
    DailyBattle()
        : BaseBattle(Today(), {.LevelType = "daily",
                               .StartCoins = GlobalConfig::DailyLevelStartSilverCoin,
                               .Grid = GlobalConfig::DailyLevelGrid,
                               .Revives = 1,
                               .Afterwards = OpenSimState::DailyChallenge}) {}

    eng::Task<> Load() override {
        co_await BaseBattle::Load();
        const auto& growth = DailyChallengeManager::Ins().GetCurDifficultyCfg().AttributeParameter;
        const Fighter* wall = fighters.Wall();
        if (growth.size() < 3 || !wall) co_return;
        const float attack = float(GetHeroMaxRateOfFightToGridCount());
        const float health = float(wall->attributes.GetBaseValueF(AttrType::MaxHP));
        BattleData.PowerUp = {attack * float(growth[0]) / 10000,
                              health * float(growth[1]) / 10000 + attack * float(growth[2]) / 10000};
    }

    int ReportedWave() const override { return waves.CurrentWaveIndex; }  // reports count these from 0

    BattleSummary Summary() const override {
        auto summary = BaseBattle::Summary();
        auto& texts = LanguageManager::Ins();
        summary.title = texts.GetString("SystemUnlock_FightDay");
        summary.line = fmt::format("[color=#FFFF66]+{}[/color]{}",
                                   DailyChallengeManager::Ins().CalScoreByWave(result.WinWaveCount),
                                   texts.GetString("FIGHT_DAY_REWARD_WAVE"));
        return summary;
    }

    void OnEnd(EBattleState state) override {
        if (state == EBattleState::Win || state == EBattleState::Lose)
            DailyChallengeManager::Ins().AddResult(result.WinWaveCount);
    }
};

namespace {
const Listed kind{BattleKind{.type = CombatType::DailyChallenge, .make = [](int) -> std::unique_ptr<BaseBattle> {
                                 return std::make_unique<DailyBattle>();
                             }}};
}
}
