#include "ui/people/FriendSearchWindow.h"

#include "engine/text.h"
#include "meta/common/SimTools.h"
#include "meta/people/FriendManager.h"
#include "ui/common/Cells.h"
#include "ui/people/FriendInfoWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(FriendSearch, "FriendSearchWin", UILayer::PopWin, CacheTime::Once)

void FriendSearchPresenter::OnOpened() {
    view->input->text.clear();
    OnTap(view->panel->get("btn_search"), [this] { return Search(); });
    Show({});
}

eng::Task<> FriendSearchPresenter::Search() {
    const std::string& id = view->input->text;
    if (!id.empty()) Show(co_await FriendManager::Ins().FindFriend(std::string(eng::trimmed(id))));
}

void FriendSearchPresenter::Show(const std::optional<Friend>& player) {
    view->panel->set("state", player.has_value());
    if (!player) return;
    auto& portrait = view->found->get<eng::ui::Component>("avatar");
    FillPortrait(portrait, player->Avatar, player->AvatarFrame);
    view->found->set({{"text_name", player->Nickname}, {"text_lv", fmt::format("Lv. {}", player->Level)}});
    const auto& friends = FriendManager::Ins();
    view->add->visible = player->Id != friends.Self().Id && !friends.GetFriendWithId(player->Id);
    OnTap(portrait, [id = player->Id] { ShowFriendInfo(id, true); });
    OnTap(*view->add, [this, id = player->Id] { return Ask(id); });
}

eng::Task<> FriendSearchPresenter::Ask(std::string friendId) {
    auto& friends = FriendManager::Ins();
    if (friends.IsFriendFull()) co_return SimTools::Refuse("Tips_friend_1");
    if (co_await friends.AddFriend(std::move(friendId)) == Reply::Yes) SimTools::ShowStringTipHud("Tips_friend_4");
}

}
