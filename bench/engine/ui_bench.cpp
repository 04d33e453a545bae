#include "engine/device.h"
#include "engine/test.h"
#include "engine/ui.h"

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

// 150 reward cells of seven nodes each.
void fillRoot(Game& game) {
    game.ui.loadPackage("Common");
    for (int i = 0; i < 150; i++) {
        auto* cell = game.ui.create("ui://Common/RewardCell");
        cell->set({{"icon", "ui://Common/item_" + std::to_string(i % 4 + 1)}, {"title", i}, {"reddot", i % 2}});
        cell->x = static_cast<float>(i % 10) * 108;
        cell->y = static_cast<float>(i / 10) * 128;
        cell->scaleX = cell->scaleY = .65f;
        game.ui.root().add(*cell);
    }
}
}

static void layoutOfAThousandNodes(benchmark::State& state) {
    Game game;
    fillRoot(game);
    for (auto _ : state) game.ui.layout();
}
BENCHMARK(layoutOfAThousandNodes)->Unit(benchmark::kMillisecond);

static void layoutAndDrawingOfAThousandNodes(benchmark::State& state) {
    Game game;
    fillRoot(game);
    auto& painter = ins<Painter>();
    const auto frame = [&] {
        game.ui.layout();
        game.ui.paint(painter);
    };
    painter.draw({540, 960}, [&] {
        frame();
        for (auto _ : state) frame();
    });
}
BENCHMARK(layoutAndDrawingOfAThousandNodes)->Unit(benchmark::kMillisecond);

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
