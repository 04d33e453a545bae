#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

// Tells what an item, a hero or a fruit is, beside the place where the player touched it. With `left` also where there
// is more of it: he may go there, and then that is called.
void ShowPopUp(int id, eng::Vec2 place, std::function<void()> left);
// The same for what he may buy or win: a hero shows all that he can do.
void ShowPrize(int id, const eng::ui::Node& cell);
std::string DescriptionOf(int id);  // what it is, in a sentence; what a fruit does

class PopUpView : public BaseView {
public:
    Child<eng::ui::Node> mask{this, "btn_mask"};
    Child<eng::ui::Component> panel{this, "com_pop"};
    Child<eng::ui::Component> way{this, "com_pop/way"};
};

// It goes with the next press outside.
class PopUpPresenter : public BasePersenter<PopUpView> {
public:
    void OnCreated() override;
    void OnOpened(int id, eng::Vec2 place, std::function<void()> left);
};

}
