#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class CheckInNewbieView : public BaseView {
public:
    Child<eng::ui::Button> mask{this, "btn_mask"};
    Child<eng::ui::Component> body{this, "ActMain"};
};

// The morning's card as a newcomer sees it: two days stand out, and each day brings all of its presents.
class CheckInNewbiePresenter : public BasePersenter<CheckInNewbieView> {
public:
    void OnOpened();

private:
    void RefreshView();
    void Take();
};

}
