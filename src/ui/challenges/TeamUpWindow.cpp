#include "ui/challenges/TeamUpWindow.h"

#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "framework/SceneManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/people/FriendManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/XScene.h"
#include "ui/challenges/BuyTriesWindow.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/challenges/TeamShopWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"
#include "ui/people/FriendInfoWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(TeamUpChallenge, "TeamUpChallengeWin", UILayer::PopWin, CacheTime::Once)
WINDOW(FriendInvite, "FriendInviteWin", UILayer::PopWin, CacheTime::Once)

namespace {

TeamUpManager& Team() { return TeamUpManager::Ins(); }

const Listed card{ChallengeCard{.View = ChallengeView::TeamUp,
                                .Tries = [] { return TriesLeft(Team().Data.Tries.Left()); },
                                .Clock = nullptr,
                                .Open = [] { UIManager::Ins().ShowWindow<TeamUpChallengePresenter>(); }}};
const Listed way{
    CityEntry{.System = PlayerSystemUnlock::TeamUp, .Open = [] { EnterChallenge(ChallengeView::TeamUp); }}};

}

void TeamUpChallengePresenter::OnCreated() {
    view->challenge->get("lab/icon").visible = false;  // tries cost nothing
    view->money.ShowInsteadOfTickets(0);
    OnTap(*view->challenge, [this] { return Challenge(); });
    OnTap(*view->helper, [] { UIManager::Ins().ShowWindow<FriendInvitePresenter>(); });
    OnTap(*view->shop, [] { UIManager::Ins().ShowWindow<TeamShopPresenter>(); });
    ShowRulesOnTap(*view->rules, Text("Fight_Group_02"));
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { RefreshView(); });
}

// Whoever came along last time is asked anew.
void TeamUpChallengePresenter::OnOpened() {
    Team().Take("");
    CountDown(*view->time, {.Left = [] { return TimeManager::Ins().GetSeconds2NextDay(); }, .Words = NewIn});
    FillOwnPortrait(view->player->get<eng::ui::Component>("avatar"));
    view->player->set({{"text_name", PlayerManager::Ins().GetPlayerName()},
                       {"plate/text_lv", fmt::format("Lv.{}", PlayerManager::Ins().GetLv())}});
    view->rewards->setItems(TeamUpManager::Rules().RewardShow, [](eng::ui::Component& cell, int item) {
        FillGift(cell, RewardTools::GetRewardShowById(item));
    });
    RefreshView();
}

void TeamUpChallengePresenter::RefreshView() {
    view->challenge->set("lab/title", TriesLeft(Team().Data.Tries.Left()));
    const auto* helper = Team().GetTeamUpFriend();
    view->helper->set("state", helper != nullptr);
    if (!helper) return;
    FillPortrait(view->helper->get<eng::ui::Component>("avatar"), helper->Avatar, helper->AvatarFrame);
    view->helper->set({{"text_name", helper->Nickname}, {"plate/text_lv", fmt::format("Lv.{}", helper->Level)}});
}

eng::Task<> TeamUpChallengePresenter::Challenge() {
    if (!CheckFormation()) co_return Close();
    if (!CheckTries(Team().Data.Tries, Reason::TeamUpChallengeTimes, [this] { RefreshView(); })) co_return;
    eng::ins<eng::Events>().send(EventConfig::OnTeamUpChallenge);
    const auto* helper = Team().GetTeamUpFriend();
    if (!helper && !(co_await ShowConfirmDialog(Text("Fight_Group_15"), Text("Fight_Group_16"), false)).Confirmed)
        co_return;
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    TASDK::Ins().Track(
        ta::FightGroupStart{.fight_group_is_invite = helper != nullptr,
                            .fight_group_friend_id = helper ? helper->Id : "",
                            .fight_group_left_time = Team().Data.Tries.Left(),
                            .fight_group_my_plant = HeroRoleManager::Ins().GetHeroCidAndLvList(),
                            .fight_group_friend_plant = helper ? GetHeroCidAndLvList(*helper) : std::vector<int>{}});
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::PPVE);
}

// ---- Who comes along ----

void FriendInvitePresenter::OnCreated() {
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { OnOpened(); });  // nobody has helped yet
}

void FriendInvitePresenter::OnOpened() {
    const auto& friends = FriendManager::Ins();
    const auto shown = friends.SortByVersion(friends.GetFriends());
    view->panel->set("none", shown.empty());
    view->list->visible = !shown.empty();
    view->list->setItems(shown, [this, &friends](eng::ui::Component& row, const Friend& player) {
        const bool canMeet = friends.CanMeet(player);
        auto& portrait = row.get<eng::ui::Component>("avatar");
        FillPortrait(portrait, player.Avatar, player.AvatarFrame);
        portrait.click.set([id = player.Id] { ShowFriendInfo(id, true); });
        row.set({{"state", Team().GetInviteFriendState(player.Id)},
                 {"text_name", player.Nickname},
                 {"text_lv", canMeet ? fmt::format("Lv. {}", player.Level) : Text("Tips_friend_9")}});
        OnTap(row.get("btn_invite"), [this, player] { InviteFriend(player); });
    });
    OnTap(view->panel->get("btn_add"), [] {
        GoTo(EMainBtnTag::Combat);  // friends live in the garden
        GoTo(PlayerSystemUnlock::Friend);
    });
}

void FriendInvitePresenter::InviteFriend(const Friend& player) {
    if (!FriendManager::Ins().CanMeet(player)) return SimTools::Refuse("Tips_friend_6");
    Team().Take(player.Id);
    Close();
    if (auto* window = UIManager::Ins().GetWindow<TeamUpChallengePresenter>()) window->RefreshView();
}

}
