#include "../Allocations.h"
#include "data/LocalDataManager.h"
#include "engine/draw/mosaic.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"
#include "ui/battle/Field.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

using namespace DAded;

namespace {
// Takes quads as a graphics processor does: no pixel is our work.
struct Counter : eng::Target {
    using Target::Target;
    void add(const eng::Quad&, const eng::Opening&) override { quads++; }
    long quads{};
};

// A battlefield in the middle of a fight: half of the pests are wounded, some burn, some are frozen.
struct Fight {
    eng::App app{{.scene = ""}};
    BaseBattle* battle{};
    std::vector<FighterId> pests;

    Fight(int monsters, int shots) {
        eng::make<Tessel::LocalDataManager>();
        battle = BattleManager::Ins().CreateBattle(CombatType::Main, 1);
        auto& scene = eng::ins<eng::Scene>();
        scene.create("camera").add<eng::Camera>();
        scene.create("field").add<Field>();
        auto& chance = eng::ins<eng::Random>();
        for (int i = 0; i < monsters; i++) {
            Fighter& pest = *CreateMonster(*battle, 10001 + i % 4, {chance.real(-5, 5), chance.real(-2, 9)}, {});
            if (i % 2) pest.attributes.SetValue(AttrType::HP, pest.Value(AttrType::MaxHP) / 2);
            if (i % 5 == 0) pest.attributes.SetValue(AttrType::Burning, 1);
            if (i % 7 == 0) pest.attributes.SetValue(AttrType::Frozen, 1);
            pests.push_back(pest.id);
        }
        battle->fighters.PlaceBodies();
        const char* files[]{"Seed", "Lance", "Pod", "Pip"};
        for (int i = 0; i < shots; i++)
            battle->shots.Launch(*battle, files[i % 4], {}, {chance.real(-5, 5), chance.real(-5, 9)}, {0, 1});
        battle->shots.Frame(*battle, .01f);
        app.step();
    }
};

// Aim: 4 ms, with all that the painter does for a graphics processor.
void drawnFight(benchmark::State& state) {
    Fight fight(int(state.range(0)), int(state.range(1)));
    Counter target({1080, 1920});
    auto& painter = eng::ins<FieldPainter>();
    for (auto _ : state) {
        painter.lateUpdate(1 / 60.f);
        eng::ins<eng::Painter>().drawTo(target, [&] { fight.app.paint(eng::ins<eng::Painter>()); });
    }
    state.counters["quads"] = double(target.quads) / double(state.iterations());
}
BENCHMARK(drawnFight)->ArgNames({"pests", "shots"})->Args({300, 2000})->Unit(benchmark::kMillisecond);

// Without a graphics processor: forty pests walk over the ground of a chapter. Aim: 4 ms.
void walkedGround(benchmark::State& state) {
    Fight fight(40, 0);
    eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(fmt::format("Prefabs/Grounds/Main_{}", state.range(0))));
    eng::Mosaic screen({1080, 1920});
    auto& fighters = fight.battle->fighters;
    for (int frame = 0; auto _ : state) {
        const float step = frame++ % 200 < 100 ? .02f : -.02f;
        for (const auto pest : fight.pests) fighters.Get(pest)->at.y += step;
        fighters.PlaceBodies();
        eng::ins<FieldPainter>().lateUpdate(1 / 60.f);
        eng::ins<eng::Painter>().drawTo(screen, [&] { fight.app.paint(eng::ins<eng::Painter>()); });
        screen.finish();
    }
}
BENCHMARK(walkedGround)
    ->ArgNames({"chapter"})
    ->Arg(1)
    ->Arg(6)
    ->Arg(16)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

// A thousand hits a second are 17 in a frame. Aim: 0.3 ms more than without them, and no allocation.
void numbersAndFlashes(benchmark::State& state) {
    Fight fight(300, 0);
    auto& painter = eng::ins<FieldPainter>();
    const int hits = int(state.range(0));
    const auto show = [&] {
        for (int i = 0; i < hits; i++)
            fight.battle->effects.Show({.kind = Cue::Number,
                                        .id = int(i % 5 ? EHurtType::Damage : EHurtType::Crit),
                                        .who = fight.pests[std::size_t(i * 17) % fight.pests.size()],
                                        .number = -double(100 + i * 37)});
        painter.lateUpdate(1 / 60.f);
    };
    const auto nextFrame = [&] { fight.app.step(1e-6f); };  // forgets what was shown in the last one
    for (int i = 0; i < 100; i++) show(), nextFrame();
    long made = 0;
    for (auto _ : state) {
        const long before = allocations;
        show();
        made += allocations - before;
        state.PauseTiming();
        nextFrame();
        state.ResumeTiming();
    }
    state.counters["allocations"] = double(made) / double(state.iterations());
}
BENCHMARK(numbersAndFlashes)->ArgNames({"hits"})->Arg(0)->Arg(17)->Unit(benchmark::kMicrosecond);
}
