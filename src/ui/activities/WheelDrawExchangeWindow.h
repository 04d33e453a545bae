#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class WheelDrawExchangeView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> act{this, "action"};
    Tessel::Child<eng::ui::List> prizes{this, "action/list"};
};

// What the ribbons of the wheel buy.
class WheelDrawExchangePresenter : public Tessel::BasePersenter<WheelDrawExchangeView> {
public:
    void OnOpened();
};

}
