#include "ui/city/LoadingWindow.h"

#include "data/HotFixManager.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "engine/draw/paint.h"
#include "framework/GameFacade.h"
#include "framework/UIManager.h"
#include "meta/city/Define.h"
#include "meta/common/Looks.h"
#include "meta/player/PlayerManager.h"
#include "ui/common/Text.h"
#include "ui/people/NewsWindows.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {
constexpr int stepMs = 20;
constexpr double patience = 3;     // seconds
constexpr int startProgress = 55;  // up to here the server is asked; the rest is the first scene
}

WINDOW(Loading, "LoadingNewWin", UILayer::LoadingWin, CacheTime::Once)

void LoadingPresenter::OnCreated() {
    const auto& settings = GameFacade::Ins().Settings;
    const bool isPad = CommonTools::IsPad();
    view->content->set({{"text_version", fmt::format("version:{}\nvcode:{}", settings.AppVer, settings.VersionCode)}});
    view->content->get("bg").visible = !isPad;
    view->content->get("bg_pad").visible = isPad;
}

void LoadingPresenter::SetProgress(int percent, bool isWaiting) {
    view->bar->value = percent;
    if (isWaiting != std::exchange(view->waiting->visible, isWaiting) && isWaiting)
        view->content->set("text_waiting", Text("Loading_Waiting"));
}

void LoadingWinTool::Start() {
    UIManager::Ins().ShowWindow<LoadingPresenter>();
    tasks_.start(Climb());
}

void LoadingWinTool::SetProgress(int percent) { shown_ = std::exchange(target_, percent); }

eng::Task<> LoadingWinTool::Climb() {
    double movedAt = eng::ins<eng::Time>().realNow, steppedAt = movedAt;
    while (shown_ < 100) {
        co_await eng::delay(stepMs, eng::Clock::Real);
        const double now = eng::ins<eng::Time>().realNow;
        if (shown_ != target_) movedAt = now;
        // A frame is no multiple of a step: what it is late is made up for, so that nobody waits for the bar alone.
        const int steps = std::max(1, int((now - steppedAt) * 1000 / stepMs));
        steppedAt = shown_ < target_ ? steppedAt + steps * stepMs / 1000. : now;
        shown_ = std::min(shown_ + steps, target_);
        if (auto* window = UIManager::Ins().GetWindow<LoadingPresenter>())
            window->SetProgress(shown_, now - movedAt >= patience && target_ <= startProgress);
    }
    co_await EndLoading();
}

eng::Task<> LoadingWinTool::EndLoading() {
    TASDK::Ins().Track(ta::TAEvents::StartGameLoadingEnd);
    SDK::Social::FBSDK::Ins().LogFirst(SDK::Social::FBEvent::FbMobileCompleteRegistration);
    co_await CheckAnnouncement();
    eng::ins<eng::Painter>().takeTime();
    UIManager::Ins().HideWindow<LoadingPresenter>();
    eng::ins<eng::Events>().send(EventConfig::LoadingEnd);
}

eng::Task<> LoadingWinTool::CheckAnnouncement() {
    auto& isDue = PlayerManager::Ins().PlayerData.ShowAnnouncement;
    if (isDue != 1 || Scripts::Modules::HotFix::HotFixManager::Ins().IsNeedSnrw()) co_return;
    co_await UIManager::Ins().ShowWindowAsync<AnnouncementPresenter>();
    isDue = 0;
}

}
