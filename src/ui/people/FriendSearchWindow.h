#pragma once

#include "engine/ui/input.h"
#include "framework/Window.h"
#include "meta/player/Friend.h"

namespace ZavUroz {

class FriendSearchView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::TextInput> input{this, "ActMain/field/input_text"};
    Child<eng::ui::Component> found{this, "ActMain/friend_info"};
    Child<eng::ui::Button> add{this, "ActMain/friend_info/btn_add"};
};

// Finds a player by his number, and asks whether he wants to be a friend.
class FriendSearchPresenter : public BasePersenter<FriendSearchView> {
public:
    void OnOpened();

private:
    eng::Task<> Search();
    eng::Task<> Ask(std::string friendId);
    void Show(const std::optional<Friend>&);
};

}
