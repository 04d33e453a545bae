#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class MonthCardExchangeView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "act"};
};

// A collector gives a diamond card for old plans.
class MonthCardExchangePresenter : public BasePersenter<MonthCardExchangeView> {
public:
    void OnOpened();
};

// The days of the diamond card that wait. All of them are claimed with one tap.
class MonthCardRewardPresenter : public BasePersenter<MonthCardExchangeView> {
public:
    void OnOpened();
};

}
