#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {
struct TechnologyCfg;

class TechnologyPopView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> bubble{this, "bubble"};
    Tessel::Child<eng::ui::Button> unlock{this, "bubble/btn_update"};
};

// What a technology does, what it costs, and what is still in its way.
class TechnologyPopPresenter : public Tessel::BasePersenter<TechnologyPopView> {
public:
    void OnOpened(const TechnologyCfg*, eng::Vec2 place, std::function<void()> unlocked);
};

}
