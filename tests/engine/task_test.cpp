#include "engine/play/test.h"

#include <gtest/gtest.h>

using namespace eng;

namespace {
// An App in which nothing may be left over at the end of a test.
struct Tasks : testing::Test {
    App app{{.scene = ""}};
    std::size_t before = alive();
    std::string trace;

    ~Tasks() override { EXPECT_EQ(alive(), before); }
    void frames(int count) {
        for (int i = 0; i < count; i++) app.step();
    }
};

template <class W> Task<> note(W (*wait)(), std::string& trace, std::string text) {
    co_await wait();
    trace += text + " ";
}

Task<int> failing() {
    co_await nextFrame();
    throw std::runtime_error("the pot is empty");
}

Task<> forever(std::string& trace) {
    Defer end{[&] { trace += "cancelled "; }};
    co_await until([] { return false; });
}
}

TEST_F(Tasks, WaitsEndInTheOrderInWhichTheyBegan) {
    Scope scope;
    scope.start(note<Wait>([] { return delay(30); }, trace, "a"));
    scope.start(note<Wait>([] { return until([] { return ins<Time>().frame == 2; }); }, trace, "b"));
    scope.start(note<Wait>([] { return delay(20, Clock::Real); }, trace, "c"));
    frames(1);
    scope.start(note<Wait>([] { return nextFrame(); }, trace, "d"));
    scope.start(note<Wait>([] { return delay(10); }, trace, "e"));
    scope.start(note<Wait>([] { return delay(0); }, trace, "now"));
    EXPECT_EQ(trace, "now ");
    frames(1);
    EXPECT_EQ(trace, "now a b c d e ");
}

TEST_F(Tasks, APauseHoldsOnlyTheGameClock) {
    Scope scope;
    scope.start(note<Wait>([] { return delay(20); }, trace, "game"));
    scope.start(note<Wait>([] { return delay(20, Clock::Real); }, trace, "real"));
    {
        Sub pause = ins<Time>().pause();
        frames(3);
        EXPECT_EQ(trace, "real ");
    }
    frames(2);
    EXPECT_EQ(trace, "real game ");
}

TEST_F(Tasks, WaitsInARowAddUpHoweverLongFramesAre) {
    for (float frame : {1 / 60.f, 1 / 30.f, .09f}) {
        double ended = 0;
        Scope scope;
        const double begun = ins<Time>().now;
        scope.start([](double& ended) -> Task<> {
            for (int i = 0; i < 50; i++) co_await delay(10);
            ended = ins<Time>().now;
        }(ended));
        while (!ended) app.step(frame);
        EXPECT_NEAR(ended - begun, .5, frame + .001);
    }
}

TEST_F(Tasks, APauseCountsForTheTasksAfterIt) {
    Scope scope;
    Sub pause;
    scope.start([](Sub& pause) -> Task<> {
        co_await delay(20);
        pause = ins<Time>().pause();
    }(pause));
    scope.start(note<Wait>([] { return delay(20); }, trace, "game"));
    frames(4);
    EXPECT_EQ(trace, "");
    pause.off();
    frames(1);
    EXPECT_EQ(trace, "game ");
}

TEST_F(Tasks, ACancelRunsFromTheInsideOut) {
    Scope scope;
    scope.start([](std::string& trace) -> Task<> {
        auto work = forever(trace);
        Defer end{[&] { trace += "outer"; }};
        co_await work;
        trace += "never";
    }(trace));
    frames(2);
    EXPECT_TRUE(scope.busy());
    scope.cancel();
    EXPECT_FALSE(scope.busy());
    EXPECT_EQ(trace, "cancelled outer");
}

TEST_F(Tasks, WhoCancelsItselfEndsAtTheNextWait) {
    auto scope = std::make_unique<Scope>();
    scope->start([](std::unique_ptr<Scope>& scope, std::string& trace) -> Task<> {
        Defer end{[&] { trace += "end"; }};
        co_await nextFrame();
        scope.reset();
        trace += "still here ";
        co_await nextFrame();
        trace += "never ";
    }(scope, trace));
    frames(1);
    EXPECT_EQ(trace, "still here end");
}

TEST_F(Tasks, AnAnswerReachesAllWaitersAtOnce) {
    Scope scope;
    auto answer = std::make_unique<Answer<int>>();
    auto listen = [](Answer<int> answer, std::string& trace) -> Task<> {
        trace += std::to_string(co_await answer.get()) + " ";
    };
    scope.start([](std::unique_ptr<Answer<int>>& answer) -> Task<> {
        co_await answer->get();
        answer.reset();  // a window that goes with its own answer
    }(answer));
    scope.start(listen(*answer, trace));
    Answer<int> copy = *answer;
    answer->give(7);
    copy.give(8);
    scope.start(listen(copy, trace));
    EXPECT_EQ(trace, "7 7 ");
}

TEST_F(Tasks, WorkOutlivesItsWaiterAndPassesFailuresOn) {
    Scope manager, window;
    auto ask = [](Scope& manager, std::string& trace) -> Task<> {
        try {
            trace += std::to_string(co_await manager.run(failing()));
        } catch (const std::exception& error) {
            trace += error.what();
        }
    };
    window.start(ask(manager, trace));
    frames(1);
    EXPECT_EQ(trace, "the pot is empty");
    EXPECT_TRUE(logged(Level::Exception).empty());

    trace.clear();
    window.start(ask(manager, trace));
    window.cancel();
    EXPECT_TRUE(manager.busy());
    frames(1);
    EXPECT_FALSE(manager.busy());
    EXPECT_EQ(trace, "");
    EXPECT_EQ(logged(Level::Exception).size(), 1u) << "nobody was left to hear of it";
}

TEST_F(Tasks, ATimeoutCancelsTheWork) {
    app.tasks.start([](std::string& trace) -> Task<> {
        if (!co_await withTimeout(forever(trace), 0.05f)) trace += "late ";
        auto number = co_await withTimeout(
            []() -> Task<int> {
                co_await nextFrame();
                co_return 5;
            }(),
            1);
        trace += std::to_string(number.value_or(0)) + " ";
        if (co_await withTimeout([]() -> Task<> { co_return; }(), 1)) trace += "in time";
    }(trace));
    frames(8);
    EXPECT_EQ(trace, "cancelled late 5 in time");
}

TEST_F(Tasks, AllEndTogether) {
    app.tasks.start([](std::string& trace) -> Task<> {
        std::vector<Task<>> tasks;
        tasks.push_back(note<Wait>([] { return delay(50); }, trace, "slow"));
        tasks.push_back([]() -> Task<> { co_await failing(); }());
        tasks.push_back(note<Wait>([] { return nextFrame(); }, trace, "quick"));
        try {
            co_await all(std::move(tasks));
        } catch (const std::exception& error) {
            trace += error.what();
        }
    }(trace));
    frames(5);
    EXPECT_EQ(trace, "quick slow the pot is empty");
}

TEST_F(Tasks, TheWorkerAnswersInTheNextFrame) {
    app.tasks.start([](std::string& trace) -> Task<> {
        for (int i = 0; i < 3; i++) {
            long frame = ins<Time>().frame;
            int sum = co_await onWorker([i] { return i * i; });
            trace += std::to_string(sum) + "/" + std::to_string(ins<Time>().frame - frame) + " ";
        }
        try {
            co_await onWorker([] { throw std::runtime_error("disk full"); });
        } catch (const std::exception& error) {
            trace += error.what();
        }
        co_await onWorker([] {});
    }(trace));
    frames(4);
    EXPECT_EQ(trace, "0/1 1/1 4/1 disk full");
    app.tasks.cancel();
    frames(1);
}

// Tasks that wait in every way, and cancel, destroy, answer and start each other at random, also while they are being
// destroyed. The checkers see whoever goes on too long.
struct Crowd : Module {
    std::vector<std::unique_ptr<Scope>> scopes;
    std::vector<Answer<int>> answers{8};
    int ended{};
    bool quiet{};

    ~Crowd() override { quiet = true; }
    Scope& any() { return *scopes[ins<Random>().number(0, static_cast<int>(scopes.size()))]; }
    Answer<int>& anyAnswer() { return answers[ins<Random>().number(0, 8)]; }

    void disturb() {
        Random& random = ins<Random>();
        switch (random.number(0, 12)) {
        case 0: any().cancel(); break;
        case 1: scopes[random.number(0, static_cast<int>(scopes.size()))] = std::make_unique<Scope>(); break;
        case 2: anyAnswer().give(1); break;
        case 3: anyAnswer() = {}; break;
        case 4: any().start(walk(2)); break;
        default: break;
        }
    }

    Task<int> wander(int depth) {
        Defer end{[this] {
            ended++;
            if (!quiet && depth_ < 3) {
                depth_++;
                disturb();
                depth_--;
            }
        }};
        Random& random = ins<Random>();
        for (int steps = random.number(1, 6); steps > 0; steps--) {
            int kind = random.number(0, depth > 0 ? 10 : 5);
            if (kind == 0) co_await nextFrame();
            if (kind == 1) co_await delay(random.number(1, 60), random.number(0, 2) ? Clock::Game : Clock::Real);
            if (kind == 2) co_await until([&random] { return random.number(0, 4) == 0; });
            if (kind == 3) co_await anyAnswer().get();
            if (kind == 4) co_await onWorker([] { return 1; });
            if (kind == 5) co_await wander(depth - 1);
            if (kind == 6) co_await any().run(wander(depth - 1));
            if (kind == 7) co_await withTimeout(wander(depth - 1), 0.1f);
            if (kind == 8) {
                std::vector<Task<>> both;
                for (int i = 0; i < 2; i++) both.push_back(walk(depth - 1));
                co_await all(std::move(both));
            }
            if (kind == 9) throw std::runtime_error("lost");
            disturb();
        }
        co_return depth;
    }
    Task<> walk(int depth) {
        try {
            co_await wander(depth);
        } catch (const std::runtime_error&) {
        }
    }

private:
    int depth_{};
};

TEST(Task, CancelsAtAnyPlace) {
    for (std::uint64_t seed = 1; seed <= 20; seed++) {
        App app({.scene = "", .seed = seed});
        std::size_t before = alive();
        auto& crowd = make<Crowd>();
        for (int i = 0; i < 10; i++) crowd.scopes.push_back(std::make_unique<Scope>());
        for (int frame = 0; frame < 200; frame++) {
            for (int i = 0; i < 4; i++) crowd.any().start(crowd.walk(3));
            app.step();
        }
        EXPECT_GT(crowd.ended, 500);
        if (seed % 2) continue;  // or the App ends with all that waits
        crowd.quiet = true;
        for (auto& scope : crowd.scopes) scope->cancel();
        EXPECT_EQ(alive(), before);
    }
}
