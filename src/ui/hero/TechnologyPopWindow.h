#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {
struct TechnologyCfg;
std::string GainOf(const TechnologyCfg&);  // "Small heroes: attack +3%"

class TechnologyPopView : public BaseView {
public:
    Child<eng::ui::Component> bubble{this, "bubble"};
    Child<eng::ui::Button> unlock{this, "bubble/btn_update"};
};

// What a technology does, what it costs, and what is still in its way.
class TechnologyPopPresenter : public BasePersenter<TechnologyPopView> {
public:
    void OnOpened(const TechnologyCfg*, eng::Vec2 place, std::function<void()> unlocked);
};

}
