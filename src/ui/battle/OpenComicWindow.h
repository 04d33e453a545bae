#pragma once

#include "framework/Window.h"

namespace DAded {

class XOpenComicView : public BaseView {
public:
    Child<eng::ui::Component> pages{this, "anim"};
    Child<eng::ui::Node> tap{this, "mask"};
    Child<eng::ui::Progress> progress{this, "probar"};
};

// How it all began: four pages that turn by themselves, or at a touch. Then clouds lead to the first battle.
class XOpenComicPresenter : public BasePersenter<XOpenComicView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    eng::ui::Transition& Page();  // the movement of the one that is shown
    void NextPage();
    void Skip();

    int page_{};  // from 1
};

}
