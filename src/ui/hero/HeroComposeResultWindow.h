#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {
struct HeroCfg;

class HeroComposeResultView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> gains{this, "panel/gains"};
};

// A hero in his new form, and what he has gained. A touch anywhere closes it.
class HeroComposeResultPresenter : public Tessel::BasePersenter<HeroComposeResultView> {
public:
    void OnOpened(const HeroCfg* before, const HeroCfg* after, int level);
};

}
