#include "battle/scene/BaseBattle.h"
#include "meta/modes/PastWarsManager.h"
#include "meta/settings/LanguageManager.h"

#include <fmt/format.h>

namespace DAded {

// A battle of an old war: one full purse, one packing, and then wave upon wave. Nobody waits until the last of a wave
// has fallen, and nobody builds the wall again.
class PastWarsBattle : public BaseBattle {
public:
    PastWarsBattle(const FightPastChallengeCfg& war, std::size_t level)
        : BaseBattle({.BattleType = CombatType::PastWars,
                      .BattleId = (war.ID - 1) * 3 + int(level) + 1,  // all levels of all wars, as reports count them
                      .WaveId = war.Wave.at(level),
                      .MapId = war.FightBg.at(level),
                      .MonsterIds = war.Monster.at(level),
                      .PowerUp = war.PowerUp.at(level),
                      .LevelBuff = level < war.LevelBuff.size() ? war.LevelBuff[level] : Ints{}},
                     {.LevelType = "past",
                      .StartCoins = GlobalConfig::FightPassSliver,
                      .Grid = GlobalConfig::FightPassGrid,
                      .LeftOutCards = GlobalConfig::FightPassDeleteSkill,
                      .Stage = int(level),
                      .PacksOnce = true,
                      .Afterwards = OpenSimState::PastWars}),
          name_(war.LevelName.at(level)) {}

    int ReportedWave() const override { return 1; }  // nobody packs between them: to reports they are one

    BattleSummary Summary() const override {
        auto summary = BaseBattle::Summary();
        const auto& wars = PastWarsManager::Ins();
        auto& texts = LanguageManager::Ins();
        summary.title = fmt::format("{}-{} {}", wars.CurId, wars.CurIndex + 1, texts.GetString(name_));
        if (summary.isWon) summary.count.clear();  // to him it was one wave; who loses reads how far he came
        summary.instead = texts.GetString(summary.isWon ? "PastWars_Waits" : "PastWars_Lost");
        return summary;
    }

    void OnEnd(EBattleState state) override {
        ReportTime();  // these battles count on hearing it twice, too
        if (state == EBattleState::Win) PastWarsManager::Ins().PassCombat();
    }

protected:
    eng::Task<> Play() override {
        co_await Backpack(OpenBagMode::EnterBattle);
        PlaceHeroes();
        BeginWave();
        const int last = int(waves.All.size()) - 1;
        for (int wave = 0; wave <= last; wave++) {
            waves.Start(wave);
            co_await Fight([this, wave, last] { return wave < last ? waves.IsSent() : waves.IsEnd(); });
            if (HasFallen()) co_return co_await Settle(EBattleState::Lose);
            OnWaveWon();
        }
        co_await Settle(EBattleState::Win);
    }

private:
    const std::string name_;  // text key
};

namespace {
std::unique_ptr<BaseBattle> Make(int) {
    const auto& wars = PastWarsManager::Ins();
    const auto* war = wars.GetCurWar();
    const std::size_t level = std::size_t(wars.CurIndex);
    return war && level < war->Wave.size() ? std::make_unique<PastWarsBattle>(*war, level) : nullptr;
}
const Listed kind{BattleKind{.type = CombatType::PastWars, .make = Make}};
}
}
