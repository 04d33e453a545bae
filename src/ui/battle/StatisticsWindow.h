#pragma once

#include "framework/UIManager.h"

namespace DAded {

class StatisticsView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> paper{this, "action/paper"};
    Tessel::Child<eng::ui::List> heroes{this, "action/paper/damage_list"};
};

// Who has dealt how much, after a battle.
class StatisticsPresenter : public Tessel::BasePersenter<StatisticsView> {
public:
    void OnOpened();
};

}
