#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/tables/HeroTables.h"
#include "ui/hero/HeroWindow.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace ZavUroz;

namespace {

// A frame in which the shelves with 500 heroes move on by one row.
void ScrollRoster(benchmark::State& state) {
    eng::App app{{.data = std::filesystem::temp_directory_path() / "bramble-roster/device", .scene = ""}};
    Tessel::SDK::Analytics::TASDK::Ins().Init();
    eng::make<Tessel::LocalDataManager>();
    eng::make<Tessel::UIManager>();
    eng::make<Tessel::SceneManager>();
    auto& roster = HeroSystemData::Ins();
    while (roster.AllHeros->size() < 500)
        for (const auto& row : Tessel::TableManager::Ins().Rows<HeroCfg>()) roster.CreateHero(HeroCid{row.ID});
    auto* window = Tessel::UIManager::Ins().ShowWindow<HeroPresenter>();
    for (int frame = 0; frame < 5; frame++) app.step(.016f);
    auto& shelves = window->View().content->get<eng::ui::List>("list");
    if (shelves.itemCount() < 500) state.SkipWithError("the shelves are empty");
    constexpr int perRow = 5;
    int first = 0;
    for (auto _ : state) {
        first = (first + perRow) % 450;
        shelves.show(first, false, true);
        app.step(.016f);
    }
}
BENCHMARK(ScrollRoster)->Unit(benchmark::kMicrosecond);

}
