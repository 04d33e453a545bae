#pragma once

#include "ui/common/BasketBar.h"
#include "ui/common/TabBar.h"
#include "ui/tasks/TaskRows.h"

namespace ZavUroz {

class SevenDayTaskView : public BaseView {
public:
    Child<eng::ui::Component> act{this, "action"};
    Child<eng::ui::Component> tulip{this, "stage/sky/way"};
    BasketBar baskets{this, "action/progress"};
    Child<eng::ui::Component> paper{this, "action/paper"};
    Child<eng::ui::List> days{this, "action/paper/list_btn"};
    TabBar tabs{this, "action/paper/tabs"};
    TaskRows rows{this, "action/paper/list_task"};
    Child<eng::ui::Component> gift{this, "action/paper/group_gift"};
    Child<eng::ui::Button> close{this, "action/btn_close"};
};

// A player's first week: each day has its tasks and an offer, and all points lead to the same boxes.
class SevenDayTaskPresenter : public BasePersenter<SevenDayTaskView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void ShowDay(int day);
    void ShowPage(bool isTurned);  // of that day and tab
    bool CanTurn() const;
    void ShowDays();
    void ShowPoints(bool isGrowing);
    void ShowGift();

    int day_{};
    double turnedAt_{-1};  // real time
    eng::Sub newDay_;
};

}
