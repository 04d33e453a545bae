#include "meta/settings/LanguageManager.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>

using namespace eng;
using MainGame::LanguageManager;

namespace {

// 10,000 texts in six languages.
std::string ManyTexts() {
    const std::string folder = std::filesystem::temp_directory_path() / "bramble-texts";
    std::filesystem::create_directories(folder + "/Table");
    std::ofstream table(folder + "/Table/Language.csv");
    table << "ID^Key^Chinese^English^Malay^Vietnamese^Thai^Indonesian\n^^^^^^^\n";
    for (int i = 0; i < 10000; i++) {
        table << fmt::format("Text_{0}^Text_{0}", i);
        for (int language = 0; language < 6; language++) table << "^A text of the usual length, number " << i;
        table << '\n';
    }
    return folder;
}

}

static void LoadTexts(benchmark::State& state) {
    const std::string folder = ManyTexts();
    for (auto _ : state) {
        state.PauseTiming();
        auto app = std::make_unique<App>(Setup{.assets = folder, .scene = ""});
        auto& language = LanguageManager::Ins();
        state.ResumeTiming();
        benchmark::DoNotOptimize(language.GetString("Text_1"));
        state.PauseTiming();
        app.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(LoadTexts)->Unit(benchmark::kMillisecond);

static void LookUpText(benchmark::State& state) {
    App app({.assets = ManyTexts(), .scene = ""});
    auto& language = LanguageManager::Ins();
    std::vector<std::string> keys;
    for (int i = 0; i < 10000; i += 7) keys.push_back(fmt::format("Text_{}", i));
    std::size_t at = 0;
    for (auto _ : state) benchmark::DoNotOptimize(language.GetString(keys[at++ % keys.size()]));
}
BENCHMARK(LookUpText);
