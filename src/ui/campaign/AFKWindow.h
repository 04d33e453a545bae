#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class AFKView : public BaseView {
public:
    Child<eng::ui::Component> bubble{this, "stage/bubble"};
    Child<eng::ui::Pic> map{this, "stage/loader_map"};
    Child<eng::ui::Component> boss{this, "stage/boss"};
    Child<eng::ui::Graph> figure{this, "stage/boss/place/graph_boss"};
    Child<eng::ui::List> baskets{this, "com_act/list_basket"};
    Child<eng::ui::Component> paper{this, "com_act/paper"};
    Child<eng::ui::List> rewards{this, "com_act/paper/listCom/list_reward_text"};
    Child<eng::ui::Button> get{this, "com_act/paper/btn_get"};
    Child<eng::ui::Button> quick{this, "com_act/paper/btn_quick"};
};

// What the garden has earned while nobody looked. The baskets fill before the player's eyes, and the next boss looks
// over the hedge at them.
class AFKPresenter : public BasePersenter<AFKView> {
public:
    void OnOpened();

private:
    void SetBaseReward();
    void SetStage();
    eng::Task<> CountTime();
    void UpdateTime();
    void UpdateRewardList();
    void FillBasket(eng::ui::Component& basket, int place);
    eng::Task<> OnClickGet();

    std::vector<RewardShow> rewards_;  // all that is in the baskets
    int full_{};                       // baskets
    std::int64_t earned_{};            // intervals for which it was shown
};

}
