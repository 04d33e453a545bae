#include "framework/VxStateMachine.h"

namespace Tessel {

VxTransition& VxState::AddTransition(std::unique_ptr<VxTransition> transition) {
    return *transitions_.emplace_back(std::move(transition));
}

void VxState::OnEnter(VxState* previous) {
    timer_ = 0;
    index_ = 0;
    isWorking_ = true;
    previous_ = previous;
    next_ = nullptr;
}

void VxState::OnExit(VxState* next) {
    timer_ = 0;
    index_ = 0;
    isWorking_ = false;
    previous_ = nullptr;
    next_ = next;
}

void VxState::Update(float dt) {
    if (!isWorking_) return;
    timer_ += dt;
    if (transitions_.empty()) return;
    if (working_ && working_->OnCheck()) {
        if (working_->OnCompleteCallBack()) DoTransition(*working_);
        return;
    }
    index_ = (index_ + 1) % transitions_.size();
    working_ = transitions_[index_].get();
    OnUpdate(dt);
}

void VxState::DoTransition(const VxTransition& transition) {
    if (!parent_) return;
    if (auto* current = parent_->CurState()) current->OnExit(transition.To);
    parent_->SetCurState(transition.To);
    if (auto* current = parent_->CurState()) current->OnEnter(transition.From);
}

VxState* VxStateMachine::AddState(std::unique_ptr<VxState> state) {
    if (!state || GetStateWithName(state->Name)) return nullptr;
    state->parent_ = this;
    return states_.emplace_back(std::move(state)).get();
}

std::unique_ptr<VxState> VxStateMachine::RemoveState(VxState& state) {
    auto place = std::ranges::find(states_, &state, &std::unique_ptr<VxState>::get);
    if (place == states_.end()) return nullptr;
    auto removed = std::move(*place);
    states_.erase(place);

    VxState* first = states_.empty() ? nullptr : states_.front().get();
    if (default_ == &state)
        default_ = current_ == &state ? first : current_;
    else if (!default_ && current_ != &state)
        default_ = current_;
    if (current_ == &state) current_ = first;
    return removed;
}

VxState* VxStateMachine::GetStateWithName(std::string_view name) const {
    for (auto& state : states_)
        if (state->Name == name) return state.get();
    return nullptr;
}

VxState* VxStateMachine::GetStateWithTag(std::string_view tag) const {
    for (auto& state : states_)
        if (state->Tag == tag) return state.get();
    return nullptr;
}

void VxStateMachine::Clear() {
    current_ = default_ = nullptr;
    states_.clear();
}

void VxStateMachine::SetCurState(VxState* state) {
    if (state) current_ = state;
}

void VxStateMachine::SwitchState(VxState* state) {
    if (!state) return;
    auto* previous = current_;
    if (previous) previous->OnExit(state);
    current_ = state;
    state->OnEnter(previous);
}

void VxStateMachine::OnEnter(VxState* previous) {
    if (current_) current_->OnEnter(previous);
}

void VxStateMachine::OnExit(VxState* next) {
    if (current_) current_->OnExit(next);
}

void VxStateMachine::OnUpdate(float dt) {
    if (current_) current_->Update(dt);
}

void VxStateMachine::OnFixedTick(float dt) {
    if (current_) current_->FixedTick(dt);
}

}
