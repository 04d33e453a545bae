#include "ui/people/FriendInfoWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/people/FriendManager.h"
#include "ui/common/Cells.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/HeroInfoWindow.h"
#include "ui/people/FriendWindow.h"

namespace ZavUroz {

WINDOW(FriendInfo, "FriendInfoWin", UILayer::PopWin, CacheTime::Once)
EXAMPLE(FriendInfo, FriendManager::Ins().Self(), EFriendInfoBtnType::ShowDel, true)

static eng::Task<> Visit(std::string id, bool showId, EFriendInfoBtnType type) {
    auto& friends = FriendManager::Ins();
    std::optional<Friend> player;
    if (id == friends.Self().Id)
        player = friends.Self();
    else if (const auto* known = friends.GetFriendWithId(id))
        player = *known;
    else
        player = co_await friends.FindFriend(id);
    if (!player) co_return;
    if (!friends.CanMeet(*player)) co_return SimTools::Refuse("Tips_friend_5");
    UIManager::Ins().ShowWindow<FriendInfoPresenter>(std::move(*player), type, showId);
}

void ShowFriendInfo(std::string friendId, bool showId, EFriendInfoBtnType type) {
    eng::App::current().tasks.start(Visit(std::move(friendId), showId, type));
}

void FriendInfoPresenter::OnOpened(Friend player, EFriendInfoBtnType type, bool showId) {
    FillPortrait(view->panel->get<eng::ui::Component>("who/avatar"), player.Avatar, player.AvatarFrame, player.Level);
    view->panel->set({{"state", type},
                      {"who/text_name", player.Nickname},
                      {"who/text_uid", showId ? Text("Avatar_04") + player.Id : ""}});
    view->heroes->setCount(HeroRoleManager::MaxHeroCount, [player](eng::ui::Component& card, int place) {
        const auto* hero = place < std::ssize(player.DressHeros) ? &player.DressHeros[std::size_t(place)] : nullptr;
        const auto* form = hero ? hero->Config() : nullptr;
        FillHero(card, form ? HeroShowOf(*form, hero->Lv) : HeroShow{.State = HeroShow::State::EmptyPlace});
        card.alpha = form ? 1 : 0.45f;
        card.touchable = form;
        if (form)
            card.click.set([hero = *hero] { UIManager::Ins().ShowWindow<HeroInfoPresenter>(hero); });
        else
            card.click.clear();
    });
    OnTap(*view->leave, [this, id = player.Id] { return PartWays(id); });
}

eng::Task<> FriendInfoPresenter::PartWays(std::string friendId) {
    if (!(co_await ShowConfirmDialog(Text("Friend_15"), Text("Friend_16"), false)).Confirmed) co_return;
    if (co_await FriendManager::Ins().DeleteFriend(std::move(friendId)) == Reply::None) co_return;
    if (auto* list = UIManager::Ins().GetWindow<FriendPresenter>()) list->RefreshView();
    Close();
}

}
