#include "engine/draw/art.h"
#include "engine/draw/draw.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"
#include "engine/draw/stage.h"

#include <benchmark/benchmark.h>
#include <ctime>
#include <fstream>
#include <set>
#include <sstream>

using namespace eng;

namespace {

// Takes quads as a graphics processor does: no pixel is our work.
struct Counter : Target {
    using Target::Target;
    void add(const Quad&, const Opening&) override { quads++; }
    long quads{};
};

struct Battle : Module {
    PicturePtr seed = load<Picture>("seed");
    std::vector<Blit> shots;
    std::vector<std::string> numbers;
    std::vector<Print> prints;

    void draw(Canvas& canvas) override {
        canvas.pictures({0, 5}, shots);
        canvas.texts({0, 9}, prints);
    }
};

// Monsters with pictures that move, turned shots that glow, and floating numbers.
struct World {
    App app{{.assets = "bench/engine", .scene = ""}};
    Camera& camera = ins<Scene>().create("camera").add<Camera>();
    Battle& battle = make<Battle>();

    World(int monsters, int shots, int numbers) {
        Random random;
        const auto somewhere = [&] { return Vec2{random.real(-5, 5), random.real(-9, 9)}; };
        for (int i = 0; i < monsters; i++) {
            Object& object = ins<Scene>().create("monster");
            object.at = somewhere();
            object.at.z = object.at.y;
            auto& sprite = object.add<Sprite>();
            sprite.picture = load<Picture>("slug");
            sprite.size = {1.4f, 1.4f};
            object.add<Clips>().clips = {{"idle", 1, Motion::Breathe, {}}};
        }
        for (int i = 0; i < shots; i++)
            battle.shots.push_back({battle.seed.get(), somewhere(), {.3f, .3f}, random.real(0, 360), 0, {}, .5f});
        for (int i = 0; i < numbers; i++) battle.numbers.push_back(std::to_string(random.number(1, 9999)));
        for (auto& number : battle.numbers) battle.prints.push_back({.text = number, .at = somewhere()});
        app.step();
    }
};

void list(benchmark::State& state) {
    World world(int(state.range(0)), int(state.range(1)), int(state.range(2)));
    Counter target({1080, 1920});
    for (auto _ : state) ins<Painter>().drawTo(target, [&] { world.app.paint(ins<Painter>()); });
    state.counters["quads"] = double(target.quads) / double(state.iterations());
}

void inMemory(benchmark::State& state) {
    World world(300, 2000, 0);
    const int width = int(state.range(0));
    for (auto _ : state) benchmark::DoNotOptimize(world.camera.capture({width, width * 16 / 9}));
}

// The game's picture that takes longest when it is first seen. A frame can leave the next one out, but not stop in the
// middle of one. Aim: 6 ms.
void slowestPicture(benchmark::State& state) {
    App app({.scene = ""});
    std::set<std::string> names;
    std::ifstream lines("Assets/GameRes/pictures.txt");
    for (std::string line, name; std::getline(lines, line);)
        if (std::istringstream(line) >> name && name != "#") names.insert(name.substr(0, name.find('*')));
    const auto worked = [] {  // milliseconds of this thread: others may use the machine at the same time
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    Counter target({1080, 1920});
    double slowest = 0;
    for (auto _ : state)
        for (const auto& name : names) {
            double best = 1e9;
            for (int i = 0; i < 5; i++) {
                ins<Atlas>().tidy(0);
                ins<Gallery>().tidy();
                const double start = worked();
                ins<Painter>().drawTo(target, [&] { ins<Painter>().picture(*load<Picture>(name), {0, 0, 150, 150}); });
                best = std::min(best, worked() - start);
            }
            if (best > slowest) slowest = best, state.SetLabel(name);
        }
    state.counters["milliseconds"] = slowest;
}

void emptyApp(benchmark::State& state) {
    for (auto _ : state) App app({.scene = ""});
}

}

BENCHMARK(list)
    ->ArgNames({"monsters", "shots", "numbers"})
    ->Args({0, 5000, 0})
    ->Args({300, 0, 0})
    ->Args({0, 0, 1000})
    ->Args({300, 2000, 100})
    ->Unit(benchmark::kMillisecond);
BENCHMARK(inMemory)->Arg(540)->Arg(1080)->Unit(benchmark::kMillisecond);
BENCHMARK(slowestPicture)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(emptyApp)->Unit(benchmark::kMicrosecond);
