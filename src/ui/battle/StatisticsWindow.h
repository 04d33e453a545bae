#pragma once

#include "framework/UIManager.h"

namespace DAded {

class StatisticsView : public BaseView {
public:
    Child<eng::ui::Component> paper{this, "action/paper"};
    Child<eng::ui::List> heroes{this, "action/paper/damage_list"};
};

// Who has dealt how much, after a battle.
class StatisticsPresenter : public BasePersenter<StatisticsView> {
public:
    void OnOpened();
};

}
