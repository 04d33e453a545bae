#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class AdMonthCardView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> body{this, "action"};
};

// Sells the card that pays at once what others get for a film: for a week, a month or a season.
class AdMonthCardPresenter : public Tessel::BasePersenter<AdMonthCardView> {
public:
    void OnOpened();

private:
    void RefreshView();
    void ShowTime();
    eng::Task<> Buy(int row);
};

std::string PriceOfCard(int row);  // MonthlyCardCfg: "$1.99"

}
