#pragma once

#include "engine/events.h"
#include "framework/Window.h"

namespace ZavUroz {

class MainLevelPatrolView : public BaseView {
public:
    Child<eng::ui::Component> act{this, "act"};
    Child<eng::ui::List> heroes{this, "act/stage/list_hero"};
    Child<eng::ui::List> sure{this, "act/com_reward/list_reward_text"};
    Child<eng::ui::Component> lucky{this, "act/com_reward/lucky"};
    Child<eng::ui::Button> film{this, "act/btn_ad"};
    Child<eng::ui::Button> confirm{this, "act/btn_confirm"};
};

// Sends the heroes once round the wall: what they can bring, and what it costs.
class MainLevelPatrolPresenter : public BasePersenter<MainLevelPatrolView> {
public:
    void OnOpened();
    void OnClosed() override { changed_ = {}; }

private:
    void SetView();
    void ShowHeroes();
    void PatrolBtnClick();
    eng::Task<> Watch();

    eng::Sub changed_;
};

}
