#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class GiftCodeView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::TextInput> input{this, "action/field/text_input"};
    Tessel::Child<eng::ui::Button> submit{this, "action/btn_submit"};
};

// Where a player types in a code that somebody has sent him.
class GiftCodePresenter : public Tessel::BasePersenter<GiftCodeView> {
public:
    void OnOpened();
};

}
