#include "engine/events.h"
#include "engine/test.h"

#include <gtest/gtest.h>

using namespace eng;

TEST(App, MakesStepsAndDropsModules) {
    struct Counter : Module {
        int updates{};
        void update(float) override { updates++; }
    };
    App app({.scene = ""});
    make<Counter>();
    app.step();
    EXPECT_EQ(ins<Counter>().updates, 1);
    drop<Counter>();
    EXPECT_EQ(tryIns<Counter>(), nullptr);
    app.step();
    EXPECT_EQ(make<Counter>().updates, 0);
}

TEST(App, ATaskWaitsGivesAndIsCancelled) {
    App app({.scene = ""});
    std::size_t before = alive();
    std::string trace;
    {
        Scope scope;
        Answer<int> answer;
        scope.start([](std::string& trace, Answer<int> answer) -> Task<> {
            Defer end{[&] { trace += "end"; }};
            co_await nextFrame();
            trace += "frame ";
            co_await delay(40);
            trace += "delay ";
            trace += std::to_string(co_await answer.get()) + " ";
            trace += std::to_string(co_await onWorker([] { return 8; })) + " ";
            co_await until([] { return false; });
            trace += "never";
        }(trace, answer));
        app.step();
        EXPECT_EQ(trace, "frame ");
        for (int i = 0; i < 3; i++) app.step();
        EXPECT_EQ(trace, "frame delay ");
        answer.give(7);
        app.step();
        EXPECT_EQ(trace, "frame delay 7 8 ");
        app.step();
    }
    EXPECT_EQ(trace, "frame delay 7 8 end");
    EXPECT_EQ(alive(), before);
}

TEST(Events, TheNewestHandlerRunsFirst) {
    App app({.scene = ""});
    std::string trace;
    Sub first = ins<Events>().on<int>(1, [&](const int* m) { trace += "first" + std::to_string(*m); });
    Sub second = ins<Events>().on<int>(1, [&](const int*) { trace += "second "; });
    ins<Events>().send(1, 5);
    EXPECT_EQ(trace, "second first5");
}

TEST(App, ADeviceThatSleepsWakesUpLater) {
    struct Screen : Module {
        std::string trace;
        void focus(bool on) override { trace += on ? "on " : "off "; }
    };
    App app({.scene = "", .utc = 1'000'000});
    auto& screen = make<Screen>();
    Scope scope;
    scope.start([](std::string& trace) -> Task<> {
        co_await delay(3600'000, Clock::Real);
        trace += "an hour";
    }(screen.trace));
    app.sleep(86400);
    app.step();
    EXPECT_EQ(screen.trace, "off on an hour");
    EXPECT_EQ(ins<Time>().utc(), 1'086'400);
    EXPECT_LT(ins<Time>().now, 1);
}
