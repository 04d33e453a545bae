#pragma once

#include "framework/Window.h"
#include "meta/player/Define.h"
#include "meta/tables/Cells.h"

namespace ZavUroz {

class FuncUnlockView : public BaseView {
public:
    Child<eng::ui::Node> mask{this, "mask"};
    Child<eng::ui::Node> card{this, "group"};
    Child<eng::ui::Node> icon{this, "icon"};
    Child<eng::ui::Node> copy{this, "icon_copy"};  // it flies
};

// A part of the game is open now. The player sees its picture, and a tap sends that to the button that leads there.
class FuncUnlockPresenter : public BasePersenter<FuncUnlockView> {
public:
    void OnOpened(PlayerSystemUnlock);

private:
    void ShowCard(bool isShown);
    eng::Task<> AnimShow(Texts place);
};

}
