#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {
struct HeroCfg;

class HeroComposeResultView : public BaseView {
public:
    Child<eng::ui::Component> gains{this, "panel/gains"};
};

// A hero in his new form, and what he has gained. A touch anywhere closes it.
class HeroComposeResultPresenter : public BasePersenter<HeroComposeResultView> {
public:
    void OnOpened(const HeroCfg* before, const HeroCfg* after, int level);
};

}
