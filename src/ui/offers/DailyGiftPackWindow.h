#pragma once

#include "meta/shop/DailyPacks.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {

class DailyGiftPackView : public BaseView {
public:
    Child<eng::ui::Component> act{this, "ActMain"};
    TabBar tabs{this, "ActMain/paper/tabs"};
    Child<eng::ui::List> packs{this, "ActMain/paper/list_gift"};
    Child<eng::ui::Component> month{this, "ActMain/paper/month"};
    BasketBar presents{this, "ActMain/paper/month/progress_bar"};
    Child<eng::ui::Button> close{this, "ActMain/button_return"};
    ResourcesBar money{this};
};

// The packs of the day, the week and the month, and what comes on top for days with a purchase.
class DailyGiftPackPresenter : public BasePersenter<DailyGiftPackView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void RefreshView();
    void RefreshRewardProgressView();
    DailyGiftPackType Shelf() const { return DailyPacks::shelves[view->tabs.Chosen()]; }

    eng::Sub newDay_;
};

}
