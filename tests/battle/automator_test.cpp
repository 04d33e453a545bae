#include "battle/projectiles/Automator.h"

#include "BattleGame.h"
#include "TestFolder.h"

#include <cmath>

using namespace DAded;
using enum ControlBehavior;

namespace {
struct Automation : testing::Test {
    eng::App app{{.scene = ""}};

    static std::vector<float> After(const Automator& row, std::vector<float> seconds) {
        AutomatorRun run;
        std::vector<float> values;
        float time = 0;
        for (const float at : seconds) {
            for (; time < at - 1e-4f; time += .05f) run.Run(row, .05f);
            values.push_back(std::round(run.Value() * 10) / 10);
        }
        return values;
    }
    static std::vector<float> Walk(Automator row, int steps) {
        row.Interval = .1f;  // each frame
        AutomatorRun run;
        std::vector<float> values;
        while (std::ssize(values) < steps && !run.IsOver())
            if (run.Run(row, .05f)) values.push_back(run.Value());
        return values;
    }
};
}

TEST_F(Automation, GlidesFromOneValueToTheOther) {
    EXPECT_EQ(After({.To = 90, .Speed = 45}, {1, 2, 3}), (std::vector<float>{45, 90, 90}));
    EXPECT_EQ(After({.To = 90, .Speed = 45, .Curve = {{{0, 1}}}}, {1}), std::vector<float>{45}) << "no curve yet";
    EXPECT_EQ(After({.To = 90, .Speed = 45, .Curve = {{{0, 0}, {.5f, 2}, {1, 0}}}}, {2}), std::vector<float>{90});
    EXPECT_EQ(After({.Behavior = Continuous, .To = 360, .Speed = 180}, {1, 3}), (std::vector<float>{180, 540}));
    EXPECT_EQ(After({.Behavior = PingPong, .To = 10, .Speed = 10}, {.5f, 1, 1.5f, 2, 2.5f}),
              (std::vector<float>{5, 10, 5, 0, 5}));
    const eng::Curve hill{{{0, 0}, {.5f, 1}, {1, 0}}};  // there and back on each way: that is a cycle
    EXPECT_EQ(After({.Behavior = PingPong, .To = 10, .Speed = 10, .Curve = hill, .TotalCycles = 1}, {.5f, 1.5f}),
              (std::vector<float>{10, 0}));
    EXPECT_EQ(After({.InitialDelay = 30, .To = 90, .Speed = 90}, {.4f}), std::vector<float>{0}) << "it waits";
}

TEST_F(Automation, WalksItsSteps) {
    const std::vector<float> five{0, 1, 2, 3, 4};
    EXPECT_EQ(Walk({.Steps = five}, 9), five);
    EXPECT_EQ(Walk({.Behavior = Continuous, .Steps = {5, 6}}, 3), (std::vector<float>{5, 6, 5}));
    EXPECT_EQ(Walk({.Behavior = PingPong, .Steps = five}, 9), (std::vector<float>{1, 2, 3, 4, 3, 2, 1, 0, 1}));
    EXPECT_EQ(Walk({.Behavior = Continuous, .Steps = five, .TriggerPasses = 3}, 9).size(), 3u);
    const auto chance = Walk({.Behavior = Randomized, .Steps = five}, 50);
    for (std::size_t i = 1; i < chance.size(); i++) EXPECT_NE(chance[i], chance[i - 1]);
}
