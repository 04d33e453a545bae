#pragma once

#include "engine/ui/input.h"
#include "framework/Window.h"

namespace ZavUroz {

class ChangeNameView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
    Child<eng::ui::TextInput> input{this, "action/field/text_input"};
    Child<eng::ui::Button> submit{this, "action/row/btn_change"};
};

// Another name for the player. The first one is free.
class ChangeNamePresenter : public BasePersenter<ChangeNameView> {
public:
    void OnOpened();

private:
    void CountLetters();
    void Submit();
};

}
