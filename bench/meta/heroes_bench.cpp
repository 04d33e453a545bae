#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/HeroTables.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace ZavUroz;

namespace {

// A player who has collected 500 heroes, at their highest level, and 60 compose items.
struct Collector {
    eng::App app{{.data = std::filesystem::temp_directory_path() / "bramble-heroes/device", .scene = ""}};

    explicit Collector(int stars = -1) {  // -1: of all forms
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        eng::make<Tessel::LocalDataManager>();
        auto& roster = HeroSystemData::Ins();
        while (roster.AllHeros->size() < 500)
            for (const auto& row : Tessel::TableManager::Ins().Rows<HeroCfg>())
                if (stars == -1 || row.QualityLv == stars)
                    roster.EditHero(roster.CreateHero(HeroCid{row.ID}))->Lv = row.HeroLv;
        for (int i = 0; i < 4; i++) HeroRoleManager::Ins().EquipHero(HeroUid{i + 1}, i);
        for (int item : {102101, 102102, 102103}) SimDataManager::Ins().Add(item, stars == -1 ? 20 : 0, {});
    }
};

void ComposeList(benchmark::State& state) {
    Collector game;
    for (auto _ : state) benchmark::DoNotOptimize(HeroCompose::CalComposeableList(SortModeType::Quality));
}
BENCHMARK(ComposeList)->Unit(benchmark::kMicrosecond);

// Everybody is asked, because nobody calls for attention: all have a star, and none can stand for another.
void HeroRedDot(benchmark::State& state) {
    Collector game(1);
    if (HeroTool::CheckHeroBtnState() != BtnState::HideRedPoint) state.SkipWithError("somebody does");
    for (auto _ : state) benchmark::DoNotOptimize(HeroTool::CheckHeroBtnState());
}
BENCHMARK(HeroRedDot)->Unit(benchmark::kMicrosecond);

void HeroAttributes(benchmark::State& state) {
    Collector game;
    const auto& hero = *HeroSystemData::Ins().GetHero(HeroUid{1});
    for (auto _ : state) benchmark::DoNotOptimize(PeripheryAttr(hero));
}
BENCHMARK(HeroAttributes)->Unit(benchmark::kMicrosecond);

}
