#pragma once

#include "framework/UIManager.h"

namespace DAded {

class XPauseView : public BaseView {
public:
    Child<eng::ui::Component> paper{this, "top/com_act"};
    Child<eng::ui::List> cards{this, "top/com_act/skill_list"};
    Child<eng::ui::List> heroes{this, "top/com_act/damage_list"};
    Child<eng::ui::Component> bubble{this, "skill_pop"};
    Child<eng::ui::Button> goOn{this, "row/btn_start"};
    Child<eng::ui::Button> detail{this, "row/btn_detail"};
    Child<eng::ui::Button> leave{this, "row/btn_exit"};
    Child<eng::ui::Component> question{this, "ExitCom"};
    Child<eng::ui::Button> yes{this, "ExitCom/ActMain/btn_submit"};
    Child<eng::ui::Button> no{this, "ExitCom/ActMain/btn_close"};
};

// The battle rests, and the player sees what he has built so far: his cards, and who does the work. From here he can
// leave, after a second thought.
class XPausePresenter : public BasePersenter<XPauseView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override;

private:
    void ShowCards();
    void Explain(eng::ui::Node& card, const std::string& text);
    void Leave();
};

}
