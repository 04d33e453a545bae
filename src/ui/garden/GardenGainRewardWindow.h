#pragma once

#include "framework/Window.h"
#include "meta/garden/Define.h"

namespace ZavUroz {

class GardenGainRewardView : public BaseView {
public:
    Child<eng::ui::List> basic{this, "award/list_reward"};
    Child<eng::ui::List> extra{this, "award/list_reward_extra"};
};

// A plant was ripe: who has grown there, what he brings, and what lay under a leaf. A touch anywhere goes on.
class GardenGainRewardPresenter : public BasePersenter<GardenGainRewardView> {
public:
    void OnOpened(Harvest);
};

}
