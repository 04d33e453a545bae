#include "ui/city/SwitchSceneWindow.h"

#include "engine/draw/paint.h"
#include "framework/UIManager.h"

namespace ZavUroz {
namespace {

constexpr float closeSeconds = 0.1f, openSeconds = 0.2f;
constexpr int coveredAfterMs = 200;
constexpr int firstFrames = 3;  // of a new place: they draw everything for the first time, which takes a moment

}

WINDOW(SwitchScene, "SwitchSceneWin", UILayer::LoadingWin, CacheTime::Once)

void SwitchScenePresenter::OnOpened(std::function<void()> covered, std::function<void()> uncovered) {
    view->content->click.set([] {});  // they hear each tap, so that its echo reaches nothing behind them
    if (isEarly_) return;
    uncovered_ = std::move(uncovered);
    const float screen = view->content->width;
    view->haze->visible = !covered;
    view->left->visible = view->right->visible = true;
    view->left->x = -view->left->width;
    view->right->x = screen + view->right->width;
    eng::moveTo(*view->left, {0, 0}, closeSeconds);
    eng::moveTo(*view->right, {screen, 0}, closeSeconds).onDone([covered] {
        if (covered) covered();
    });
}

void SwitchScenePresenter::Haze(bool isEarly) {
    isEarly_ = isEarly;
    view->left->visible = view->right->visible = false;
    view->content->visible = true;
}

void SwitchScenePresenter::OpenTween() { view->tasks.start(Part()); }

eng::Task<> SwitchScenePresenter::Part() {
    for (int frame = 0; frame < firstFrames; frame++) {
        eng::ins<eng::Painter>().takeTime();
        co_await eng::nextFrame();
    }
    view->haze->visible = false;
    const float screen = view->content->width;
    eng::moveTo(*view->left, {-view->left->width, 0}, openSeconds);
    eng::moveTo(*view->right, {screen + view->right->width, 0}, openSeconds).onDone([this] {
        if (uncovered_) uncovered_();
        Close();
    });
}

static void ShowHaze(bool isEarly) {
    if (auto* clouds = UIManager::Ins().ShowWindow<SwitchScenePresenter>()) clouds->Haze(isEarly);
}

void HideScene() { ShowHaze(true); }

eng::Task<> CoverScreen(const std::string& previousScene) {
    if (previousScene.empty()) co_return;
    ShowHaze(false);  // all windows of that scene are gone already
    co_await eng::delay(coveredAfterMs, eng::Clock::Real);
}

void UncoverScreen() {
    eng::ins<eng::Painter>().takeTime();
    if (auto* clouds = UIManager::Ins().GetWindow<SwitchScenePresenter>()) clouds->OpenTween();
}

}
