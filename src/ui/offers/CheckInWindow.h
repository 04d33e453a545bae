#pragma once

#include "framework/Window.h"
#include "meta/activities/CheckIns.h"

namespace ZavUroz {

class CheckInView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Button> mask{this, "btn_mask"};
    Tessel::Child<eng::ui::List> sixDays{this, "ActMain/list_checkin"};
    Tessel::Child<eng::ui::Button> lastDay{this, "ActMain/label_last_checkin"};
    Tessel::Child<eng::ui::Button> submit{this, "ActMain/btn_submit"};
    Tessel::Child<eng::ui::Button> close{this, "ActMain/btn_close"};
};

// Good morning: a card of seven days, one present for each day that the player comes by.
class CheckInPresenter : public Tessel::BasePersenter<CheckInView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void RefreshView();
    void Take();

    eng::Sub newDay_;
};

}
