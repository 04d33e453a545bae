#include "ui/city/Arrival.h"

#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/FuncPushManager.h"
#include "ui/common/RewardAnimWindow.h"

namespace ZavUroz {

namespace {

constexpr int breathMs = 150;  // the player sees where he is

std::vector<const PopView*> InOrder() {
    std::vector<const PopView*> all;
    for (auto* each = Listed<PopView>::first; each; each = each->next) all.push_back(each);
    std::ranges::sort(all, {}, &PopView::Kind);
    return all;
}

int Due(const PopView& view) {
    int waiting = 0;
    const auto& arrival = eng::ins<Arrival>();
    if ((view.IsOffer && !arrival.HasOffers) || (view.IsOnce && arrival.Shown.contains(&view))) return 0;
    eng::guarded([&] { waiting = view.Due(); });
    return waiting;
}

// In the city, and nobody leads him or is about to show him something.
bool IsFree() {
    return SimTools::IsInCity() && !SceneManager::Ins().IsSwitchScene() && !Displays::Ins().IsAboutToShow() &&
           !GuideManager::Ins().IsLeading();
}

// The campaign's window may lie below, and after a new level any window in which he has reached it.
bool MayOpen() {
    const UILayer from = FuncPushManager::Ins().IsLevelNew ? UILayer::GuideWin : UILayer::BaseWin;
    return IsFree() && UIManager::Ins().IsOnlyCityView(from) && !IsRewardFlying();  // it would fly over the next window
}

eng::Task<> Show(const PopView& view) {
    for (const char* idle : {"MainLevelPatrol", "AFK"}) UIManager::Ins().Hide(UIManager::Ins().GetWindowWithName(idle));
    co_await eng::until(MayOpen);
    eng::ins<Arrival>().Shown.insert(&view);
    try {
        co_await view.Show();
    } catch (...) {
        eng::logFailure(std::current_exception());
    }
}

eng::Task<> ShowAll(const PopView& view) {
    for (int waiting = Due(view); waiting > 0; waiting--) co_await Show(view);
}

bool IsAtHomeOrAsked() { return IsInBareCity() || FuncPushManager::Ins().NeedToCheck; }

eng::Task<> ShowAllDue() {
    for (const auto* view : InOrder()) co_await ShowAll(*view);
    co_await eng::until(IsAtHomeOrAsked);
}

// The story of the level that was won last may hang on it.
void DoStroy() {
    EventController::Ins().send(StoryTriggerEvent::StoryTrigger,
                                {.Type = StoryTriggerType::BATTLELVEND, .Id = CommonTools::GetCurPassLv()});
}

}

bool IsInBareCity() {
    const auto& windows = UIManager::Ins();
    return IsFree() && windows.IsOnlyCityView() && !windows.GetWindowWithName("MainLevel");
}

bool IsPopViewDue() {
    return std::ranges::any_of(InOrder(), [](const auto* view) { return Due(*view) > 0; });
}

eng::Task<> HoldTouches() {
    constexpr int heldMs = 100;
    GuideManager::Ins().Screen->Block();
    co_await eng::delay(heldMs);
    UIManager::Ins().Hide(UIManager::Ins().GetWindowWithName("GuideBg"));
}

eng::Task<> ShowDue(EnterGamePopView kind) {
    for (const auto* view : InOrder())
        if (view->Kind == kind) co_await ShowAll(*view);
}

eng::Task<> ShowPopViewAsync() {
    bool &isAsked = FuncPushManager::Ins().NeedToCheck, &isLevelNew = FuncPushManager::Ins().IsLevelNew;
    isAsked = true;
    TimeManager::Ins().WhenSet([&isAsked] { isAsked = true; });  // without a network, most of it is due only then
    isLevelNew = false;
    while (true) {
        co_await eng::until([&isAsked] { return isAsked; });
        co_await eng::delay(breathMs);
        while (std::exchange(isAsked, false)) co_await ShowAllDue();
        isLevelNew = false;
        GuideManager::Ins().CheckSimGuide();
        co_await eng::until(IsAtHomeOrAsked);
        if (!isAsked) DoStroy();
    }
}

// ---- What the city itself has to say ----

namespace {

int HasNewLevel() { return SimDataManager::Ins().HasNewLevel(); }
eng::Task<> CelebrateLevel() {
    SimDataManager::Ins().CheckPlayerLvUpgrade();
    co_return;
}
const Listed level{PopView{EnterGamePopView::PlayerUpgrade, HasNewLevel, CelebrateLevel}};

}
}
