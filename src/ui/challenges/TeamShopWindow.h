#pragma once

#include "framework/UIManager.h"
#include "meta/shop/Define.h"

namespace ZavUroz {

class TeamShopView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "com_act"};
    Tessel::Child<eng::ui::List> goods{this, "com_act/list_shop"};
};

// What the neighbours give for their thank-you notes. New goods every Monday.
class TeamShopPresenter : public Tessel::BasePersenter<TeamShopView> {
public:
    void OnOpened();

private:
    void SetShops();
    eng::Task<> ClickShop(GiftStruct);
};

}
