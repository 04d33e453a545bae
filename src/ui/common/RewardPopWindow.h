#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class RewardPopView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "n4"};
    Child<eng::ui::List> rewards{this, "act/list_reward1"};
    Child<eng::ui::Text> title{this, "act/text_title"};
    Child<eng::ui::Button> mask{this, "btn_mask"};
};

// Tells the player what he has been given: the rewards pop in one after another, and a tap anywhere sends them to where
// they are counted. It only shows; everything is granted already.
class RewardPopPresenter : public BasePersenter<RewardPopView> {
public:
    void OnOpened(std::vector<RewardShow>, std::string title);

private:
    void Leave(const std::vector<RewardShow>&);
};

// Shows them one list after another, however many come at once. Each calls back once it has closed.
void ShowRewardPop(std::vector<RewardShow>, std::function<void()> closed, std::string title);

}
