#pragma once

#include "framework/Window.h"
#include "meta/player/Friend.h"

namespace ZavUroz {

enum class EFriendInfoBtnType { None, ShowDel, ShowAdd };

// Opens the profile of the player with this friend id, whoever he is; his number is shown on request. Players of
// another version have heroes that this game may not know: they cannot be visited.
void ShowFriendInfo(std::string friendId, bool showId = false, EFriendInfoBtnType = EFriendInfoBtnType::None);

class FriendInfoView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::List> heroes{this, "ActMain/heroes"};
    Child<eng::ui::Button> leave{this, "ActMain/btn_delete"};
};

// Who somebody is, and which heroes he takes into battle.
class FriendInfoPresenter : public BasePersenter<FriendInfoView> {
public:
    void OnOpened(Friend, EFriendInfoBtnType, bool showId);

private:
    eng::Task<> PartWays(std::string friendId);
};

}
