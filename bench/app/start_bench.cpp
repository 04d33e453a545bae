#include "app/Commands.h"
#include "app/Launcher.h"
#include "engine/draw/atlas.h"
#include "engine/draw/mosaic.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"
#include "engine/play/play.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/garden/GardenManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "ui/battle/XScene.h"
#include "ui/city/Arrival.h"
#include "ui/city/SimScene.h"
#include "ui/common/CityEntry.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <fmt/format.h>
#include <malloc.h>
#include <map>
#include <thread>
#include <unistd.h>

// What a player waits for, at 60 frames a second and with all that is drawn. It needs a server beside it, and no
// screen:
//
//   SDL_VIDEODRIVER=dummy gameserver --port 0 --folder /tmp/server --run app_bench
namespace {
using Clock = std::chrono::steady_clock;
using eng::ins;

double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

// The device that all of these play on. Each run has its own, so that two may run at once, and it goes with the run.
const struct Phone {
    std::string folder = std::filesystem::temp_directory_path() / ("bramble-start-" + std::to_string(getpid()));
    ~Phone() { std::filesystem::remove_all(folder); }
} phone;

// The game on a device that knows its player. Without a window, its time runs as fast as the machine allows.
struct Game {
    eng::App app;
    Clock::time_point due{Clock::now()};
    double longestFrame{};  // seconds

    explicit Game(bool hasWindow = true, eng::Int2 size = {540, 960})
        : app({.window = hasWindow,
               .realClock = hasWindow,
               .width = size.x,
               .height = size.y,
               .data = phone.folder + "/save",
               .prefs = phone.folder + "/prefs.json"}) {
        eng::make<MainGame::Launcher>();
    }

    void Frame() {
        const auto start = Clock::now();
        app.step();
        longestFrame = std::max(longestFrame, Since(start));
        if (!app.setup().realClock) return;
        due = std::max(due + std::chrono::microseconds(16667), Clock::now());
        std::this_thread::sleep_until(due);
    }
    void Await(const char* window) {  // until it takes touches
        while (!ins<eng::Play>().window(window).ready) Frame();
    }
    void Arrive() {  // at home; a new player begins in a battle
        while (!Tessel::SceneManager::Ins().CurScene()) Frame();
        if (dynamic_cast<ZavUroz::SimScene*>(Tessel::SceneManager::Ins().CurScene()))
            Await("City");
        else
            GoToCity();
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
        Game game;
        game.Arrive();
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
    game.Arrive();
    game.GoToBattle();
    for (auto _ : state) {
        const auto start = Clock::now();
        game.GoToCity();
        state.SetIterationTime(Since(start));
        game.GoToBattle();
    }
}
BENCHMARK(BattleToCity)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

// Under a second, and no frame of it longer than 50 ms.
void CityToBattle(benchmark::State& state) {
    if (!HasServer(state)) return;
    Game game;
    game.Arrive();
    double longest = 0;
    for (auto _ : state) {
        const auto start = Clock::now();
        game.longestFrame = 0;
        game.GoToBattle();
        state.SetIterationTime(Since(start));
        longest = std::max(longest, game.longestFrame);
        game.GoToCity();
    }
    state.counters["longestFrameMs"] = longest * 1000;
}
BENCHMARK(CityToBattle)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

// What is in use in the city after 2 and after 50 switches.
void MemoryOfSwitches(benchmark::State& state) {
    if (!HasServer(state)) return;
    Game game;
    game.Arrive();
    const auto kilobytes = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1024; };
    for (auto _ : state)
        for (int i = 1; i <= 25; i++) {
            game.GoToBattle();
            game.GoToCity();
            if (i != 1 && i != 25) continue;
            const std::string when = i == 1 ? "After2" : "After50";
            state.counters["kilobytes" + when] = kilobytes();
            state.counters["things" + when] = double(game.app.alive());
        }
}
BENCHMARK(MemoryOfSwitches)->Unit(benchmark::kMillisecond)->Iterations(1);

// Each window that opens over the city by its name alone, 200 times: what its opening and its first frame take on the
// average of the slowest one, beside a frame of the city alone, and how much is alive after 2 rounds and after 200.
void OpenWindows(benchmark::State& state) {
    if (!HasServer(state)) return;
    constexpr int rounds = 200;
    Game game;
    game.Arrive();
    auto& windows = Tessel::UIManager::Ins();
    std::map<std::string, double> milliseconds;
    const auto measure = [&](const char* what, const char* window) {
        const auto start = Clock::now();
        if (window) windows.ShowWindowWithName(window);
        game.app.step();
        milliseconds[what] += Since(start) * 1000 / rounds;
    };
    for (auto _ : state)
        for (int round = 1; round <= rounds; round++) {
            for (auto* row = Tessel::WindowClass::First(); row; row = row->next) {
                if (!row->presenter.openPlain || row->layer == Tessel::UILayer::BaseWin) continue;
                measure(row->name, row->name);
                windows.Hide(windows.GetWindowWithName(row->name));
                game.app.step();
            }
            measure("", nullptr);
            if (round != 2 && round != rounds) continue;
            for (int frame = 0; frame < 120; frame++) game.app.step();  // closed windows are kept for a second
            state.counters[round == 2 ? "thingsAfter2" : "thingsAfter200"] = double(game.app.alive());
        }
    state.counters["cityMs"] = milliseconds[""];
    const auto slowest = std::ranges::max_element(milliseconds, {}, [](auto& window) { return window.second; });
    state.counters["slowestMs"] = slowest->second;
    state.SetLabel(slowest->first);
}
BENCHMARK(OpenWindows)->Unit(benchmark::kMillisecond)->Iterations(1);

// Milliseconds that the main thread has worked: others may use the machine at the same time.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Takes what a graphics processor would be given: no pixel is our work.
struct Processor : eng::Target {
    explicit Processor(eng::Int2 size) : Target(size, true) {}
    void add(const eng::Quad&, const eng::Opening&) override {}
};

// Every window with its example, each opened in a run of its own, so that nothing of it has been drawn before: how long
// the main thread takes for the slowest of its first frames, its layout file, its pictures and its letters included.
// Only the pixels are left to the graphics processor. WINDOWS=Shop,Mail leaves out all others. Where others use the
// machine, the best run tells more than the middle one. Aim: no frame above 16 ms.
void FirstOpenings(benchmark::State& state) {
    if (!HasServer(state)) return;
    constexpr eng::Int2 sizes[]{{1080, 1920}, {1080, 2400}, {1536, 2048}};
    constexpr int runs = 3, framesOfOpening = 60;
    const eng::Int2 size = sizes[state.range(0)];
    const char* const wanted = std::getenv("WINDOWS");
    struct Opening {
        double first{}, again{}, best{};
        int late{};  // frames that have left a part of it to the next one
        std::string name;
    };
    const auto open = [&](const Tessel::WindowClass& window, bool isOfBattle) -> Opening {
        Game game(false, size);
        Processor processor(size);
        auto& painter = ins<eng::Painter>();
        auto& windows = Tessel::UIManager::Ins();
        const auto frame = [&] {
            const double start = Worked();
            game.app.step();
            painter.drawTo(processor, [&] { game.app.paint(painter); });
            return Worked() - start;
        };
        game.Arrive();
        if (isOfBattle) game.GoToBattle();
        for (int i = 0; i < 60; i++) frame();  // the place has its own pictures
        Opening result{.name = window.name};
        if (windows.GetWindowWithName(window.name)) return result;
        for (double* longest : {&result.first, &result.again}) {
            const double start = Worked();
            ShowExample(window.name);
            const double shown = Worked() - start;
            for (int i = 0; i < framesOfOpening; i++) {
                *longest = std::max(*longest, frame() + (i ? 0 : shown));
                result.late += ins<eng::Atlas>().isLate();
            }
            windows.Hide(windows.GetWindowWithName(window.name));
            for (int i = 0; i < 90; i++) frame();  // it is gone, with its package
        }
        return result;
    };
    for (auto _ : state) {
        std::vector<Opening> all;
        for (auto* each = Tessel::WindowClass::First(); each; each = each->next) {
            const std::string listed = fmt::format(",{},", each->name);
            if (wanted && fmt::format(",{},", wanted).find(listed) == std::string::npos) continue;
            std::vector<Opening> some(runs);
            for (auto& one : some) one = open(*each, std::string_view(each->package).starts_with("X_"));
            std::ranges::sort(some, {}, &Opening::first);
            some[runs / 2].best = some[0].first;
            all.push_back(some[runs / 2]);
        }
        std::ranges::sort(all, std::greater{}, &Opening::first);
        for (auto& one : all)
            fmt::print("{:24} {:6.1f} ms, at best {:5.1f}, again {:5.1f}, whole after {} frames\n", one.name, one.first,
                       one.best, one.again, one.late);
        state.counters["windows"] = double(all.size());
        state.counters["firstMs"] = all[0].first;
        state.counters["over16"] = double(std::ranges::count_if(all, [](auto& one) { return one.first > 16; }));
    }
}
BENCHMARK(FirstOpenings)->DenseRange(0, 2)->Unit(benchmark::kSecond)->Iterations(1);

// A frame of the city without buttons at its sides, and with all there will ever be.
bool areOffered;
using ZavUroz::CityEntry, ZavUroz::ECityListType, ZavUroz::PlayerSystemUnlock;
CityEntry Offer(ECityListType side, PlayerSystemUnlock system) {
    return {.System = system,
            .Side = side,
            .Open = [] {},
            .IsOffered = [] { return areOffered; },
            .SecondsLeft = side == ECityListType::Left ? [] { return 3600; } : nullptr};
}
template <int... systems> struct Offers {
    Tessel::Listed<CityEntry> entries[sizeof...(systems)];
    explicit Offers(ECityListType side)
        : entries{Tessel::Listed<CityEntry>{Offer(side, PlayerSystemUnlock(systems))}...} {}
};
const Offers<1, 2, 3, 4, 5, 6, 7, 8, 43> left{ECityListType::Left};
const Offers<11, 12, 13, 14> right{ECityListType::Right};
const Offers<0, 9> rightTop{ECityListType::RightTop};

void CityFrame(benchmark::State& state) {
    if (!HasServer(state)) return;
    Game game;
    game.Arrive();
    areOffered = state.range(0);
    MainGame::PlayerManager::Ins().PlayerData.Lv = 99;
    ZavUroz::RedDots::Ins().Renew();
    for (int frame = 0; frame < 10; frame++) game.app.step();
    for (auto _ : state) game.app.step();
}
BENCHMARK(CityFrame)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(600);

// A frame of the city, looking at six flowerpots and eighteen bees, and at the bare lawn: 0.5 ms longer at most.
void GardenFrame(benchmark::State& state) {
    if (!HasServer(state)) return;
    Game game(false, {1080, 1920});
    game.Arrive();
    auto& garden = ZavUroz::GardenManager::Ins();
    auto& ledger = ZavUroz::SimDataManager::Ins();
    ledger.Add(100010, 6 - int(garden.Data.Plants->size()), {"bench"});
    ledger.Add(100009, 18, {"bench"});
    for (int pot = 0; pot < 6; pot++) {
        if (!garden.GetPlantData(pot)->IsHasPlant()) garden.GrowPlant(pot, pot + 1);
        while (garden.AllocateBee(pot, true)) continue;
    }
    garden.NewPots();
    Processor processor({1080, 1920});
    auto& painter = eng::ins<eng::Painter>();
    const auto frame = [&] {
        const double start = Worked();
        game.app.step();
        painter.drawTo(processor, [&] { game.app.paint(painter); });
        return Worked() - start;
    };
    auto* elements = ins<eng::Scene>().find("Elements");
    constexpr int together = 60;  // they take turns, so that both see the same machine
    double milliseconds[2]{};
    int frames = 0;
    for (auto _ : state) {
        for (const bool isThere : {false, true}) {
            elements->setActive(isThere);
            for (int i = 0; i < together; i++) frame();
            for (int i = 0; i < together; i++) milliseconds[isThere] += frame();
        }
        frames += together;
    }
    state.counters["cityMs"] = milliseconds[0] / frames;
    state.counters["gardenMs"] = (milliseconds[1] - milliseconds[0]) / frames;
}
BENCHMARK(GardenFrame)->Unit(benchmark::kMillisecond)->Iterations(20);

// The garden with seven heroes that nobody touches, on a phone without a graphics processor, at half of 60 frames a
// second: the share of a core that all threads take for it, and of the screen that is drawn anew. Aim: 15 %.
void UntouchedGarden(benchmark::State& state) {
    if (!HasServer(state)) return;
    constexpr eng::Int2 size{1080, 1920};
    constexpr float step = 1 / 30.f;
    Game game(false, size);
    ins<ZavUroz::Arrival>().HasOffers = false;
    game.Arrive();
    auto& roster = ZavUroz::HeroSystemData::Ins();
    while (!roster.AllHeros->empty()) roster.RemoveHero(roster.AllHeros->begin()->key);
    for (int kind = 7; kind > 0; kind--) {
        const auto hero = roster.CreateHero(ZavUroz::HeroCid{500001 + kind * 1000});
        roster.EditHero(hero)->DressedIndex = kind;
        if (kind == 1) ZavUroz::HeroRoleManager::Ins().EquipHero(hero, 0);  // the garden hears of all
    }
    eng::Mosaic mosaic(size);
    auto& painter = ins<eng::Painter>();
    double seconds = 0, drawn = 0;
    const auto frame = [&] {
        const std::clock_t start = std::clock();
        game.app.step(step);
        painter.drawTo(mosaic, [&] { game.app.paint(painter); });
        for (const eng::Area& area : mosaic.finish()) drawn += double(area.width) * area.height;
        seconds += double(std::clock() - start) / CLOCKS_PER_SEC;
    };
    for (int i = 0; i < 300; i++) frame();
    seconds = drawn = 0;
    for (auto _ : state) frame();
    const double frames = double(state.iterations());
    state.counters["percentOfACore"] = 100 * seconds / frames / step;
    state.counters["percentDrawn"] = 100 * drawn / frames / (size.x * size.y);
}
BENCHMARK(UntouchedGarden)->Unit(benchmark::kMillisecond)->Iterations(900);

}
