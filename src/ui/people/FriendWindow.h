#pragma once

#include "framework/UIManager.h"
#include "meta/people/FriendManager.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {

class FriendView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::List> list{this, "ActMain/paper/list"};
    TabBar tabs{this, "ActMain/paper/tabs"};
};

// The neighbours: the player's friends, and who would like to be one.
class FriendPresenter : public BasePersenter<FriendView> {
public:
    void OnOpened();
    void RefreshView();

private:
    enum Tab { Friends, Petitions };
    void Fill(eng::ui::Component& card, const Friend&);
    eng::Task<> Answer(Friend, bool accept);
    eng::Task<> AnswerAll(bool accept);
};

}
