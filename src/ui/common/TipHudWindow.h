#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class TipHudView : public BaseView {
public:
    Child<eng::ui::Button> first{this, "btn_tip"};
};

// Short messages that rise over all other windows. It stays open and takes no touches.
class TipHudPresenter : public BasePersenter<TipHudView> {
public:
    void OnOpened() {}
    void AddShowContent(const Tip&);

private:
    eng::Task<> Rise(eng::ui::Component& button, Tip);

    std::vector<eng::ui::Component*> idle_;
};

}
