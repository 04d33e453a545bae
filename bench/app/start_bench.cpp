#include "app/Launcher.h"
#include "engine/play.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/profile/PlayerManager.h"
#include "ui/battle/XScene.h"
#include "ui/city/SimScene.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <malloc.h>
#include <thread>

// What a player waits for, at 60 frames a second and with all that is drawn. It needs a server beside it, and no
// screen:
//
//   SDL_VIDEODRIVER=dummy gameserver --port 0 --folder /tmp/server --run app_bench
namespace {
using Clock = std::chrono::steady_clock;
using eng::ins;

double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

// The game on a device that knows its player.
struct Game {
    std::string folder = std::filesystem::temp_directory_path() / "bramble-start";
    eng::App app{{.window = true,
                  .realClock = true,
                  .width = 540,
                  .height = 960,
                  .data = folder + "/save",
                  .prefs = folder + "/prefs.json"}};
    Clock::time_point due{Clock::now()};

    Game() { eng::make<MainGame::Launcher>(); }

    void Frame() {
        app.step();
        due = std::max(due + std::chrono::microseconds(16667), Clock::now());
        std::this_thread::sleep_until(due);
    }
    void Await(const char* window) {  // until it takes touches
        while (!ins<eng::Play>().window(window).ready) Frame();
    }
    void GoToCity() {
        Tessel::SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
        Frame();
        Await("City");
    }
    void GoToBattle() {
        Tessel::SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main, 1);
        Frame();
        Await("XMain");
    }
};

bool HasServer(benchmark::State& state) {
    if (std::getenv("GAME_SERVER")) return true;
    state.SkipWithError("there is no server");
    return false;
}

void FirstPicture(benchmark::State& state) {
    if (!HasServer(state)) return;
    for (auto _ : state) {
        const auto start = Clock::now();
        Game game;
        game.app.step();
        state.SetIterationTime(Since(start));
    }
}
BENCHMARK(FirstPicture)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);

void StartToCity(benchmark::State& state) {
    if (!HasServer(state)) return;
    {
        Game game;  // a new player begins in a battle
        while (!Tessel::SceneManager::Ins().CurScene()) game.Frame();
        game.GoToCity();
        game.app.quit();
        game.Frame();
    }
    for (auto _ : state) {
        const auto start = Clock::now();
        Game game;
        game.Await("City");
        state.SetIterationTime(Since(start));
    }
}
BENCHMARK(StartToCity)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);

void BattleToCity(benchmark::State& state) {
    if (!HasServer(state)) return;
    Game game;
    game.Await("City");
    game.GoToBattle();
    for (auto _ : state) {
        const auto start = Clock::now();
        game.GoToCity();
        state.SetIterationTime(Since(start));
        game.GoToBattle();
    }
}
BENCHMARK(BattleToCity)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

// Kilobytes in use in the city after 2 and after 50 switches.
void MemoryOfSwitches(benchmark::State& state) {
    if (!HasServer(state)) return;
    Game game;
    game.Await("City");
    const auto kilobytes = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1024; };
    for (auto _ : state)
        for (int i = 1; i <= 25; i++) {
            game.GoToBattle();
            game.GoToCity();
            if (i == 1) state.counters["after2"] = kilobytes();
            if (i == 25) state.counters["after50"] = kilobytes();
        }
    state.counters["things"] = double(game.app.alive());
}
BENCHMARK(MemoryOfSwitches)->Unit(benchmark::kMillisecond)->Iterations(1);

}
