#pragma once

#include "framework/UIManager.h"
#include "meta/people/MailManager.h"

namespace ZavUroz {

class MailListView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::List> mails{this, "ActMain/paper/list_mail"};
    Child<eng::ui::Button> tidy{this, "ActMain/btn_del"};
};

// The player's mailbox. What he has read and emptied can be thrown away at once.
class MailListPresenter : public BasePersenter<MailListView> {
public:
    void OnOpened();
    void RefreshView();

private:
    void Fill(eng::ui::Component& row, const MailManager::Mail&);
    eng::Task<> DeleteMails();
};

}
