#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class PiggyBankView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> bank{this, "Action"};
    Tessel::Child<eng::ui::Component> wheel{this, "TurntableCom/wheel"};
    Tessel::Child<eng::ui::Button> start{this, "TurntableCom/btn_start"};
};

// The bank that fills while the player fights. When it is full, he turns a wheel that makes it larger.
class PiggyBankPresenter : public Tessel::BasePersenter<PiggyBankView> {
public:
    void OnOpened(bool isTurning);

private:
    void RefreshView();
    void ShowWheel();
    eng::Task<> Turn();
};

}
