#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class MainLevelPassView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> action{this, "action"};
    Tessel::Child<eng::ui::List> rewards{this, "action/list_reward"};
    Tessel::Child<eng::ui::Button> mask{this, "mask"};
};

// A chapter is passed: a present stands there, and a tap opens it. What is in it is the player's from the beginning.
class MainLevelPassPresenter : public Tessel::BasePersenter<MainLevelPassView> {
public:
    void OnOpened();

private:
    eng::Task<> OpenBox();
    std::vector<RewardShow> rewards_;
};

class MainLevelRewardView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::List> rewards{this, "act/list_reward"};
};

// What a patrol has found.
class MainLevelRewardPresenter : public Tessel::BasePersenter<MainLevelRewardView> {
public:
    void OnOpened(std::vector<RewardShow>);
};

}
