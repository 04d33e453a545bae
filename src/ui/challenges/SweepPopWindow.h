#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class SweepPopView : public BaseView {
public:
    Child<eng::ui::Button> sweep{this, "act_com/confirm_btn"};
    Child<eng::ui::Button> fight{this, "act_com/cancel_btn"};
};

// Who has fought this week already may count his best run once more, or try to beat it.
class SweepPopPresenter : public BasePersenter<SweepPopView> {
public:
    void OnOpened(std::string text, std::function<void()> sweep, std::function<void()> fight);

private:
    eng::Sub newDay_;
};

}
