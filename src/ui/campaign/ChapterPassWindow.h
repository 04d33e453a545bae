#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class MainLevelPassView : public BaseView {
public:
    Child<eng::ui::Component> action{this, "action"};
    Child<eng::ui::List> rewards{this, "action/list_reward"};
    Child<eng::ui::Button> mask{this, "mask"};
};

// A chapter is passed: a present stands there, and a tap opens it. What is in it is the player's from the beginning.
class MainLevelPassPresenter : public BasePersenter<MainLevelPassView> {
public:
    void OnOpened();

private:
    eng::Task<> OpenBox();
    std::vector<RewardShow> rewards_;
};

class MainLevelRewardView : public BaseView {
public:
    Child<eng::ui::List> rewards{this, "act/list_reward"};
};

// What a patrol has found.
class MainLevelRewardPresenter : public BasePersenter<MainLevelRewardView> {
public:
    void OnOpened(std::vector<RewardShow>);
};

}
