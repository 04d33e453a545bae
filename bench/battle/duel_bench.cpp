#include "battle/BattleGame.h"
#include "battle/modes/PVPBattle.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace DAded;

namespace {

// A full garden is packed for others and read back, between two rounds: at most 5 ms.
void GardenThereAndBack(benchmark::State& state) {
    BattleGame game(std::filesystem::temp_directory_path() / "bramble-duel");
    BaseBattle& battle = game.Load(CombatType::PVP);
    battle.Begin();
    game.app.stepUntil([&] { return battle.InBattle(); });
    Oppoents garden;
    for (int i = 0; i < 63; i++) garden.Add(*battle.fighters.Hero());
    for (auto _ : state) benchmark::DoNotOptimize(Deserialize(garden.ToJSON()));
}
BENCHMARK(GardenThereAndBack)->Unit(benchmark::kMillisecond);

}
