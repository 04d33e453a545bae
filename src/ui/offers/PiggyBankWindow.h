#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class PiggyBankView : public BaseView {
public:
    Child<eng::ui::Component> bank{this, "Action"};
    Child<eng::ui::Component> wheel{this, "TurntableCom/wheel"};
    Child<eng::ui::Button> start{this, "TurntableCom/btn_start"};
    Child<eng::ui::Component> factor{this, "text_mult"};
};

// The bank that fills while the player fights. When it is full, he turns a wheel that makes it larger.
class PiggyBankPresenter : public BasePersenter<PiggyBankView> {
public:
    void OnOpened(bool isTurning);

private:
    void RefreshView();
    eng::Task<> ShowWheel();
    eng::Task<> Turn();
};

}
