#pragma once

#include "engine/task.h"

#include <typeinfo>

namespace MainGame {
class EntitySystemBase;

// One part of a whole: its waves, its map, its rules.
class SystemBase {
public:
    virtual ~SystemBase() = default;

    EntitySystemBase* SysEntity{};  // whose part it is; known before OnAdded
    eng::Scope Tasks;               // for work that ends with the system

    virtual void OnAdded() {}
    virtual void OnInit() {}
    virtual eng::Task<> OnLoading() { co_return; }
    virtual void OnUpdate() {}
    virtual void OnFixUpdate() {}
    virtual void OnEnter() {}
    virtual void OnExit() {}
    virtual void OnDestroy() {}
};

// A whole that is put together from its systems. It calls their hooks in the order in which they were added. A system
// that fails is logged, and the others go on. No system comes or goes while a hook runs. Nothing is built this way
// today: battles and the garden have their parts as plain members.
//
//   AddSystem<MapSystem>();
//   AddSystem<ArenaWaveSystem>(level);
//   GetSystem<WaveSystem>()->StartWave();    // whatever kind of waves this battle has
class EntitySystemBase {
public:
    EntitySystemBase() = default;
    EntitySystemBase(const EntitySystemBase&) = delete;
    virtual ~EntitySystemBase();

    // There is at most one system of a class: asked for a second one, it returns the first.
    template <class T, class... A> T& AddSystem(A&&... arguments) {
        if (auto* present = Find(typeid(T))) return static_cast<T&>(*present);
        auto system = std::make_unique<T>(std::forward<A>(arguments)...);
        T& added = *system;
        Add(std::move(system));
        return added;
    }
    // The system of exactly this class, else the first one derived from it, else null.
    template <class T> T* GetSystem() const {
        if (auto* exact = Find(typeid(T))) return static_cast<T*>(exact);
        for (const auto& system : systems_)
            if (auto* derived = dynamic_cast<T*>(system.get())) return derived;
        return nullptr;
    }
    template <class T> void RemoveSystem() { Remove(Find(typeid(T))); }
    void Clear();  // removes all; others can be added then

    virtual void Init() { Each(&SystemBase::OnInit); }
    virtual void Update() { Each(&SystemBase::OnUpdate); }
    virtual void FixedUpdate() { Each(&SystemBase::OnFixUpdate); }

    eng::Scope Tasks;  // for work that ends with the whole

protected:
    void End();  // the destructor of each derived class begins with it: OnDestroy still finds what the systems use

    // For hooks that only these systems have: Each(&BattleSystem::OnWaveStart, wave).
    template <class T, class... P, class... A> void Each(void (T::*hook)(P...), const A&... arguments) {
        for (const auto& system : systems_)
            if (auto* hears = dynamic_cast<T*>(system.get())) eng::guarded([&] { (hears->*hook)(arguments...); });
    }
    eng::Task<> Loading();  // OnLoading of one after the other

private:
    void Add(std::unique_ptr<SystemBase>);
    SystemBase* Find(const std::type_info&) const;
    void Remove(SystemBase*);

    std::vector<std::unique_ptr<SystemBase>> systems_;
};

}
