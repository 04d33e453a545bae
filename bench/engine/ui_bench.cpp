#include "engine/device/device.h"
#include "engine/draw/raster.h"
#include "engine/play/test.h"
#include "engine/ui/ui.h"

#include <benchmark/benchmark.h>

using namespace eng;

namespace {
struct Game {
    App app{{.assets = "tests/engine/windows", .scene = ""}};
    ui::Ui& ui = ins<ui::Ui>();
    Game() { ins<Device>().screen = {1080, 1920}; }
};

struct Mail : ui::Window {
    bool load() override {
        auto& ui = ins<ui::Ui>();
        return ui.loadPackage("MailWin") && (content = ui.create("ui://MailWin/Main"));
    }
    ~Mail() override { ins<ui::Ui>().removePackage("MailWin"); }
};

// 200 reward cells of five nodes each, with shadows, gradients, outlined letters and pictures.
void fillRoot(Game& game) {
    game.ui.loadPackage("Common");
    for (int i = 0; i < 200; i++) {
        auto* cell = game.ui.create("ui://Common/RewardCell");
        cell->set({{"icon", "ui://Common/item_" + std::to_string(i % 4 + 1)}, {"title", i}, {"reddot", i % 2}});
        cell->x = static_cast<float>(i % 10) * 108;
        cell->y = static_cast<float>(i / 10) * 96;
        cell->scaleX = cell->scaleY = .6f;
        game.ui.root().add(*cell);
    }
}

// Takes what a graphics processor would be given.
struct Counter : Target {
    using Target::Target;
    long quads{};
    void add(const Quad&, const Opening&) override { quads++; }
};

void drawFrames(benchmark::State& state, Target& target) {
    Game game;
    fillRoot(game);
    auto& painter = ins<Painter>();
    painter.drawTo(target, [&] {
        for (auto _ : state) {
            game.ui.layout();
            game.ui.paint(painter);
        }
    });
}
}

static void layoutOfAThousandNodes(benchmark::State& state) {
    Game game;
    fillRoot(game);
    for (auto _ : state) game.ui.layout();
}
BENCHMARK(layoutOfAThousandNodes)->Unit(benchmark::kMillisecond);

static void aThousandNodesForTheGraphicsProcessor(benchmark::State& state) {
    Counter target({1080, 1920});
    drawFrames(state, target);
    state.counters["quads"] = static_cast<double>(target.quads) / static_cast<double>(state.iterations());
}
BENCHMARK(aThousandNodesForTheGraphicsProcessor)->Unit(benchmark::kMillisecond);

static void aThousandNodesIntoMemory(benchmark::State& state) {
    Raster target({540, 960});
    drawFrames(state, target);
}
BENCHMARK(aThousandNodesIntoMemory)->Unit(benchmark::kMillisecond);

static void openingAWindowWithItsPackage(benchmark::State& state) {
    Game game;
    for (auto _ : state) {
        auto* window = new Mail;
        window->show();
        game.ui.layout();
        window->destroy();
        game.app.step();
    }
}
BENCHMARK(openingAWindowWithItsPackage)->Unit(benchmark::kMillisecond);
