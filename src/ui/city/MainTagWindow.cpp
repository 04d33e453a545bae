#include "ui/city/MainTagWindow.h"

#include "engine/device/input.h"
#include "framework/UIManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "ui/activities/ActivityWindow.h"

namespace ZavUroz {

WINDOW(MainTag, "MainTagWin", UILayer::MainTagWin, CacheTime::Max)

namespace {

constexpr double betweenTaps = 0.3, pointing = 5;  // seconds

struct Tab {
    EMainBtnTag tag;
    const char* button;
    const char* window;                        // by its name
    std::optional<PlayerSystemUnlock> system;  // none: always open
    const char *part, *tap;                    // what the tutorial's tables call it, and a tap on it
};
constexpr Tab tabs[] = {
    {EMainBtnTag::Shop, "Btn_Shop", "Shop", PlayerSystemUnlock::Shop, "GetShopBtnGuide", "OnShopBtnClickGuide"},
    {EMainBtnTag::Hero, "Btn_Hero", "Hero", PlayerSystemUnlock::Hero1, "GetHeroGuide", "OnHeroClickGuide"},
    {EMainBtnTag::Combat, "Btn_Combat", "City", {}, "GetGuideChallengeBtn", "OnGuideChallengeBtnClick"},
    {EMainBtnTag::Test, "Btn_Test", "ChallengeTag", PlayerSystemUnlock::FightDay, "GetTestBtnGuide",
     "OnTestBtnClickGuide"},
    {EMainBtnTag::DivineTree, "Btn_Tree", "DivineTree", PlayerSystemUnlock::DivineTree, {}, {}},
    {EMainBtnTag::Tech, "Btn_Talent", "Technology", PlayerSystemUnlock::Power, "GetGuideTalentBtn",
     "OnGuideTalentBtnClick"},
};

const Tab& RowOf(EMainBtnTag tag) { return *std::ranges::find(tabs, tag, &Tab::tag); }

// The board of challenges speaks for all that hang on it.
BtnState StateOf(const Tab& tab) {
    const BtnState state = tab.system ? Badge(*tab.system) : BtnState::HideRedPoint;
    if (tab.tag != EMainBtnTag::Test || state != BtnState::HideRedPoint) return state;
    using enum PlayerSystemUnlock;
    const auto calls = [](auto system) { return Badge(system) == BtnState::ShowRedPonit; };
    return std::ranges::any_of(std::array{FightPastChallenge, TeamUp, Arena, PVP}, calls) ? BtnState::ShowRedPonit
                                                                                          : state;
}

}

const EMainBtnTag* TabOf(PlayerSystemUnlock system) {
    for (const auto& tab : tabs)
        if (tab.system == system) return &tab.tag;
    return nullptr;
}

void MainTagPresenter::OnCreated() {
    for (const auto& tab : tabs) {
        auto& button = view->tabs->get(tab.button);
        OnTap(button, [this, tag = tab.tag] {
            if (eng::ins<eng::Time>().realNow - lastChange_ >= betweenTaps) BottomTagChange(tag);
        });
        NamePart(tab.button, [&button] { return &button; });
        if (tab.part) NameButton(button, tab.part, tab.tap);
    }
    changed_ = RedDots::Ins().Changed.on([this] { Refresh(); });
}

bool MainTagPresenter::BottomTagChange(EMainBtnTag tag) {
    lastChange_ = eng::ins<eng::Time>().realNow;
    const Tab& tab = RowOf(tag);
    SystemUnlockStruct why;
    auto& player = PlayerManager::Ins();
    if (tab.system && !player.CheckSystemUnlock(*tab.system, &why, true)) {
        player.SystemUnlockHud(why, true, true);
        return false;
    }
    auto& windows = UIManager::Ins();
    if (!windows.ShowWindowWithName(tab.window)) return false;
    selected_ = tag;
    LeaveActivities();
    windows.HideAll(UILayer::PopWin);  // a way there may begin in one that covers the whole screen
    for (const auto& other : tabs)
        if (other.tag != tag && other.tag != EMainBtnTag::Combat) windows.Hide(windows.GetWindowWithName(other.window));
    Refresh();
    return true;
}

void MainTagPresenter::Refresh() {
    for (const auto& tab : tabs)
        view->tabs->get<eng::ui::Component>(tab.button)
            .set({{"style", tab.tag == selected_}, {"status", StateOf(tab)}});
}

const eng::ui::Node* MainTagPresenter::ButtonOf(PlayerSystemUnlock system) const {
    const auto* tag = TabOf(system);
    return tag ? &view->tabs->get(RowOf(*tag).button) : nullptr;
}

void MainTagPresenter::ShowHeroHandAnim() {
    const auto& part = view->tabs->get(RowOf(EMainBtnTag::Hero).button);
    const eng::Vec2 place = part.toRoot({part.width / 2, 0});
    view->hand->x = place.x;
    view->hand->y = place.y;
    view->hand->visible = true;
    view->content->transition("Point").play(-1);
    handUntil_ = eng::ins<eng::Time>().realNow + pointing;
}

void MainTagPresenter::OnUpdate(float) {
    if (!view->hand->visible) return;
    if (eng::ins<eng::Time>().realNow < handUntil_ && !eng::ins<eng::Input>().held) return;
    view->hand->visible = false;
    view->content->transition("Point").stop();
}

}
