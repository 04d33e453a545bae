#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class VersionUpdateView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::Button> sure{this, "ActMain/btn_sure"};
};

// This version may not play any more. The window leads to the store and stays; only developers can close it.
class VersionUpdatePresenter : public BasePersenter<VersionUpdateView> {
public:
    void OnOpened();
};

}
