#pragma once

#include "ui/common/BasketBar.h"
#include "ui/tasks/TaskRows.h"

namespace ZavUroz {

class PeriodicTaskView : public BaseView {
public:
    Child<eng::ui::Component> act{this, "ActMain"};
    BasketBar baskets{this, "ActMain/baskets"};
    TaskRows rows{this, "ActMain/paper/list_periodic"};
    Child<eng::ui::Button> daily{this, "ActMain/btn_daily"};
    Child<eng::ui::Button> weekly{this, "ActMain/btn_weekly"};
    Child<eng::ui::Button> close{this, "ActMain/btn_close"};
};

// The tasks of the day and of the week. Each gives points, and the points open baskets.
class PeriodicTaskPresenter : public BasePersenter<PeriodicTaskView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void SwitchTag(TaskManager::List);
    void RefreshPoints(bool isGrowing);
    void RefreshRedDot();

    TaskManager::List list_{TaskManager::List::DailyTask};
    eng::Sub newDay_;
};

}
