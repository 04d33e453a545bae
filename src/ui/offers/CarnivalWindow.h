#pragma once

#include "framework/Window.h"
#include "meta/activities/Define.h"
#include "ui/common/ResourcesBar.h"
#include "ui/common/TabBar.h"
#include "ui/tasks/TaskRows.h"

namespace ZavUroz {

class CarnivalView : public BaseView {
public:
    Child<eng::ui::Component> paper{this, "paper"};
    Child<eng::ui::List> exchanges{this, "paper/list_exchange"};
    Child<eng::ui::List> gifts{this, "paper/list_gift"};
    Child<eng::ui::Component> pop{this, "comp_exchange_pop"};
    TabBar tabs{this, "paper/tabs"};
    TaskRows tasks{this, "paper/list_task"};
    ResourcesBar money{this};
};

// Thirty days of lanterns: tasks bring them, the stalls take them, and there are packs.
class CarnivalPresenter : public BasePersenter<CarnivalView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    enum Tab { Tasks, Exchange, Gifts };
    void TagChange(int tab);
    void SetExchangeView();
    void SetExchangePop(const ExchangeStruct&);
    void SetGifts();
    void ShowHeld();

    eng::Sub changed_;
};

}
