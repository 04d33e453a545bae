#include "data/sdk/SDKHandler.h"
#include "data/sdk/TASDK.h"
#include "engine/device/sim_sdk.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// One event of a finished wave, with what every event tells about the player.
static void TrackEvent(benchmark::State& state) {
    const std::string folder = std::filesystem::temp_directory_path() / "bramble-sdk-bench";
    eng::App app({.data = folder, .prefs = folder + "/prefs.json", .scene = ""});
    Tessel::SDK::SDKHandler::Ins();
    auto& analytics = Tessel::SDK::Analytics::TASDK::Ins();
    for (auto _ : state) {
        analytics.Track(
            ta::LevelChallengeWaveResult{.level_type = "Main", .chapter_id = 3, .level_wave = 12, .fight_level = 4});
        eng::ins<eng::SimSdk>().calls.clear();
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(TrackEvent)->Unit(benchmark::kMicrosecond);
