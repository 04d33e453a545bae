#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class GiftCodeView : public BaseView {
public:
    Child<eng::ui::TextInput> input{this, "action/field/text_input"};
    Child<eng::ui::Button> submit{this, "action/btn_submit"};
};

// Where a player types in a code that somebody has sent him.
class GiftCodePresenter : public BasePersenter<GiftCodeView> {
public:
    void OnOpened();
};

}
