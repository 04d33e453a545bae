#include "ui/people/FriendWindow.h"

#include "data/Prompts.h"
#include "meta/common/SimTools.h"
#include "meta/player/RedDot.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Text.h"
#include "ui/people/FriendInfoWindow.h"
#include "ui/people/FriendSearchWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(Friend, "FriendWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

namespace {

eng::Task<> Open() {
    bool isNew = false;
    {
        const auto cover = Prompts::Ins().Cover();
        isNew = co_await FriendManager::Ins().RefreshFriends();
    }
    if (!isNew) SimTools::ShowStringTipHud("Tips_network_error_1");
    UIManager::Ins().ShowWindow<FriendPresenter>();
}

const Listed entry{CityEntry{.System = PlayerSystemUnlock::Friend, .Side = ECityListType::RightTop, .Open = [] {
                                 eng::App::current().tasks.start(Open());
                             }}};

}

void FriendPresenter::OnOpened() {
    view->content->transition("arrive").play();
    OnTap(view->panel->get("btn_add_friend"), [] { UIManager::Ins().ShowWindow<FriendSearchPresenter>(); });
    OnTap(view->panel->get("btn_accept"), [this] { return AnswerAll(true); });
    OnTap(view->panel->get("btn_ignore"), [this] { return AnswerAll(false); });
    view->tabs.Show({Text("Friend_06"), Text("Friend_07")}, [this](int) { RefreshView(); });
}

void FriendPresenter::RefreshView() {
    const auto& friends = FriendManager::Ins();
    const bool isFriends = view->tabs.Chosen() == Friends;
    const auto shown = friends.SortByVersion(isFriends ? friends.GetFriends() : friends.GetPetitions());
    view->tabs.SetRedDot(Petitions, friends.HasPetitionReddot());
    view->panel->set(
        {{"type", view->tabs.Chosen()},
         {"hint", isFriends && shown.empty()},
         {"some", !shown.empty()},
         {"paper/text_friend_num", eng::fill(Text(isFriends ? "Friend_05" : "Friend_10"), shown.size(),
                                             isFriends ? FriendManager::MaxFriends : FriendManager::MaxPetitions)}});
    view->list->centred = isFriends;  // whoever asks moves up by whole places: no ✖ comes to lie where a ✔ was
    view->list->setItems(shown, [this](eng::ui::Component& card, const Friend& player) { Fill(card, player); });
    RedDots::Ins().Renew();
}

void FriendPresenter::Fill(eng::ui::Component& card, const Friend& player) {
    const bool isFriend = view->tabs.Chosen() == Friends, canMeet = FriendManager::Ins().CanMeet(player);
    auto& portrait = card.get<eng::ui::Component>("avatar");
    FillPortrait(portrait, player.Avatar, player.AvatarFrame);
    card.set({{"type", view->tabs.Chosen()},
              {"other", !canMeet},
              {"text_name", player.Nickname},
              {"plate/text_lv", canMeet ? fmt::format("Lv. {}", player.Level) : Text("Tips_friend_9")}});
    portrait.click.set([id = player.Id, isFriend] {
        ShowFriendInfo(id, true, isFriend ? EFriendInfoBtnType::ShowDel : EFriendInfoBtnType::None);
    });
    OnTap(card.get("accept"), [this, player] { return Answer(player, true); });
    OnTap(card.get("ignore"), [this, player] { return Answer(player, false); });
}

eng::Task<> FriendPresenter::Answer(Friend player, bool accept) {
    if (co_await FriendManager::Ins().HandlePetition(std::move(player), accept) == Reply::None) co_return;
    RefreshView();
    eng::ins<eng::ui::Ui>().dropEcho();  // somebody else moves below his finger
}

eng::Task<> FriendPresenter::AnswerAll(bool accept) {
    if (!FriendManager::Ins().HasPetitionReddot()) co_return;
    if (co_await FriendManager::Ins().BatchHandlePetition(accept) != Reply::None) RefreshView();
}

}
