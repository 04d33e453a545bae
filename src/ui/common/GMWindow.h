#pragma once

#include "framework/Window.h"

namespace ZavUroz {
struct GMCommand;

class GMView : public BaseView {
public:
    Child<eng::ui::Button> handle{this, "btn_action"};
    Child<eng::ui::Component> body{this, "group"};
    Child<eng::ui::List> list{this, "group/list"};
    Child<eng::ui::TextInput> typed{this, "group/input"};
};

// The developers' commands (GMCommand), behind a handle that opens with two quick taps.
class GMPresenter : public BasePersenter<GMView> {
public:
    void OnCreated() override;
    void OnOpened() {}
    eng::Task<> OpenGMSkipAd();  // the picture in the place of a film

private:
    void Run(const GMCommand&);

    double lastTap_{-1};  // real time
};

void ShowDeveloperPanel();  // for scenes: only in builds for developers

}
