#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class VersionUpdateView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "ActMain"};
    Tessel::Child<eng::ui::Button> sure{this, "ActMain/btn_sure"};
};

// This version may not play any more. The window leads to the store and stays; only developers can close it.
class VersionUpdatePresenter : public Tessel::BasePersenter<VersionUpdateView> {
public:
    void OnOpened();
};

}
