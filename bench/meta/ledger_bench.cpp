#include "engine/app.h"
#include "meta/items/RewardTools.h"

#include <benchmark/benchmark.h>

static void RollDrop(benchmark::State& state) {
    eng::App app({.scene = ""});
    for (auto _ : state) benchmark::DoNotOptimize(ZavUroz::RewardTools::RollDrop(int(state.range(0))));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(RollDrop)->Arg(1001)->Arg(1004);
