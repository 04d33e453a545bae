#pragma once

#include "framework/UIManager.h"
#include "meta/shop/Define.h"

namespace ZavUroz {

class ShopBoxDetailView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
    Child<eng::ui::List> pools{this, "action/list_box_pool"};
};

// Who can be in a treasure box, the rarest first. A tap tells more about him.
class ShopBoxDetailPresenter : public BasePersenter<ShopBoxDetailView> {
public:
    void OnOpened(TreasureBoxType, std::string odds);
};

}
