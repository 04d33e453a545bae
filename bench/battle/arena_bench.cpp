#include "battle/BattleGame.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace DAded;

namespace {

// Three minutes with a guest and all whom he calls, at 60 frames a second: each frame at most 4 ms without drawing.
void WholeArena(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    constexpr float frame = 1.f / 60;
    std::vector<double> frames;  // ms
    for (auto _ : state) {
        BattleGame game(std::filesystem::temp_directory_path() / "bramble-arena");
        BaseBattle& battle = game.Load(CombatType::Arena, int(state.range(0)));
        battle.Begin();
        while (!battle.IsLeft()) {
            if (Fighter* wall = battle.fighters.Wall()) wall->attributes.SetValue(AttrType::HP, 1000);  // it holds
            const auto start = Clock::now();
            game.app.step(frame);
            frames.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        }
    }
    std::ranges::sort(frames);
    state.counters["typical ms"] = frames[frames.size() / 2];
    state.counters["99 of 100 ms"] = frames[frames.size() * 99 / 100];
}
BENCHMARK(WholeArena)->Arg(1001)->Arg(1002)->Iterations(1)->Unit(benchmark::kSecond);

}
