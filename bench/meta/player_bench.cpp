#include "data/LocalDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"

#include <benchmark/benchmark.h>

using ZavUroz::PlayerSystemUnlock;

// Windows and rules ask this all the time.
static void IsSystemOpen(benchmark::State& state) {
    eng::App app({.scene = ""});
    eng::make<Tessel::LocalDataManager>();
    auto& player = MainGame::PlayerManager::Ins();
    player.PlayerData.Lv = 99;
    for (auto _ : state) benchmark::DoNotOptimize(player.CheckSystemUnlock(PlayerSystemUnlock::FirstRecharge));
}
BENCHMARK(IsSystemOpen);

static void AskForRedDot(benchmark::State& state) {
    eng::App app({.scene = ""});
    eng::make<Tessel::LocalDataManager>();
    MainGame::PlayerManager::Ins().PlayerData.Lv = 99;
    for (auto _ : state) benchmark::DoNotOptimize(ZavUroz::Badge(PlayerSystemUnlock::FirstRecharge));
}
BENCHMARK(AskForRedDot);
