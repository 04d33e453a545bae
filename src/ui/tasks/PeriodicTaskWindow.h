#pragma once

#include "ui/tasks/TaskRows.h"

namespace ZavUroz {

class PeriodicTaskView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> act{this, "ActMain"};
    Tessel::Child<eng::ui::Progress> points{this, "ActMain/loader_progress"};
    Tessel::Child<eng::ui::List> knobs{this, "ActMain/points"};
    Tessel::Child<eng::ui::List> boxes{this, "ActMain/boxes"};
    TaskRows rows{this, "ActMain/paper/list_periodic"};
    Tessel::Child<eng::ui::Component> gifts{this, "comp_box_reward"};
    Tessel::Child<eng::ui::Button> daily{this, "ActMain/btn_daily"};
    Tessel::Child<eng::ui::Button> weekly{this, "ActMain/btn_weekly"};
    Tessel::Child<eng::ui::Button> close{this, "ActMain/btn_close"};
};

// The tasks of the day and of the week. Each gives points, and the points open baskets.
class PeriodicTaskPresenter : public Tessel::BasePersenter<PeriodicTaskView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void SwitchTag(TaskManager::List);
    void RefreshPoints(bool isGrowing);
    void RefreshRedDot();
    eng::Task<> CountDown();
    void OnBoxClick(int place, eng::ui::Node& box);

    TaskManager::List list_{TaskManager::List::DailyTask};
    eng::Sub newDay_;
};

}
