#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

// Tells what an item, a hero or a fruit is, beside the place where the player touched it.
void ShowPopUp(int id, eng::Vec2 place);

class PopUpView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "com_pop"};
};

class PopUpPresenter : public BasePersenter<PopUpView> {
public:
    void OnOpened(int id, eng::Vec2 place);
};

}
