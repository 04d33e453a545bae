#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// For builds that are tested: shows the last failure that nobody caught, and the calls that led to it, above the game
// until somebody has read it.
class ExceptionCatcher {
public:
    static ExceptionCatcher& Ins() { return eng::ins<ExceptionCatcher>(); }
    ExceptionCatcher();

    std::string AppException;  // "": none, or it has been read

private:
    void Show() const;
    eng::Sub logged_, sceneEntered_;
};

class ExceptionCatcherView : public BaseView {
public:
    Child<eng::ui::Component> box{this, "box"};
    Child<eng::ui::Component> handle{this, "box/handle"};
    Child<eng::ui::Text> message{this, "box/pane/message"};
    Child<eng::ui::Button> confirm{this, "box/btn_confirm"};
};

// It can be dragged aside by its title.
class ExceptionCatcherPresenter : public BasePersenter<ExceptionCatcherView> {
public:
    void OnCreated() override;
    void OnOpened() {}
    void OnUpdate(float) override;

private:
    std::optional<eng::Vec2> grip_;  // from the finger to the corner, while it is dragged
};

}
