#include "framework/VxStateMachine.h"

#include <gtest/gtest.h>

using namespace Tessel;

namespace {

// Two states and a log of what happened in which frame.
struct Machine : testing::Test {
    struct Gate : VxTransition {
        Gate(std::string name, VxState* from, VxState* to, std::string& log) : VxTransition(name, from, to), log(log) {}
        bool OnCheck() override {
            log += Name;
            return open;
        }
        bool OnCompleteCallBack() override { return complete; }
        std::string& log;
        bool open{}, complete{true};
    };
    struct State : VxState {
        State(std::string name, std::string& log) : VxState(name), log(log) {}
        void OnUpdate(float) override { log += "u"; }
        std::string& log;
    };

    std::string log;
    VxStateMachine machine{"fighter"};
    VxState* idle = machine.AddState(std::make_unique<State>("idle", log));
    VxState* walk = machine.AddState(std::make_unique<State>("walk", log));
    Gate& Add(const char* name) {
        return static_cast<Gate&>(idle->AddTransition(std::make_unique<Gate>(name, idle, walk, log)));
    }
    void Frames(int count) {
        for (int i = 0; i < count; i++, log += " ") machine.OnUpdate(0.5f);
    }
};

}

TEST_F(Machine, examinesOneTransitionAFrameInTurn) {
    Add("A"), Add("B"), Add("C");
    machine.SwitchState(idle);
    Frames(5);
    EXPECT_EQ(log, "u Bu Cu Au Bu ");  // the first frame only chooses
    machine.SwitchState(idle);         // left and entered again: the one under examination is kept
    log.clear();
    Frames(2);
    EXPECT_EQ(log, "Cu Bu ");
}

TEST_F(Machine, firesWhenCheckAndCompletionAgree) {
    auto& gate = Add("A");
    gate.open = true;
    gate.complete = false;
    machine.SwitchState(idle);
    Frames(3);
    EXPECT_EQ(log, "u A A ");  // held back: no update, and the same one again
    gate.complete = true;
    Frames(1);
    EXPECT_EQ(machine.CurState(), walk);
    EXPECT_EQ(walk->PreState(), idle);
    EXPECT_EQ(idle->NextState(), walk);
    EXPECT_EQ(walk->Timer(), 0);
}

TEST_F(Machine, aStateWithoutTransitionsOnlyCountsItsTime) {
    machine.SwitchState(walk);
    Frames(2);
    EXPECT_EQ(log, "  ");
    EXPECT_EQ(walk->Timer(), 1);
}

TEST_F(Machine, removingTheCurrentStateGoesOnWithTheFirst) {
    EXPECT_FALSE(machine.AddState(std::make_unique<State>("idle", log)));
    machine.SwitchState(walk);
    machine.RemoveState(*walk);
    EXPECT_EQ(machine.CurState(), idle);
    EXPECT_EQ(machine.GetStateWithName("walk"), nullptr);
}
