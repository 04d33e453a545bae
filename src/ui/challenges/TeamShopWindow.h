#pragma once

#include "framework/UIManager.h"
#include "meta/shop/Define.h"

namespace ZavUroz {

class TeamShopView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "com_act"};
    Child<eng::ui::List> goods{this, "com_act/list_shop"};
};

std::string NewIn(std::int64_t seconds);  // "New in 2d3h", the time in orange

// What the neighbours give for their thank-you notes. New goods every Monday.
class TeamShopPresenter : public BasePersenter<TeamShopView> {
public:
    void OnOpened();

private:
    void SetShops();
    eng::Task<> ClickShop(GiftStruct);
};

}
