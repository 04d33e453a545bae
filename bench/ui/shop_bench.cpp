#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"
#include "framework/SceneManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "ui/shop/ShopWindow.h"

#include <benchmark/benchmark.h>
#include <ctime>
#include <filesystem>

using namespace ZavUroz;

namespace {

// Takes what a graphics processor would be given.
struct Processor : eng::Target {
    explicit Processor(eng::Int2 size) : Target(size, true) {}
    void add(const eng::Quad&, const eng::Opening&) override {}
};

double Worked() {  // ms of this thread: others may use the machine at the same time
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Somebody for whom all of the shop is open.
struct Customer {
    eng::App app{{.data = std::filesystem::temp_directory_path() / "bramble-shop/device", .scene = ""}};
    Processor processor{{1080, 1920}};

    Customer() {
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        eng::make<Tessel::LocalDataManager>();
        eng::make<Tessel::UIManager>();
        eng::make<Tessel::SceneManager>();
        MainGame::PlayerManager::Ins().PlayerData.Lv = 99;
        SimDataManager::Ins().LevelDB.CurrentLevel = 7;
        ShopManager::Ins().Init();
    }

    double Frame() {
        const double start = Worked();
        app.step(1 / 60.f);
        auto& painter = eng::ins<eng::Painter>();
        painter.drawTo(processor, [&] { app.paint(painter); });
        return Worked() - start;
    }
};

}

// Aim: no frame above 16 ms, with the layout file, all pictures and letters.
static void OpenShop(benchmark::State& state) {
    double longest = 0;
    for (auto _ : state) {
        Customer customer;
        for (const char* other : {"Hero", "Technology"}) {  // the game has been running for a while
            Tessel::UIManager::Ins().ShowWindowWithName(other);
            for (int i = 0; i < 30; i++) customer.Frame();
        }
        const double start = Worked();
        Tessel::UIManager::Ins().ShowWindow<ShopPresenter>();
        const double shown = Worked() - start;
        longest = std::max(longest, shown + customer.Frame());
        for (int i = 0; i < 20; i++) longest = std::max(longest, customer.Frame());
    }
    state.counters["longestMs"] = longest;
}
BENCHMARK(OpenShop)->Unit(benchmark::kMillisecond)->Iterations(3);

// The whole page, from its top to its end in two seconds. Aim: no frame above 8 ms.
static void ScrollShop(benchmark::State& state) {
    Customer customer;
    auto* shop = Tessel::UIManager::Ins().ShowWindow<ShopPresenter>();
    for (int i = 0; i < 30; i++) customer.Frame();
    auto& scroll = *shop->View().content->get<eng::ui::Component>("com_shop").scroll;
    const float way = scroll.content().y - scroll.view().y;
    if (way < 1000) state.SkipWithError("the page is empty");
    constexpr int frames = 120;
    double longest = 0;
    for (auto _ : state)
        for (int i = 0; i <= frames; i++) {
            scroll.moveTo({0, way * float(i) / frames});
            longest = std::max(longest, customer.Frame());
        }
    state.counters["longestMs"] = longest;
}
BENCHMARK(ScrollShop)->Unit(benchmark::kMillisecond)->Iterations(1);
