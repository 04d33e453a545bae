#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class WheelDrawExchangeView : public BaseView {
public:
    Child<eng::ui::Component> act{this, "action"};
    Child<eng::ui::List> prizes{this, "action/list"};
};

// What the ribbons of the wheel buy.
class WheelDrawExchangePresenter : public BasePersenter<WheelDrawExchangeView> {
public:
    std::string Package() const override;
    void OnOpened();
};

}
