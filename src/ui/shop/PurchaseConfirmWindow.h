#pragma once

#include "framework/UIManager.h"
#include "meta/common/Records.h"

namespace ZavUroz {

struct ItemPrice {
    int Item{}, Count{};
};

// Shows the player what he is about to buy, how much of it, and for how much. Yes: he wants it. What he pays, and
// whether it is still there, is asked after that.
//
//   if (co_await ConfirmPurchase(goods, {ItemId::Diamond, price})) Buy();
eng::Task<bool> ConfirmPurchase(RewardShow goods, ItemPrice);

class PurchaseConfirmView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "confirm_pop"};
    Child<eng::ui::Button> confirm{this, "confirm_pop/btn_confirm"};
};

class PurchaseConfirmPresenter : public BasePersenter<PurchaseConfirmView> {
public:
    void OnOpened(RewardShow, ItemPrice, std::shared_ptr<bool> answer);
};

}
