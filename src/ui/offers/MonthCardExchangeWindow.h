#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class MonthCardExchangeView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "act"};
};

// A collector gives a diamond card for old plans.
class MonthCardExchangePresenter : public Tessel::BasePersenter<MonthCardExchangeView> {
public:
    void OnOpened();
};

// The days of the diamond card that wait. All of them are claimed with one tap.
class MonthCardRewardPresenter : public Tessel::BasePersenter<MonthCardExchangeView> {
public:
    void OnOpened();
};

}
