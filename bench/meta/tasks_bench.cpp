#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "meta/tasks/TaskManager.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>

using namespace ZavUroz;

// One event while the player has 300 tasks; every tenth of them counts it.
static void OneEvent(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "bramble-tasks";
    std::filesystem::create_directories(folder / "hotfix");
    std::ofstream tasks(folder / "hotfix/Task.csv"), groups(folder / "hotfix/TaskComplex.csv");
    tasks << "ID^TipsLanguage^MissionType^Paragram^RefreshType^Reward\n\n";
    groups << "ID^TaskType^SubTaskID^ActivenesLv^ActivenesReward^ActivenesRewardIcon\n\n1^1^1";
    for (int id = 1; id <= 300; id++) {
        tasks << fmt::format("{}^^{}^2000000000^2^1\n", id, id % 10 ? 8 : 16);
        if (id > 1) groups << ';' << id;
    }
    groups << "^^^\n";
    tasks.close();
    groups.close();

    eng::App app{{.data = folder, .scene = ""}};
    Tessel::SDK::Analytics::TASDK::Ins().Init();
    eng::make<Tessel::LocalDataManager>();
    TaskManager::Ins().Init();
    for (auto _ : state) eng::ins<eng::Events>().send(EventConfig::OnKillMonster, {1});
    if (TaskManager::Ins().Find(TaskManager::List::DailyTask, 10)->Progress < 1) state.SkipWithError("nothing counts");
}
BENCHMARK(OneEvent)->Unit(benchmark::kMicrosecond);
