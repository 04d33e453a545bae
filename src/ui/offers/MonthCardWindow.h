#pragma once

#include "framework/Window.h"
#include "meta/activities/Define.h"

namespace ZavUroz {

class CardView : public BaseView {
public:
    Child<eng::ui::Component> body{this, "action"};
};

// Sells a card for a week, a month or a season, and shows how long the player's own one runs.
class CardPresenter : public BasePersenter<CardView> {
public:
    explicit CardPresenter(MonthCardType type) : type_(type) {}
    void OnOpened();

protected:
    void RefreshView();

private:
    eng::Task<> Buy(MonthCardDurationType);

    MonthCardType type_;
};

// Pays at once what others get for a film.
class AdMonthCardPresenter : public CardPresenter {
public:
    AdMonthCardPresenter() : CardPresenter(MonthCardType::AD) {}
};

// Pays diamonds every day, and makes some things easier.
class MonthCardPresenter : public CardPresenter {
public:
    MonthCardPresenter() : CardPresenter(MonthCardType::Diamond) {}
    void OnOpened();
};

std::string PriceOfCard(MonthCardType, MonthCardDurationType);  // "$1.99"

}
