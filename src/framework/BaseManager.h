#pragma once

#include "engine/app.h"
#include "engine/events.h"
#include "framework/Names.h"

namespace Tessel {
class BaseScene;

// A manager owns the rules and the saved state of one feature. Its host calls the hooks.
class IManager {
public:
    virtual ~IManager() = default;

    std::string Name() const;  // the class name, for the log

    virtual void Init() {}
    virtual void Update(float) {}       // each frame, with the game step
    virtual void FixedUpdate(float) {}  // each fixed step
    virtual void EnterScene(BaseScene*) {}
    virtual void ExitScene(BaseScene*) {}
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

    // Work that must be finished whatever becomes of the window that asked for it. The window awaits only the answer.
    template <class T> eng::Task<T> Run(eng::Task<T> task) { return tasks_.run(std::move(task)); }

protected:
    friend class ManagerHost;
    eng::Scope tasks_;
};

template <class T> class BaseManager : public IManager {
public:
    static T& Ins() { return eng::ins<T>(); }
};

// Passes the calls on to the managers, in the order in which they were added. One that fails is logged, and the others
// go on.
class ManagerHost : public eng::Module {
public:
    ManagerHost();

    void AddManager(IManager&);  // a second time: nothing happens
    void RemoveManager(IManager&);
    const std::vector<IManager*>& Managers() const { return managers_; }

    void Init();       // Init of all
    void StartGame();  // from now on frames, fixed steps, focus and quit reach them; scenes do from the beginning

    void fixedStep(float) override;
    void update(float) override;
    void focus(bool) override;
    void quit() override;
    void endAll() override;  // their work ends while their members are still there

private:
    template <class F> void Each(const char* hook, F call);

    std::vector<IManager*> managers_;
    eng::Sub enterScene_, exitScene_;
    bool started_{};
};

}
