#pragma once

#include "framework/Window.h"
#include "meta/people/MailManager.h"

namespace ZavUroz {

class MailView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "ActMain"};
    Tessel::Child<eng::ui::List> rewards{this, "ActMain/list_reward"};
    Tessel::Child<eng::ui::Button> receive{this, "ActMain/btn_receive"};
};

// One mail, and what was put into it.
class MailPresenter : public Tessel::BasePersenter<MailView> {
public:
    void OnOpened(MailManager::Mail);

private:
    eng::Task<> ReceiveReward(std::string id);
};

}
