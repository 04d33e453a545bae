#pragma once

#include "framework/Window.h"
#include "meta/people/MailManager.h"

namespace ZavUroz {

class MailView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::List> rewards{this, "ActMain/list_reward"};
    Child<eng::ui::Button> receive{this, "ActMain/btn_receive"};
};

// One mail, and what was put into it.
class MailPresenter : public BasePersenter<MailView> {
public:
    void OnOpened(MailManager::Mail);

private:
    eng::Task<> ReceiveReward(std::string id);
};

}
