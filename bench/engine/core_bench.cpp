#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

using namespace eng;

namespace {
Task<> sleeper() { co_await delay(1'000'000'000); }
Task<> watcher(const bool& over) {
    co_await until([&over] { return over; });
}
Task<> everyFrame() {
    while (true) co_await nextFrame();
}
Task<> shortWork() { co_await delay(10); }

void frames(benchmark::State& state, Task<> (*task)()) {
    App app({.scene = ""});
    for (int i = 0; i < 10'000; i++) app.tasks.start(task());
    for (auto _ : state) app.step();
}
}

// Aim: 0.3 ms a frame with 10,000 waiting tasks.
void tasksThatSleep(benchmark::State& state) { frames(state, sleeper); }
void tasksThatWatch(benchmark::State& state) {
    static constexpr bool never = false;
    frames(state, [] { return watcher(never); });
}
void tasksOfEveryFrame(benchmark::State& state) { frames(state, everyFrame); }
BENCHMARK(tasksThatSleep)->Unit(benchmark::kMillisecond);
BENCHMARK(tasksThatWatch)->Unit(benchmark::kMillisecond);
BENCHMARK(tasksOfEveryFrame)->Unit(benchmark::kMillisecond);

void aTaskFromStartToEnd(benchmark::State& state) {
    App app({.scene = ""});
    for (auto _ : state) {
        for (int i = 0; i < 100; i++) app.tasks.start(shortWork());
        app.step();
    }
    state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(aTaskFromStartToEnd);

// Aim: 1 ms a frame.
void behavioursThatUpdate(benchmark::State& state) {
    struct Walker : Behaviour {
        void onUpdate(float step) override { object->at.x += step; }
    };
    App app({.scene = ""});
    for (int i = 0; i < 5000; i++) ins<Scene>().create("Slug").add<Walker>();
    for (auto _ : state) app.step();
}
BENCHMARK(behavioursThatUpdate)->Unit(benchmark::kMillisecond);

// Each test makes an App of its own.
void anApp(benchmark::State& state) {
    for (auto _ : state) App({.scene = ""}).step();
}
BENCHMARK(anApp);
