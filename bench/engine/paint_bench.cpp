#include "engine/app.h"
#include "engine/paint.h"

#include <benchmark/benchmark.h>

using namespace eng;

// A full battle: 300 monsters and 2,000 turned, glowing shots, drawn into memory.
static void battle(benchmark::State& state) {
    App app({.assets = "bench/engine", .scene = ""});
    Painter& painter = ins<Painter>();
    const float k = float(state.range(0)) / 1080;
    const Picture monster{.name = "slug", .drawn = true}, shot{.name = "seed", .drawn = true};
    const Int2 size{int(1080 * k), int(1920 * k)};
    for (auto _ : state) {
        Random random;
        painter.draw(size, [&] {
            painter.state.transform = Transform::scale({k, k});
            painter.box({0, 0, 1080, 1920}, {.fill = {.4f, .7f, .9f, 1}, .bottom = Colour{.3f, .6f, .3f, 1}});
            const auto before = painter.state;
            for (int i = 0; i < 300; i++)
                painter.picture(monster, {random.real(0, 940), random.real(0, 1780), 140, 140});
            for (int i = 0; i < 2000; i++) {
                painter.state.transform = before.transform *
                                          Transform::move({random.real(0, 1080), random.real(0, 1920)}) *
                                          Transform::turn(random.real(0, 360));
                painter.picture(shot, {-15, -15, 30, 30}, {.colour = {}, .glow = .5f});
            }
        });
    }
}
BENCHMARK(battle)->Arg(540)->Arg(1080)->Unit(benchmark::kMillisecond);
