#include "framework/SystemEntity.h"

namespace MainGame {

EntitySystemBase::~EntitySystemBase() {
    if (systems_.empty()) return;
    eng::log(eng::Level::Error, "systems outlive what they use: the destructor of their owner calls End() first");
}

void EntitySystemBase::Add(std::unique_ptr<SystemBase> system) {
    SystemBase& added = *systems_.emplace_back(std::move(system));
    added.SysEntity = this;
    added.OnAdded();
}

SystemBase* EntitySystemBase::Find(const std::type_info& type) const {
    for (const auto& system : systems_)
        if (const SystemBase& candidate = *system; typeid(candidate) == type) return system.get();
    return nullptr;
}

void EntitySystemBase::Remove(SystemBase* system) {
    if (!system) return;
    eng::guarded([system] { system->OnDestroy(); });
    system->Tasks.cancel();
    std::erase_if(systems_, [system](const auto& one) { return one.get() == system; });
}

void EntitySystemBase::End() {
    Tasks.cancel();
    Clear();
}

void EntitySystemBase::Clear() {
    Each(&SystemBase::OnDestroy);
    for (const auto& system : systems_) system->Tasks.cancel();
    systems_.clear();
}

eng::Task<> EntitySystemBase::Loading() {
    for (const auto& system : systems_) {
        try {
            co_await system->OnLoading();
        } catch (...) {
            eng::logFailure(std::current_exception());
        }
    }
}

}
