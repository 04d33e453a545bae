#include "engine/play/test.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <map>

using namespace eng;

TEST(Base, NumbersAreCutTowardsZero) {
    struct Case {
        double value;
        int cut, nearest;
    };
    for (auto [value, cut, nearest] : std::initializer_list<Case>{
             {2.9, 2, 2},
             {-2.9, -2, -2},
             {2147483647.9, INT_MAX, INT_MAX},
             {2147483648.0, INT_MIN, INT_MAX},
             {-2147483648.9, INT_MIN, INT_MIN},
             {-1e300, INT_MIN, INT_MIN},
             {INFINITY, INT_MIN, INT_MAX},
             {NAN, INT_MIN, 0},
         }) {
        EXPECT_EQ(toInt(value), cut) << value;
        EXPECT_EQ(clampInt(value), nearest) << value;
    }
}

TEST(Base, AnglesTurnTheShorterWay) {
    EXPECT_FLOAT_EQ(angleOf({0, -2}), -90);
    EXPECT_FLOAT_EQ(turnTowards(350, 10, 0.5f), 360);
    EXPECT_FLOAT_EQ(turnTowards(10, 350, 0.5f), 0);
    EXPECT_FLOAT_EQ(turnTowards(0, 90, 7), 90);
    Vec2 turned = rotated({1, 0}, 90);
    EXPECT_NEAR(turned.x, 0, 1e-6);
    EXPECT_NEAR(turned.y, 1, 1e-6);
}

TEST(Base, ACurveIsLevelOutsideItsKeys) {
    Curve curve{{{0, 1}, {2, 5}, {2, 7}, {3, 7}}};
    std::pair<float, float> points[] = {{-1, 1}, {0, 1}, {1, 3}, {2, 7}, {9, 7}};
    for (auto [t, value] : points) EXPECT_EQ(curve.at(t), value) << t;
    EXPECT_EQ(Curve{}.at(1), 0);
}

TEST(Base, ANewKeyTakesThePlaceThatWasFreedLast) {
    OrderedMap<std::string, int> map;
    auto order = [&] {
        std::string keys;
        for (auto& [key, value] : map) keys += key;
        return keys;
    };
    for (auto key : {"a", "b", "c", "d", "e"}) map[key] = 1;
    EXPECT_TRUE(map.erase("b"));
    EXPECT_TRUE(map.erase("a"));
    EXPECT_FALSE(map.erase("a"));
    map["d"]++;
    EXPECT_EQ(order(), "cde");
    map["x"];
    EXPECT_EQ(order(), "xcde");
    auto copy = map;
    map["y"];
    map["z"];
    EXPECT_EQ(order(), "xycdez");
    EXPECT_EQ(copy.size(), 4u);
    EXPECT_EQ(*map.find("d"), 2);
    EXPECT_EQ(map.find("a"), nullptr);
    map.clear();
    map["q"];
    EXPECT_EQ(order(), "q");
}

TEST(Base, AReferenceReadsNullOnceItsTargetVanishes) {
    struct Slug : Tracked {
        int health{3};
    };
    Ref<Slug> early, late;
    Ref<const Tracked> base;
    {
        Slug slug;
        early = slug;
        base = early;
        EXPECT_EQ(early->health, 3);
        EXPECT_EQ(base, &slug);
        slug.vanish();
        late = &slug;
        EXPECT_FALSE(early || base || late);
    }
    EXPECT_FALSE(early || base || late);
    EXPECT_EQ(early, nullptr);
}

TEST(Base, ASignalRunsOverItsListAsItWas) {
    App app({.scene = ""});
    std::string trace;
    auto signal = std::make_unique<Signal<int>>();
    Sub leaving;
    signal->add([&](int value) {
        leaving = {};
        trace += std::to_string(value);
        signal->add([&] { trace += "next"; });
        throw std::runtime_error("ignored");
    });
    leaving = signal->on([&] { trace += "gone"; });
    signal->add([&] {
        trace += "b";
        signal.reset();
    });
    signal->add([&] { trace += "c"; });
    (*signal)(1);
    EXPECT_EQ(trace, "1bc");
}

TEST(Random, DrawsSpreadEvenly) {
    Random random;
    std::array<int, 10> counts{};
    Vec2 middle;
    int outer = 0;
    for (int i = 0; i < 1'000'000; i++) {
        counts[random.number(-5, 5) + 5]++;
        Vec2 at = random.inDisc();
        middle = middle + at * 1e-6f;
        outer += at.length() > std::sqrt(0.5f);
    }
    for (int count : counts) EXPECT_NEAR(count, 100'000, 1500);
    EXPECT_LT(middle.length(), 0.002f);
    EXPECT_NEAR(outer, 500'000, 2500);

    random.script({0, 1, 0.5, 1});
    EXPECT_EQ(random.number(3, 7), 3);
    EXPECT_EQ(random.number(3, 7), 6);
    EXPECT_EQ(random.number(3, 7), 5);
    EXPECT_EQ(random.real(0, 0.7f), 0.7f);
    EXPECT_EQ(random.number(7, 7), 7);
    EXPECT_GE(random.number(INT_MIN, INT_MAX), INT_MIN);
}

[[gnu::noinline]] int plantTooDeep() {
    log(Level::Error, "too deep");
    return 1;
}

TEST(Log, AnErrorTellsWhereItCameFrom) {
    App app({.scene = ""});
    std::string callers;
    Sub listener = onLog([&](Level, std::string_view, std::string_view stack) { callers = stack; });
    plantTooDeep();
    EXPECT_TRUE(callers.starts_with("plantTooDeep()\n")) << callers;
}

TEST(Log, GivesTheTerminalNoCommands) {
    testing::internal::CaptureStderr();
    log(Level::Log, "花\ta\nb\x1B[2J\x7F\xC2\x9B");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "log: 花\ta\nb [2J \xC2\xA0\n");
}

TEST(Log, OtherThreadsAreHeardOnTheMainOne) {
    App app({.scene = ""});
    std::atomic<int> anywhere{};
    int here{};
    Sub direct = onLog([&](Level, std::string_view, std::string_view) { anywhere++; }, true);
    Sub later = onLog([&](Level, std::string_view, std::string_view) { here++; });
    app.tasks.start([]() -> Task<> { co_await onWorker([] { log(Level::Warning, "from the worker"); }); }());
    app.step();
    app.step();
    EXPECT_EQ(anywhere, 1);
    EXPECT_EQ(here, 1);
    later.off();
    log(Level::Error, "x");
    EXPECT_EQ(here, 1);
    EXPECT_EQ(logged(Level::Warning), std::vector<std::string>{"from the worker"});
}
