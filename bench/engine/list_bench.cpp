#include "engine/ui/ui.h"

#include <benchmark/benchmark.h>

using namespace eng;

// 10,000 rows of a virtual list run past: what one frame costs, with the rows that come into sight, without drawing.
static void scrollLongList(benchmark::State& state) {
    App app({.assets = "tests/engine/res", .scene = ""});
    auto& ui = ins<ui::Ui>();
    ui.loadPackage("Lists");
    auto& window = *ui.create("ui://Lists/Many");
    ui.root().add(window);
    auto& list = window.get<ui::List>("list");
    list.setCount(10'000, [](ui::Component& row, int index) { row.set("title", fill("Row {0}", index)); });
    app.step();
    float at = 0;
    for (auto _ : state) {
        at = at < 1'000'000 ? at + static_cast<float>(state.range(0)) : 0;
        list.scroll->moveTo({0, at});
        app.step();
    }
}
BENCHMARK(scrollLongList)->Arg(0)->Arg(60)->Arg(1000)->Unit(benchmark::kMicrosecond);
