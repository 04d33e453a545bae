#include "ui/people/PlayerInfoWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/UIManager.h"
#include "meta/people/FriendManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"
#include "ui/people/ChangeNameWindow.h"

namespace ZavUroz {

WINDOW(PlayerInfo, "PlayerInfoWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = 1})

namespace {

PlayerIconType TypeOf(int tab) { return tab == 0 ? PlayerIconType::Avatar : PlayerIconType::Frame; }

bool IsWon(const PlayerIconCfg& icon) { return PlayerManager::Ins().PlayerData.UnlockAvatarList->has(icon.ID); }

bool IsUsed(const PlayerIconCfg& icon) {
    auto& player = PlayerManager::Ins();
    return &icon == player.GetPlayerAvatar() || &icon == player.GetPlayerAvatarFrame();
}

// Those he has won first.
std::vector<const PlayerIconCfg*> IconsOf(int tab) {
    std::vector<const PlayerIconCfg*> icons;
    for (const auto& icon : TableManager::Ins().Rows<PlayerIconCfg>())
        if (icon.Type == int(TypeOf(tab))) icons.push_back(&icon);
    std::ranges::sort(icons, {}, [](const auto* icon) { return std::pair(!IsWon(*icon), icon->ID); });
    return icons;
}

bool IsNew(const PlayerIconCfg* icon) { return PlayerManager::Ins().IsNewUnlockAvatar(icon->ID); }
bool HasNew(int tab) { return std::ranges::any_of(IconsOf(tab), IsNew); }

void ForgetNew(int tab) {
    for (const auto* icon : IconsOf(tab))
        if (IsNew(icon)) PlayerManager::Ins().RemoveNewUnlockAvatar(icon->ID);
}

}

void PlayerInfoPresenter::OnOpened() {
    const int first = view->tabs.Chosen();
    isSeen_[Avatars] = isSeen_[Frames] = false;
    OnTap(view->panel->get("name/loader_edit"), [this] { return EditName(); });
    const auto look = [this](int tab) {
        if (isSeen_[1 - tab]) ForgetNew(1 - tab);
        isSeen_[tab] = true;
        RefreshView();
        const auto icons = IconsOf(tab);
        const auto unseen = std::ranges::find_if(icons, IsNew);  // its red dot goes when he leaves
        if (unseen != icons.end()) view->icons->show(int(unseen - icons.begin()), false, true);
    };
    view->tabs.Again = [this, look] { look(view->tabs.Chosen()); };
    view->tabs.Show({Text("Avatar_02"), Text("Avatar_03")}, look, first);
    isSeen_[Avatars] = true;  // they stand for all that is new here
    isSeen_[Frames] = false;  // until their tab is tapped, also where they stand open from last time
}

void PlayerInfoPresenter::OnClosed() {
    for (int tab : {Avatars, Frames})
        if (isSeen_[tab]) ForgetNew(tab);
    RedDots::Ins().Renew();
}

void PlayerInfoPresenter::ShowSelf() {
    auto& player = PlayerManager::Ins();
    FillPortrait(view->panel->get<eng::ui::Component>("avatar"), player.PlayerData.AvatarID,
                 player.PlayerData.AvatarFrameID);
    view->panel->set({{"name/text_name", player.GetPlayerName()},
                      {"name/text_uid", Text("Avatar_04") + FriendManager::Ins().Self().Id}});
}

void PlayerInfoPresenter::RefreshView() {
    ShowSelf();
    const int tab = view->tabs.Chosen();
    const auto icons = IconsOf(tab);
    for (int each : {Avatars, Frames}) view->tabs.SetRedDot(each, HasNew(each));
    view->icons->setItems(icons, [this](eng::ui::Component& cell, const PlayerIconCfg* icon, int place) {
        FillIcon(cell, *icon, place);
    });
    if (chosen_[tab] < std::ssize(icons)) ShowChosen(*icons[std::size_t(chosen_[tab])]);
}

void PlayerInfoPresenter::FillIcon(eng::ui::Component& cell, const PlayerIconCfg& icon, int place) {
    const int tab = view->tabs.Chosen();
    if (tab == Avatars)
        ShowFace(cell.get("avatar"), icon);
    else
        cell.set("frame", PathDF::Common + icon.Icon);
    cell.set({{"frames", tab},
              {"active", IsUsed(icon)},
              {"locked", !IsWon(icon)},
              {"selected", place == chosen_[tab]},
              {"reddot", IsNew(&icon)}});
    OnTap(cell, [this, &icon, tab, place] {
        chosen_[tab] = place;
        if (IsNew(&icon)) PlayerManager::Ins().RemoveNewUnlockAvatar(icon.ID);
        RefreshView();
    });
}

void PlayerInfoPresenter::ShowChosen(const PlayerIconCfg& icon) {
    const bool isWon = IsWon(icon), isUsed = IsUsed(icon);
    view->panel->set({{"show_button", isWon && !isUsed},
                      {"text_unlock", icon.LockText.empty() ? "" : Text(icon.LockText)},
                      {"state/text_active_state", Text(isUsed ? "Commom_Using" : "Common_Unlock")}});
    OnTap(*view->use, [this, &icon] {
        PlayerManager::Ins().UseIcon(icon);
        RefreshView();
        view->content->transition("turn").play();
    });
}

eng::Task<> PlayerInfoPresenter::EditName() {
    co_await UIManager::Ins().ShowWindowAsync<ChangeNamePresenter>();
    ShowSelf();
}

}
