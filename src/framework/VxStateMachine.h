#pragma once

#include "engine/base.h"

#include <string>
#include <vector>

namespace Tessel {
class VxStateMachine;
class VxState;

// A way from one state to another. It fires when its check holds and its completion agrees.
class VxTransition {
public:
    VxTransition(std::string name, VxState* from, VxState* to) : Name(std::move(name)), From(from), To(to) {}
    virtual ~VxTransition() = default;
    virtual bool OnCheck() { return true; }
    virtual bool OnCompleteCallBack() { return true; }

    const std::string Name;
    VxState* const From;
    VxState* const To;
};

// One state. It looks at one of its transitions in each frame, in turn: a transition is chosen in one frame and
// examined in the next.
class VxState {
public:
    explicit VxState(std::string name) : Name(std::move(name)) {}
    virtual ~VxState() = default;

    const std::string Name;
    std::string Tag;
    float Timer() const { return timer_; }  // seconds since it was entered
    VxState* PreState() const { return previous_; }
    VxState* NextState() const { return next_; }
    VxStateMachine* Parent() const { return parent_; }

    VxTransition& AddTransition(std::unique_ptr<VxTransition>);
    const std::vector<std::unique_ptr<VxTransition>>& Transitions() const { return transitions_; }
    void Update(float dt);
    void FixedTick(float dt) { OnFixedTick(dt); }

    virtual void OnEnter(VxState* previous);  // who overrides these two calls them first
    virtual void OnExit(VxState* next);
    virtual void OnUpdate(float) {}  // only in states with transitions, and not in the frame in which one holds
    virtual void OnFixedTick(float) {}

private:
    friend class VxStateMachine;
    void DoTransition(const VxTransition&);

    std::vector<std::unique_ptr<VxTransition>> transitions_;
    VxTransition* working_{};  // examined next; kept when the state is left
    VxStateMachine* parent_{};
    VxState* previous_{};
    VxState* next_{};
    std::size_t index_{};
    float timer_{};
    bool isWorking_{};
};

// Holds the states of one thing and its current one. It runs only while its owner passes frames and fixed steps on.
// Nothing has one today: fighters, bees and plants do with less.
class VxStateMachine {
public:
    explicit VxStateMachine(std::string name) : Name(std::move(name)) {}
    virtual ~VxStateMachine() = default;

    const std::string Name;
    VxState* CurState() const { return current_; }
    VxState* DefaultState() const { return default_; }

    VxState* AddState(std::unique_ptr<VxState>);  // null when the name is taken
    std::unique_ptr<VxState> RemoveState(VxState&);
    const std::vector<std::unique_ptr<VxState>>& States() const { return states_; }
    VxState* GetStateWithName(std::string_view) const;
    VxState* GetStateWithTag(std::string_view) const;
    void Clear();

    void SetCurState(VxState*);  // no hook runs
    void SwitchState(VxState*);  // to the current one: left and entered again
    void OnEnter(VxState* previous);
    void OnExit(VxState* next);
    void OnUpdate(float dt);
    void OnFixedTick(float dt);

private:
    std::vector<std::unique_ptr<VxState>> states_;
    VxState* current_{};
    VxState* default_{};
};

// One that stands for a state of another machine.
struct HFSM : VxStateMachine {
    using VxStateMachine::VxStateMachine;
};

}
