#pragma once

#include "framework/UIManager.h"
#include "meta/shop/Define.h"

namespace ZavUroz {

class ShopBoxDetailView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "action"};
    Tessel::Child<eng::ui::List> pools{this, "action/list_box_pool"};
};

// Who can be in a treasure box, the rarest first. A tap tells more about him.
class ShopBoxDetailPresenter : public Tessel::BasePersenter<ShopBoxDetailView> {
public:
    void OnOpened(TreasureBoxType, std::string odds);
};

}
