#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/shop/ShopManager.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace ZavUroz;

// A thousand boxes of heroes. Aim: 50 ms. The shares are those of who was inside; one in ten is rare by its table, and
// whoever waits for the tenth box gets one.
static void OpenBoxes(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "bramble-boxes/device";
    double rare = 0, boxes = 0;
    int longestWait = 0;
    for (auto _ : state) {
        state.PauseTiming();
        eng::App app{{.data = folder, .scene = ""}};
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        eng::make<Tessel::LocalDataManager>();
        HeroRoleManager::Ins().Init();
        ShopManager::Ins().Init();
        state.ResumeTiming();
        int wait = 0;
        for (int i = 0; i < 1000; i++) {
            const auto opened = ShopManager::Ins().OpenTreasureBox(TreasureBoxType::Superior, 1, BoxCost::Money);
            const bool isRare = !opened.Drawn.empty() && opened.Drawn[0].Rarity == 100;
            longestWait = std::max(longestWait, ++wait);
            if (isRare) wait = 0;
            rare += isRare;
            boxes++;
        }
    }
    state.counters["rareShare"] = rare / boxes;
    state.counters["longestWait"] = longestWait;
}
BENCHMARK(OpenBoxes)->Unit(benchmark::kMillisecond);
