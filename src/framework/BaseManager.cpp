#include "framework/BaseManager.h"

#include "framework/Calls.h"
#include "framework/SceneManager.h"

#include <fmt/format.h>

namespace Tessel {

std::string IManager::Name() const {
    const auto name = eng::typeName(typeid(*this));
    const auto space = name.rfind("::");
    return space == std::string::npos ? name : name.substr(space + 2);
}

ManagerHost::ManagerHost() {
    auto& events = EventController::Ins();
    enterScene_ = events.on(SceneEvent::Enter, [this](const SceneEvent& event) {
        Each("EnterScene", [event](IManager& manager) { manager.EnterScene(event.Scene); });
    });
    exitScene_ = events.on(SceneEvent::Exit, [this](const SceneEvent& event) {
        Each("ExitScene", [event](IManager& manager) { manager.ExitScene(event.Scene); });
    });
}

void ManagerHost::AddManager(IManager& manager) {
    if (std::ranges::find(managers_, &manager) == managers_.end()) managers_.push_back(&manager);
}

void ManagerHost::RemoveManager(IManager& manager) { std::erase(managers_, &manager); }

template <class F> void ManagerHost::Each(const char* hook, F call) {
    auto& calls = Calls::Ins();
    for (std::size_t i = 0; i < managers_.size(); i++) {
        auto& manager = *managers_[i];
        if (calls.IsWriting()) calls.Add(hook, manager.Name());
        try {
            call(manager);
        } catch (const std::exception& error) {
            eng::log(eng::Level::Exception, fmt::format("{} failed in {}: {}", manager.Name(), hook, error.what()));
        }
    }
}

void ManagerHost::Init() {
    Each("Init", [](IManager& manager) { manager.Init(); });
}

void ManagerHost::StartGame() { started_ = true; }

void ManagerHost::update(float dt) {
    if (started_) Each("Update", [dt](IManager& manager) { manager.Update(dt); });
}

void ManagerHost::fixedStep(float dt) {
    if (started_) Each("FixedUpdate", [dt](IManager& manager) { manager.FixedUpdate(dt); });
}

void ManagerHost::focus(bool hasFocus) {
    if (started_) Each("OnFocus", [hasFocus](IManager& manager) { manager.OnFocus(hasFocus); });
}

void ManagerHost::quit() {
    if (started_) Each("OnQuit", [](IManager& manager) { manager.OnQuit(); });
}

void ManagerHost::endAll() {
    for (auto* manager : managers_) manager->tasks_.cancel();
}

}
