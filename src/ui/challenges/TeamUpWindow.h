#pragma once

#include "framework/UIManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class TeamUpChallengeView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> player{this, "comp_main/com_player"};
    Tessel::Child<eng::ui::Component> helper{this, "comp_main/com_friend"};
    Tessel::Child<eng::ui::List> rewards{this, "comp_main/reward_list"};
    Tessel::Child<eng::ui::Node> time{this, "comp_main/text_time"};
    Tessel::Child<eng::ui::Button> shop{this, "comp_main/btn_shop"};
    Tessel::Child<eng::ui::Button> rules{this, "btn_rule"};
    Tessel::Child<eng::ui::Button> challenge{this, "btn_challeng"};
    ResourcesBar money{this};
};

// The boss for two: who goes, what it may bring, and the way into battle.
class TeamUpChallengePresenter : public Tessel::BasePersenter<TeamUpChallengeView> {
public:
    void OnCreated() override;
    void OnOpened();
    void RefreshView();

private:
    eng::Task<> Challenge();
    eng::Sub newDay_;
};

class FriendInviteView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "ActMain"};
    Tessel::Child<eng::ui::List> list{this, "ActMain/list"};
};

// Which friend comes along.
class FriendInvitePresenter : public Tessel::BasePersenter<FriendInviteView> {
public:
    void OnOpened();

private:
    void InviteFriend(const struct Friend&);
};

}
