#include "data/LocalDataManager.h"
#include "data/ServerDataManager.h"
#include "data/TableReader.h"
#include "engine/http.h"
#include "meta/tables/ItemTables.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

using namespace Tessel;

namespace {

std::atomic<int> syncMs{};

}

// Takes the place of the system's: the disk of a phone is slow.
extern "C" int fdatasync(int file) {
    std::this_thread::sleep_for(std::chrono::milliseconds(syncMs));
    return int(syscall(SYS_fdatasync, file));
}

namespace {

struct Hero {
    int Uid{}, Cid{}, Lv{1}, DressedIndex{-1};
    std::vector<int> NewSkillIndexs;
};
FIELDS(Hero, Uid, Cid, Lv, DressedIndex, NewSkillIndexs)

template <int number> class RosterData : public DataBlock {
public:
    RosterData() : DataBlock("Roster" + std::to_string(number)) {}
    Prop<eng::OrderedMap<int, Hero>> AllHeros{this, "AllHeros"};
};

const std::string folder = std::filesystem::temp_directory_path() / "bramble-bench";

struct Game {
    explicit Game(bool realClock = false) : app(Setup(realClock)) {
        cloud.SetServerUrl("https://garden.example", std::string(32, 'k'));
    }
    ~Game() { std::filesystem::remove_all(folder); }
    static eng::Setup Setup(bool realClock) {
        return {.realClock = realClock, .data = folder, .scene = "", .server = [](const eng::Request&) {
                    return eng::Reply{.status = 200, .body = R"({"code":0})"};
                }};
    }

    eng::App app;
    LocalDataManager& saves = eng::make<LocalDataManager>();
    ServerDataManager& cloud = eng::make<ServerDataManager>();

    template <int number> void Fill(int heroes) {
        auto& all = saves.GetData<RosterData<number>>().AllHeros.Edit();
        for (int uid = 1; uid <= heroes; uid++) all[uid] = {uid, 506001 + uid % 3, uid % 11, -1, {1, 2}};
    }
    template <int... numbers> void FillAll(int heroes, std::integer_sequence<int, numbers...>) {
        (Fill<numbers>(heroes), ...);
    }
};

void SaveABlockOf500Heroes(benchmark::State& state) {
    Game game;
    game.Fill<0>(500);
    for (auto _ : state) {
        game.saves.GetData<RosterData<0>>().MarkChanged();
        game.saves.CheckSave();
    }
}
BENCHMARK(SaveABlockOf500Heroes)->Unit(benchmark::kMillisecond);

// The longest frame until a change is on a disk that needs 30 ms.
void SaveByItself(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    Game game(true);
    game.Fill<0>(500);
    game.saves.SetEnabled(true);
    syncMs = 30;
    for (auto _ : state) {
        game.saves.GetData<RosterData<0>>().MarkChanged();
        Clock::duration longest{};
        while (!game.saves.IsSaved()) {
            const auto begin = Clock::now();
            game.app.step();
            longest = std::max(longest, Clock::now() - begin);
        }
        state.SetIterationTime(std::chrono::duration<double>(longest).count());
    }
    syncMs = 0;
}
BENCHMARK(SaveByItself)->UseManualTime()->Iterations(30)->Unit(benchmark::kMillisecond);

void SendAllOf40Blocks(benchmark::State& state) {
    Game game;
    game.FillAll(50, std::make_integer_sequence<int, 40>());
    for (auto _ : state) {
        game.cloud.SaveAllToServer();
        game.app.step();
        while (!game.cloud.IsSaved()) game.app.step();
    }
}
BENCHMARK(SendAllOf40Blocks)->Unit(benchmark::kMillisecond);

void Read20000Rows(benchmark::State& state) {
    std::string text = "ID^NameKey^Icon^TipsKey^Type^TypePar^PurchasePrice^Quality^Overlay^Sort^Obtain\n\n";
    for (int id = 100000; id < 120000; id++)
        text += std::to_string(id) + "^Item_Name^icon_gold^Item_Tips^2^1;2;3^0.5^3^1^" + std::to_string(id) + "^1;2\n";
    for (auto _ : state) {
        std::vector<ZavUroz::ItemsCfg> rows;
        ReadTable(text, eng::typeOf<std::vector<ZavUroz::ItemsCfg>>(), &rows, [](const TableSlip&) {});
        benchmark::DoNotOptimize(rows);
    }
}
BENCHMARK(Read20000Rows)->Unit(benchmark::kMillisecond);

}
