#pragma once

#include "framework/UIManager.h"
#include "meta/hero/HeroData.h"

namespace ZavUroz {

class MixTipView : public BaseView {
public:
    Child<eng::ui::Component> cards{this, "cards"};
    Child<eng::ui::List> heroes{this, "action/list"};
};

// Five cards melt into one, and then everybody stands there who has grown when the player composed all at once.
class MixTipPresenter : public BasePersenter<MixTipView> {
public:
    void OnOpened(std::vector<HeroUid>);
};

}
