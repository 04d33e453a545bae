#include "engine/play/test.h"

#include <gtest/gtest.h>

#include <fmt/format.h>

using namespace eng;

namespace {
// Writes down each stage of a frame as it is called.
struct Trace : EngineModule {
    std::string text;
    void add(std::string_view stage) { text += (text.empty() ? "" : " ") + std::string(stage); }
    void add(std::string_view stage, float step) { add(fmt::format("{}:{:.3g}", stage, step)); }

    void begin() override { add("begin"); }
    void readInput() override { add("input"); }
    void uiInput() override { add("ui"); }
    void taps() override { add("taps"); }
    void replies(bool wait) override { add(wait ? "replies" : "nowait"); }
    void startHooks() override { add("start"); }
    void fixedStep(float step) override { add("fixed", step); }
    void fixedBehaviours(float) override { add("behaviours"); }
    void contacts() override { add("contacts"); }
    void update(float step) override { add("update", step); }
    void updateBehaviours(float) override { add("behaviours"); }
    void motion(float game, float real) override { add(fmt::format("motion:{:.3g}/{:.3g}", game, real)); }
    void lateUpdate(float step) override { add("late", step); }
    void lateBehaviours(float) override { add("behaviours"); }
    void windows(float step) override { add("windows", step); }
    void layout() override { add("layout"); }
    void present() override { add("draw"); }
    void endFrame() override { add("end"); }
    void quit() override { add("quit"); }
};

Task<> everyFrame() {
    while (true) {
        co_await nextFrame();
        ins<Trace>().add("tasks");
    }
}

// One frame with something to do in every stage.
std::string frame(float seconds) {
    ins<Trace>().text.clear();
    App::current().post([] { ins<Trace>().add("posted"); });
    App::current().atFrameEnd([] { ins<Trace>().add("deletions"); });
    App::current().step(seconds);
    return ins<Trace>().text;
}
}

TEST(Frame, RunsItsStagesInOrder) {
    App app({.scene = ""});
    make<Trace>();
    frame(0.02f);
    app.tasks.start(everyFrame());

    EXPECT_EQ(frame(0.04f), "input ui taps posted replies start "
                            "fixed:0.02 behaviours contacts fixed:0.02 behaviours contacts start "
                            "update:0.04 behaviours tasks motion:0.04/0.04 start late:0.04 behaviours "
                            "windows:0.04 layout deletions draw end");

    std::string still = "input ui taps posted replies start start "
                        "update:0 behaviours tasks motion:0/0.04 start late:0 behaviours "
                        "windows:0 layout deletions draw end";
    ins<Time>().scale = 0;
    EXPECT_EQ(frame(0.04f), still);

    ins<Time>().scale = 1.8f;
    EXPECT_EQ(frame(0.05f), "input ui taps posted replies start "
                            "fixed:0.02 behaviours contacts fixed:0.02 behaviours contacts "
                            "fixed:0.02 behaviours contacts fixed:0.02 behaviours contacts start "
                            "update:0.09 behaviours tasks motion:0.09/0.05 start late:0.09 behaviours "
                            "windows:0.09 layout deletions draw end");

    Sub pause = ins<Time>().pause();
    EXPECT_EQ(frame(0.04f), still);
}

TEST(Frame, AClockThatFallsBehindDoesNotFeedItself) {
    App app({.scene = ""});
    app.step(3600);
    Time& time = ins<Time>();
    EXPECT_EQ(time.dt, 0.1f);
    EXPECT_EQ(time.fixedMs, 100);
    EXPECT_EQ(time.realNow, 3600);
    for (int i = 0; i < 3000; i++) app.step(0.0171f);
    EXPECT_NEAR(time.now, static_cast<double>(time.fixedMs) / 1000, 0.0201);
}

TEST(Frame, EachFixedStepHasAMomentOfItsOwn) {
    struct Watch : Module {
        std::vector<double> moments;
        void fixedStep(float) override { moments.push_back(ins<Time>().now); }
    };
    App app({.scene = ""});
    auto& watch = make<Watch>();
    for (float frame : {.05f, .05f}) app.step(frame);
    ASSERT_EQ(watch.moments.size(), 5u);
    for (int i = 0; i < 5; i++) EXPECT_NEAR(watch.moments[std::size_t(i)], .02 * (i + 1), 1e-4);
    EXPECT_NEAR(ins<Time>().now, .1, 1e-6);
}

TEST(Frame, APauseInAFixedStepHoldsBackTheRest) {
    struct Pauser : Module {
        Sub pause;
        void fixedStep(float) override {
            if (ins<Time>().fixedMs == 20) pause = ins<Time>().pause();
        }
    };
    App app({.scene = ""});
    auto& pauser = make<Pauser>();
    app.step(0.06f);
    EXPECT_EQ(ins<Time>().fixedMs, 20);
    Sub other = ins<Time>().pause();
    pauser.pause.off();
    app.step(0.06f);
    EXPECT_EQ(ins<Time>().fixedMs, 20) << "somebody else still holds the pause";
    other = {};
    app.step(0.02f);
    EXPECT_EQ(ins<Time>().fixedMs, 80);
}

TEST(Frame, ModulesComeAndGoInsideHooks) {
    struct Child : Module {
        int updates{};
        void update(float) override { updates++; }
    };
    struct Parent : Module {
        void update(float) override {
            if (ins<Time>().frame == 1) make<Child>();
            if (ins<Time>().frame == 3) drop<Child>();
        }
    };
    App app({.scene = ""});
    make<Parent>();
    app.step();
    EXPECT_EQ(ins<Child>().updates, 0);
    app.step();
    EXPECT_EQ(ins<Child>().updates, 1);
    app.step();
    EXPECT_FALSE(tryIns<Child>());
}

TEST(Frame, AFailingHookIsLoggedAndTheFrameGoesOn) {
    struct Failing : Module {
        void update(float) override { throw std::runtime_error("no seeds left"); }
    };
    App app({.scene = ""});
    make<Failing>();
    make<Trace>();
    std::string heard;
    Sub listener = onLog([&](Level level, std::string_view text, std::string_view) {
        if (level == Level::Exception) heard = text;
        log(Level::Log, "a listener may log");
    });
    EXPECT_TRUE(frame(0.02f).ends_with("end"));
    EXPECT_EQ(heard, "std::runtime_error: no seeds left");
}

TEST(Frame, QuitEndsTheLoopWithItsCode) {
    App app({.realClock = true, .scene = ""});
    make<Trace>();
    app.setFps(500);
    app.tasks.start([]() -> Task<> {
        co_await delay(10);
        App::current().quit(3);
        App::current().quit(4);
    }());
    EXPECT_EQ(app.run(), 3);
    EXPECT_TRUE(ins<Trace>().text.ends_with("draw quit end"));
    EXPECT_GE(ins<Time>().realNow, 0.0099);
}

TEST(Setup, IsReadFromTheCommandLine) {
    const char* line[] = {"game",    "--headless", "--size", "540x960", "--seed", "18446744073709551615",
                          "--until", "12.5",       "--shot", "a.png"};
    auto setup = eng::Setup::from(std::size(line), const_cast<char**>(line));
    EXPECT_FALSE(setup.window || setup.realClock);
    EXPECT_EQ(setup.width, 540);
    EXPECT_EQ(setup.height, 960);
    EXPECT_EQ(setup.seed, UINT64_MAX);
    EXPECT_EQ(setup.until, 12.5f);
    EXPECT_EQ(setup.shot, "a.png");
    EXPECT_TRUE(eng::Setup::from(0, nullptr).window);
    for (const auto& wrong : {std::pair{"--size", "0x7"}, {"--shot", ""}, {"--sped", "3"}}) {
        const char* said[] = {"game", wrong.first, wrong.second};
        EXPECT_THROW(eng::Setup::from(3, const_cast<char**>(said)), std::invalid_argument) << wrong.first;
    }
}

TEST(Time, DatesAreReadAndWritten) {
    Date date = toDate(1709210096);
    EXPECT_EQ(date, (Date{2024, 2, 29, 12, 34, 56, 4}));
    EXPECT_EQ(toUnix(date), 1709210096);
    EXPECT_EQ(toDate(-1).year, 1969);
    EXPECT_EQ(toDate(toUnix({2024, 12, 32})), (Date{2025, 1, 1, 0, 0, 0, 3}));

    for (auto pattern : {"yyyy-MM-dd HH:mm:ss", "MM/dd/yyyy HH:mm:ss", "yyyyMMddHHmmss"})
        EXPECT_EQ(parseDate(dateText(date, pattern), pattern), date) << pattern;
    EXPECT_EQ(dateText(date, "yyyyMMddHHmm"), "202402291234");
    EXPECT_EQ(parseDate("2024-3-1", "yyyy-MM-dd"), (Date{2024, 3, 1, 0, 0, 0, 5}));
    for (auto wrong : {"", "2023-02-29", "2024-13-01", "2024-01-01 x", "2024/01/01", "2024-01", "-024-01-01"})
        EXPECT_FALSE(parseDate(wrong, "yyyy-MM-dd")) << wrong;
}

TEST(Time, TheDeviceClockFollowsTheSteps) {
    App app({.scene = "", .utc = 1'000'000});
    app.step(0.5f);
    EXPECT_EQ(ins<Time>().utcMs(), 1'000'000'500);
    app.step(86400);
    EXPECT_EQ(ins<Time>().utc(), 1'086'400);
}

TEST(Time, ADeviceThatSleepsWakesUpLater) {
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
