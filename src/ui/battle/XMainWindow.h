#pragma once

#include "battle/scene/CombatType.h"
#include "framework/UIManager.h"

namespace DAded {

class XMainView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Button> city{this, "btn_city"};
};

// What the player sees over a battle.
class XMainPresenter : public Tessel::BasePersenter<XMainView> {
public:
    void OnOpened(CombatType kind, int level);
};

}
