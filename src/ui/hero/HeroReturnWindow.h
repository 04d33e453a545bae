#pragma once

#include "framework/UIManager.h"
#include "meta/hero/HeroData.h"

namespace ZavUroz {

class HeroReturnView : public BaseView {
public:
    Child<eng::ui::Component> hero{this, "action/pet_item"};
    Child<eng::ui::Component> endHero{this, "action/end_pet_item"};
    Child<eng::ui::List> refund{this, "action/list"};
    Child<eng::ui::Button> confirm{this, "action/btn_return"};
};

// A hero can begin anew: what was spent on him comes back. The player sees it before he says yes.
class HeroReturnPresenter : public BasePersenter<HeroReturnView> {
public:
    void OnOpened(HeroUid);
};

}
