#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class CheckInNewbieView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Button> mask{this, "btn_mask"};
    Tessel::Child<eng::ui::Component> body{this, "ActMain"};
};

// The morning's card as a newcomer sees it: two days stand out, and each day brings all of its presents.
class CheckInNewbiePresenter : public Tessel::BasePersenter<CheckInNewbieView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void RefreshView();
    void Take();

    eng::Sub newDay_;
};

}
