#include "framework/BaseManager.h"
#include "framework/PathFinder.h"
#include "framework/TaskQueue.h"

#include <gtest/gtest.h>

using namespace Tessel;

namespace {

std::string* calls;
template <int number> struct Clerk : BaseManager<Clerk<number>> {
    void Init() override { *calls += "init" + std::to_string(number) + " "; }
    void Update(float) override {
        if (number == 2) throw std::runtime_error("lost its pencil");
        *calls += std::to_string(number) + " ";
    }
};

struct Scribe : BaseManager<Scribe> {
    void Init() override {
        tasks_.start([]() -> eng::Task<> {
            const eng::Defer end{[] { *calls += "work "; }};
            co_await eng::delay(1000);
        }());
    }
    eng::Defer page{[] { *calls += "page "; }};
};

}

TEST(Managers, endTheirWorkBeforeTheirMembersAreGone) {
    std::string log;
    calls = &log;
    {
        eng::App app{{.scene = ""}};
        auto& host = eng::make<ManagerHost>();
        host.AddManager(Scribe::Ins());
        host.Init();
    }
    EXPECT_EQ(log, "work page ");
}

TEST(Managers, runInTheirOrderAndAFailingOneStopsNobody) {
    std::string log;
    calls = &log;
    eng::App app{{.scene = ""}};
    auto& host = eng::make<ManagerHost>();
    host.AddManager(Clerk<3>::Ins());
    host.AddManager(Clerk<2>::Ins());
    host.AddManager(Clerk<1>::Ins());
    host.AddManager(Clerk<3>::Ins());  // a second time: nothing happens
    host.Init();
    app.step();
    EXPECT_EQ(log, "init3 init2 init1 ");  // no frames before the game has started
    log.clear();
    host.StartGame();
    app.step();
    EXPECT_EQ(log, "3 1 ");
}

TEST(TaskQueue, runsOneJobAfterTheOtherAndRefusesTooMany) {
    eng::App app{{.scene = ""}};
    TaskQueue queue(1, 2);
    std::string log;
    auto job = [](std::string* log, const char* name) -> eng::Task<> {
        co_await eng::delay(100);
        *log += name;
    };
    EXPECT_TRUE(queue.Queue([&] { return job(&log, "a"); }));
    EXPECT_TRUE(queue.Queue([&] { return job(&log, "b"); }));
    EXPECT_FALSE(queue.Queue([&] { return job(&log, "c"); }));
    app.tasks.start(queue.Process());
    app.step(0.11f);
    EXPECT_EQ(log, "a");
    app.stepUntil([&] { return log == "ab"; }, 1);
    EXPECT_EQ(log, "ab");

    const int running = queue.Queue([&] { return job(&log, "d"); });
    app.tasks.start(queue.Process());
    const int waiting = queue.Queue([&] { return job(&log, "e"); });
    EXPECT_TRUE(queue.Queue([&] { return job(&log, "f"); }));
    queue.Cancel(running);
    queue.Cancel(waiting);
    app.stepUntil([&] { return log == "abf"; }, 1);
    EXPECT_EQ(log, "abf");

    for (const int allowedMs : {50, 150}) {
        log.clear();
        queue.Queue([&] { return job(&log, "g"); });
        app.tasks.start(queue.Process());
        queue.Queue([&] { return job(&log, "h"); });
        queue.CancelAfter(allowedMs);
        queue.Queue([&] { return job(&log, "i"); });  // that is for others
        app.stepUntil([&] { return log.ends_with("i"); }, 1);
        EXPECT_EQ(log, allowedMs < 100 ? "i" : "gi");
    }
}

TEST(PathFinder, goesAroundWalls) {
    AStarMap map;
    for (int x = 0; x < 5; x++)
        for (int y = 0; y < 5; y++) map[{x, y}] = {.Pos = {x, y}, .IsCanWalk = x != 2 || y == 4};
    auto route = FindPath({0, 0}, {4, 0}, map);
    ASSERT_FALSE(route.empty());
    EXPECT_EQ(route.back()->Pos.x, 4);
    EXPECT_TRUE(std::ranges::any_of(route, [](auto* node) { return node->Pos.x == 2 && node->Pos.y == 4; }));

    eng::App app{{.scene = ""}};
    std::vector<eng::Int2> steps;
    app.tasks.start([](AStarMap map, std::vector<eng::Int2>* steps) -> eng::Task<> {
        *steps = co_await ThreadFindPath({0, 0}, {4, 0}, map);
    }(map, &steps));
    map[{2, 4}].IsCanWalk = false;
    ASSERT_TRUE(app.stepUntil([&] { return !steps.empty(); }));
    EXPECT_EQ(steps.size(), route.size());

    EXPECT_TRUE(FindPath({0, 0}, {4, 0}, map).empty());
    EXPECT_TRUE(FindPath({0, 0}, {0, 0}, map).empty());
}
