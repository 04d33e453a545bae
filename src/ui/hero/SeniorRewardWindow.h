#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

// Introduces what is new and rare, once for each kind unless its row says always; one after the other.
void RevealReward(int id, bool always, bool hasGrown = false);

class SeniorRewardView : public BaseView {
public:
    Child<eng::ui::Component> action{this, "action"};
    Child<eng::ui::List> others{this, "action/list_others"};
};

// A new hero, or one in a new hat, shoots out of the earth, and the others are not pleased. A touch anywhere after one
// second goes on.
class SeniorRewardPresenter : public BasePersenter<SeniorRewardView> {
public:
    void OnOpened(int id, bool hasGrown = false);
};

}
