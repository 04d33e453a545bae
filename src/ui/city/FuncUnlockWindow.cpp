#include "ui/city/FuncUnlockWindow.h"

#include "data/LocalDataManager.h"
#include "framework/PathConfig.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/CommonTables.h"
#include "ui/city/Arrival.h"
#include "ui/city/CityWindow.h"

namespace ZavUroz {

WINDOW(FuncUnlock, "FuncUnlockWin", UILayer::TopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(FuncUnlock, PlayerSystemUnlock::TaskDay)

namespace {

constexpr float flySeconds = 1, landedScale = 0.5f;

// From the moment it opens, the player has been told. What greets him each day from now on does so at once.
eng::Task<> DelayOpenFuncUnlockWin() {
    const auto due = FuncPushManager::Ins().GetFuncUnlockData();
    if (due.empty()) co_return;
    co_await HoldTouches();
    FuncPushManager::Ins().SaveData(due[0]);
    LocalDataManager::Ins().CheckSave();
    co_await UIManager::Ins().ShowWindowAsync<FuncUnlockPresenter>(due[0]);
    if (due[0] == PlayerSystemUnlock::Task7Day) co_await ShowDue(EnterGamePopView::SevenActivity);
    if (due[0] == PlayerSystemUnlock::CheckIn7) co_await ShowDue(EnterGamePopView::CheckIn);
}

int CountNotices() { return int(FuncPushManager::Ins().GetFuncUnlockData().size()); }
const Listed notices{PopView{EnterGamePopView::FuncUnlock, CountNotices, DelayOpenFuncUnlockWin}};

// The tabs stand in a window of their own.
eng::ui::Node* FindButton(const Texts& place) {
    if (place.size() != 2) return nullptr;
    auto* window = UIManager::Ins().GetWindowWithName(place[0] == "2" ? "MainTag" : "City");
    return window ? window->FindPart(place[1]) : nullptr;
}

void RefreshCity() {
    if (auto* city = UIManager::Ins().GetWindow<CityPresenter>()) city->RefreshAllBtn();
}

}

void FuncUnlockPresenter::OnOpened(PlayerSystemUnlock system) {
    const auto* row = PlayerManager::Ins().SystemUnlock(system);
    if (!row) return Close();
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    view->content->set({{"group/text_func", LanguageManager::Ins().GetString(row->SystemName)},
                        {"icon/icon", PathDF::Common + row->Icon},
                        {"icon_copy/icon", PathDF::Common + row->Icon}});
    ShowCard(true);
    RefreshCity();  // its button has a place there now, and is seen once the picture has landed
    const auto& place = row->FlyToCityBtn;
    if (auto* button = FindButton(place); button && place[0] == "1") button->alpha = 0;
    OnTap(*view->mask, [this, row] { return AnimShow(row->FlyToCityBtn); });
}

void FuncUnlockPresenter::ShowCard(bool isShown) {
    view->mask->visible = view->card->visible = view->icon->visible = isShown;
    view->copy->visible = !isShown;
}

eng::Task<> FuncUnlockPresenter::AnimShow(Texts place) {
    if (const auto* target = FindButton(place)) {
        ShowCard(false);
        const float middle = std::min(target->width, target->height) / 2;
        auto& icon = *view->copy;
        icon.x = view->icon->x;
        icon.y = view->icon->y;
        icon.scaleX = icon.scaleY = 1;
        eng::scaleTo(icon, {landedScale, landedScale}, flySeconds);
        co_await eng::moveTo(icon, target->toRoot({target->width / 2, middle}), flySeconds).finished();
    }
    RefreshCity();
    Close();
}

}
