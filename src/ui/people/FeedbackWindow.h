#pragma once

#include "engine/ui/input.h"
#include "framework/Window.h"

namespace ZavUroz {

class FeedbackView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
    Child<eng::ui::List> stars{this, "action/stars"};
    Child<eng::ui::TextInput> message{this, "action/message/title_feedback"};
    Child<eng::ui::TextInput> address{this, "action/address/title_mailbox"};
    Child<eng::ui::Button> submit{this, "action/row/btn_submit"};
    Child<eng::ui::Component> award{this, "action/row/lab_award"};
};

// Players tell us what they think of the game, with one to five stars. The first letter is rewarded.
class FeedbackPresenter : public BasePersenter<FeedbackView> {
public:
    void OnOpened();

private:
    void ShowStars();
    eng::Task<> Submit();
    void Thank();

    int stars_{};  // 0: none chosen yet
};

}
