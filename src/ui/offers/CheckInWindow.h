#pragma once

#include "framework/Window.h"
#include "meta/activities/CheckIns.h"

namespace ZavUroz {

class CheckInView : public BaseView {
public:
    Child<eng::ui::Button> mask{this, "btn_mask"};
    Child<eng::ui::List> sixDays{this, "ActMain/list_checkin"};
    Child<eng::ui::Button> lastDay{this, "ActMain/label_last_checkin"};
    Child<eng::ui::Button> submit{this, "ActMain/btn_submit"};
    Child<eng::ui::Button> close{this, "ActMain/btn_close"};
};

// Good morning: a card of seven days, one present for each day that the player comes by.
class CheckInPresenter : public BasePersenter<CheckInView> {
public:
    void OnOpened();

private:
    void RefreshView();
    void Take();

    std::vector<CheckInItem> days_;
};

}
