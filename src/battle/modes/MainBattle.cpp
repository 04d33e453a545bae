#include "battle/modes/MainBattle.h"

#include "battle/grid/WaveData.h"
#include "data/LocalDataManager.h"
#include "data/sdk/Reports.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/TesselLog.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/Define.h"
#include "meta/player/LevelData.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/GiftPackPush.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

namespace DAded {
namespace {

LevelData& Campaign() { return LocalDataManager::Ins().GetData<LevelData>(); }

std::unique_ptr<BaseBattle> Make(int level) {
    if (!level) {
        Debugger::LogError(LogKey::DEV5, "主线战斗关卡数据未传入 (no level is named: it is that of the player)");
        level = Campaign().CurrentLevel;
    }
    const auto* row = TableManager::Ins().Row<XLevelCfg>(level);
    return row ? std::make_unique<MainBattle>(*row) : nullptr;
}
const Listed kind{BattleKind{.type = CombatType::Main, .make = Make}};
}

MainBattle::MainBattle(const XLevelCfg& row)
    : BaseBattle({.BattleType = CombatType::Main,
                  .BattleId = row.ID,
                  .WaveId = row.WaveId,
                  .WaveReward = row.WaveReward,
                  .MapId = row.MapID,
                  .MonsterIds = row.MonsterID,
                  .PowerUp = row.PowerUp,
                  .LevelBuff = row.LevelBuff},
                 {.LevelType = "main",
                  .StartCoins = GlobalConfig::LevelStartSilverCoin,
                  .Grid = GlobalConfig::LevelGrid,
                  .Revives = 1}) {
    // Who has lost here before meets weaker monsters.
    const int lost = Campaign().MainFailTimes;
    if (!lost || row.ID != Campaign().CurrentLevel) return;
    for (const auto& step : DataManager::GlobalCfgs(GlobalConfig::DynamicDifficulty).IntRows())
        if (step.size() >= 2 && step[0] <= lost) monsterHp_ = (10000 - step[1]) / 10000.;
}

bool MainBattle::IsMainLastLV() const { return BattleData.BattleId >= Campaign().CurrentLevel; }

// What a first win pays is drawn now: the field shows what waits there.
eng::Task<> MainBattle::Load() {
    co_await BaseBattle::Load();
    const auto* row = TableManager::Ins().Row<XLevelCfg>(BattleData.BattleId);
    if (IsMainLastLV() && row->FirstReward > 0) result.firstRewards = RewardTools::RollDrop(row->FirstReward).items;
}

// With the share of players who came less far. Nobody is told that he is the last of all.
BattleSummary MainBattle::Summary() const {
    constexpr float spread = .02f, least = .01f;
    auto summary = BaseBattle::Summary();
    auto& texts = LanguageManager::Ins();
    if (const auto* row = TableManager::Ins().Row<XLevelCfg>(BattleData.BattleId))
        summary.title = fmt::format("{}. {}", row->ID, texts.GetString(row->Title));
    const float reached = float(waves.CurrentWaveIndex) / float(std::max<std::size_t>(waves.All.size(), 1));
    const float beaten = std::max((reached - eng::ins<eng::LookRandom>().real(0, spread)) * 100, least);
    summary.line = eng::fill(texts.GetString("X_FINISHWIN_09"), fmt::format("[color=#FFFF66]{:.2f}%[/color]", beaten));
    return summary;
}

void MainBattle::OnWaveWon() {
    BaseBattle::OnWaveWon();
    const int wave = waves.CurrentWaveIndex + 1;
    if (BattleData.BattleId == Campaign().CurrentLevel && wave > Campaign().MaxLayer) Campaign().MaxLayer = wave;
}

void MainBattle::OnEnd(EBattleState state) {
    ReportTime();  // the campaign counts on hearing it twice
    ClearWaveData();
    if (BattleData.BattleType == CombatType::Main && state != EBattleState::End)
        result.piggyBank = PiggyBank::AddBattle(waves.CurrentWaveIndex);
    auto& campaign = Campaign();
    const int level = campaign.CurrentLevel;
    if (BattleData.BattleId == level) {
        if (state == EBattleState::Win) campaign.MainFailTimes = 0;
        if (state == EBattleState::Lose) campaign.MainFailTimes = campaign.MainFailTimes + 1;
    }
    if (state != EBattleState::Win || !IsMainLastLV()) return;

    eng::ins<eng::Events>().send(EventConfig::OnTaskLevelFinish,
                                 OnTaskLevelFinish{.LevelID = level, .Layer = waves.CurrentWaveIndex, .IsWin = true});
    GiftPackPush::OnCombatClear(level);
    result.IsMainNewLV = true;
    if (level < std::ssize(TableManager::Ins().Rows<MapTitleCfg>())) {
        campaign.BeginNext();
        PlayerManager::Ins().UpdateAvatorUnlockState();
    } else {
        campaign.MaxLayer = waves.CurrentWaveIndex + 1;
    }
    SDK::Social::FBSDK::Ins().LogFirst(SDK::Social::FBEvent::FbMobileLevelAchieved);
}

}
