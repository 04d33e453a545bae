#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "meta/common/GameConfig.h"
#include "meta/hero/HeroSystemData.h"
#include "ui/battle/BagField.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <malloc.h>

using namespace DAded;
using eng::Vec2;

namespace {
constexpr int heroes[]{506001, 501001, 502001, 507001};

struct Packing : BaseBattle {
    using BaseBattle::BaseBattle;
    ZavUroz::IntRows types{{10, 70}, {2, 20}, {1, 10}}, stars{{1, 70}, {2, 27}, {3, 3}};
    const ZavUroz::IntRows& GetHeroTypeWeigh() const override { return types; }
    const ZavUroz::IntRows& GetHeroStarWeight() const override { return stars; }
};

struct Backpack {
    eng::App app{{.data = std::filesystem::temp_directory_path() / "bramble-backpack/device", .scene = ""}};
    std::optional<Packing> battle;

    Backpack() {
        eng::make<Tessel::LocalDataManager>();
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        auto& roster = ZavUroz::HeroSystemData::Ins();
        for (int location = 0; int id : heroes)
            roster.EditHero(roster.CreateHero(ZavUroz::HeroCid(id)))->DressedIndex = location++;
        battle.emplace(BattleStruct{.BattleType = CombatType::PVP, .BattleId = 1},
                       BattleRules{.LevelType = "main", .Grid = ZavUroz::GlobalConfig::LevelGrid});
        battle->player.SilverCoin = 1'000'000'000;
        battle->offers.Init(*battle);
        battle->bag.StartBag(*battle, OpenBagMode::EnterBattle);
    }
};

// One move of the finger with a hero of two cells over a full garden: at most 50 µs.
void DragMove(benchmark::State& state) {
    Backpack pack;
    auto& grid = pack.battle->grid;
    for (int y = 0; y < 9; y++)
        for (int x = 0; x < 7; x++) {
            grid.Open({x, y});
            const BagItem item{
                .Type = EBagItemType::Hero, .Id = 1 + 2 * (x % 2), .Star = 1 + (x + y) % 3, .IsBuy = true};
            grid.Add(pack.battle->offers.MakeRole(*pack.battle, item), BagGrid::Place::Grid, {x, y});
        }
    for (auto* piece : std::vector(grid.In(BagGrid::Place::Row))) grid.Forget(*piece);
    const auto& hero = grid.Add(pack.battle->offers.MakeRole(*pack.battle, {.Type = EBagItemType::Hero, .Id = 4}));

    BagField field;
    field.width = 1080;
    field.height = 1920;
    field.Open(*pack.battle);
    for (int i = 0; i < 100; i++) field.Move(.016f);
    eng::ui::Touch touch{*field.PlaceOf(hero)};
    field.pressed(touch);
    if (!field.takesDrag({0, -30})) state.SkipWithError("the hero stays where he is");
    float angle = 0;
    for (auto _ : state) {
        angle += .05f;
        field.dragged({540 + 300 * std::cos(angle), 800 + 300 * std::sin(angle)});
    }
}
BENCHMARK(DragMove)->Unit(benchmark::kMicrosecond);

// At most 50 µs.
void OfferRoll(benchmark::State& state) {
    Backpack pack;
    for (auto _ : state)
        if (pack.battle->offers.CalRandoms(*pack.battle).size() < 3) state.SkipWithError("too few offers");
}
BENCHMARK(OfferRoll)->Unit(benchmark::kMicrosecond);

// A thousand times new offers, and no more memory than after the first hundred. It is a duel, because those are not
// reported: the stand-in for the reporting service remembers everything.
void ThousandRefreshes(benchmark::State& state) {
    Backpack pack;
    const auto refresh = [&](int count) {
        for (int i = 0; i < count; i++) {
            pack.battle->player.SilverCoin = 1'000'000;
            if (!pack.battle->bag.Refresh(*pack.battle)) state.SkipWithError("no new offers");
        }
    };
    refresh(100);
    for (auto _ : state) {
        const auto before = mallinfo2().uordblks;
        refresh(1000);
        state.counters["bytes grown"] = double(mallinfo2().uordblks) - double(before);
    }
}
BENCHMARK(ThousandRefreshes)->Unit(benchmark::kMillisecond)->Iterations(1);

}
