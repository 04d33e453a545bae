#pragma once

#include "framework/UIManager.h"
#include "meta/hero/HeroData.h"

namespace ZavUroz {

// Introduces what is new and rare, once for each kind unless its row says always; one after the other. Who has grown is
// no new hero, and keeps his level.
void RevealReward(int id, bool always, HeroUid grown = {});

class SeniorRewardView : public BaseView {
public:
    Child<eng::ui::Component> action{this, "action"};
    Child<eng::ui::List> others{this, "action/list_others"};
};

// A new hero, or one in a new hat, shoots out of the earth, and the others are not pleased. A touch anywhere after one
// second goes on.
class SeniorRewardPresenter : public BasePersenter<SeniorRewardView> {
public:
    void OnOpened(int id, HeroUid grown = {}, bool isNew = false);
};

}
