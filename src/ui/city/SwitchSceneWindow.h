#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class SwitchSceneView : public BaseView {
public:
    Child<eng::ui::Node> haze{this, "haze"};
    Child<eng::ui::Component> left{this, "left"};
    Child<eng::ui::Component> right{this, "right"};
};

// Clouds that cover the screen while one scene takes the place of another.
class SwitchScenePresenter : public BasePersenter<SwitchSceneView> {
public:
    void OnOpened(std::function<void()> covered = {}, std::function<void()> uncovered = {});
    // At once: it hides the bare ground until the clouds have come. Early: they only come with the change of scenes.
    void Haze(bool isEarly);
    void OpenTween();  // the clouds part as soon as there is something to see, and the window closes

private:
    eng::Task<> Part();
    std::function<void()> uncovered_;
    bool isEarly_{};
};

// For scenes: covers the screen, unless the game has only just started, and uncovers it again.
eng::Task<> CoverScreen(const std::string& previousScene);
void UncoverScreen();
void HideScene();  // before it is left

}
