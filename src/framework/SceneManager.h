#pragma once

#include "framework/GameFacade.h"

namespace eng {
class Camera;
}

namespace Tessel {

// One kind of place that the game can be in: the city or a battle. It names its scene file and fills the steps of a
// switch. Arguments of a visit are those of its constructor.
class BaseScene : public eng::Tracked {
public:
    BaseScene(std::string name, std::string path) : Name(std::move(name)), Path(std::move(path)) {}

    const std::string Name;  // "City"
    const std::string Path;  // "Scenes/City"
    eng::Camera* MainCamera{};
    eng::Scope Tasks;

    // In the order of a switch:
    virtual eng::Task<> ShowTypeLoading(std::string previousScene);  // raises the loading cover
    virtual void SetLocalSceneLoadProgress(float) {}                 // 0 to 1, each frame while the scene file loads
    virtual void OnEnter() {}
    virtual eng::Task<> OnLoading();  // packages, windows, managers
    virtual void CloseTypeLoading() {}
    virtual void OnLoadComplete() {}
    virtual void Update() {}  // each frame from OnEnter on
    virtual void OnExit() {}
};

struct SceneEvent {
    static const eng::TextEvent<SceneEvent> Enter, Exit;
    BaseScene* Scene{};
};
inline constexpr eng::TextEvent<SceneEvent> SceneEvent::Enter{"MainEvent_Scene_EnterScene"};
inline constexpr eng::TextEvent<SceneEvent> SceneEvent::Exit{"MainEvent_Scene_ExitScene"};

// Switches between scenes, one switch at a time. A request that comes during a switch waits; a later one replaces it.
class SceneManager : public eng::Module {
public:
    static SceneManager& Ins() { return eng::ins<SceneManager>(); }

    template <class T, class... A> void LoadScene(A... args) {
        Request([args...] { return std::make_unique<T>(args...); });
    }

    void ReloadScene() {  // the same visit from its beginning, say in another language
        if (made_) Request(made_);
    }

    BaseScene* CurScene() const { return current_.get(); }  // none while a switch is on its way
    template <class T> T* GetCurScene() const { return dynamic_cast<T*>(current_.get()); }
    bool HasEnteredSim() const { return hasEnteredSim_; }  // the city was open once
    bool IsSwitchScene() const { return switching_; }

    void update(float) override;

private:
    using Make = std::function<std::unique_ptr<BaseScene>()>;
    void Request(Make);
    eng::Task<> SwitchAll();
    eng::Task<> Switch(Make);
    std::string LeaveScene();  // its name

    std::unique_ptr<BaseScene> current_;
    Make made_, next_;  // how the current scene was made, and how the next one will be
    bool hasEnteredSim_{}, switching_{};
    eng::Scope tasks_;
};

}
