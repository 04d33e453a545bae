#pragma once

#include "framework/UIManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class TeamUpChallengeView : public BaseView {
public:
    Child<eng::ui::Component> player{this, "comp_main/com_player"};
    Child<eng::ui::Component> helper{this, "comp_main/com_friend"};
    Child<eng::ui::List> rewards{this, "comp_main/reward_list"};
    Child<eng::ui::Node> time{this, "comp_main/text_time"};
    Child<eng::ui::Button> shop{this, "comp_main/btn_shop"};
    Child<eng::ui::Button> rules{this, "btn_rule"};
    Child<eng::ui::Button> challenge{this, "btn_challeng"};
    ResourcesBar money{this};
};

// The boss for two: who goes, what it may bring, and the way into battle.
class TeamUpChallengePresenter : public BasePersenter<TeamUpChallengeView> {
public:
    void OnCreated() override;
    void OnOpened();
    void RefreshView();

private:
    eng::Task<> Challenge();
    eng::Sub newDay_;
};

class FriendInviteView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::List> list{this, "ActMain/list"};
};

// Which friend comes along.
class FriendInvitePresenter : public BasePersenter<FriendInviteView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void InviteFriend(const struct Friend&);
    eng::Sub newDay_;
};

}
