#pragma once

#include "framework/UIManager.h"
#include "meta/hero/HeroData.h"

namespace ZavUroz {

class MixTipView : public BaseView {
public:
    Child<eng::ui::List> heroes{this, "action/list"};
};

// Everybody who has grown when the player composed all at once.
class MixTipPresenter : public BasePersenter<MixTipView> {
public:
    void OnOpened(std::vector<HeroUid>);
};

}
