#include "ui/common/GuideWindow.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/guide/Define.h"
#include "meta/settings/LanguageManager.h"

#include <fmt/format.h>

namespace ZavUroz {

using Tessel::CacheTime, Tessel::UILayer, Tessel::UIManager;

WINDOW(Guide, "GuideWin", UILayer::GuideWin, CacheTime::Max)
EXAMPLE(Guide, &Tessel::TableManager::Ins().Rows<GuideConfigCfg>().at(0), eng::Answer<bool>{})
WINDOW(GuideBg, "GuideBgWin", UILayer::GuideBg, CacheTime::Max)

void GuidePresenter::OnOpened(const GuideConfigCfg* step, eng::Answer<bool> isDone) {
    UIManager::Ins().HideWindow<GuideBgPresenter>();
    step_ = step;
    isDone_ = isDone;
    target_ = {};
    view->spot->visible = view->speech->visible = false;
    OnTap(*view->spot, [this] { Touched(); });
    completed_ = eng::ins<eng::Events>().on(EventConfig::CompleteGuide, [this] { Done(); });
    view->tasks.start(FindTarget());
}

void GuidePresenter::OnClosed() {
    completed_.off();
    isDone_.give(false);
}

eng::Task<> GuidePresenter::FindTarget() {
    constexpr double patience = 5;  // seconds for its window to open
    const double late = eng::ins<eng::Time>().realNow + patience;
    Tessel::IUIPresenter* window{};
    co_await eng::until([&] {
        window = UIManager::Ins().GetWindowWithName(step_->GuideWin);
        const bool isStill = window && window->IsLoadDone() && !window->View().content->transition("Open").playing();
        return isStill || eng::ins<eng::Time>().realNow > late;
    });
    if (window) target_ = window->FindPart(step_->GetGuideObjFun);
    if (target_) co_return LightUp();
    eng::log(eng::Level::Error, fmt::format("Step {} of the tutorial points at {}/{}, which is not there", step_->ID,
                                            step_->GuideWin, step_->GetGuideObjFun));
    Close();
}

void GuidePresenter::LightUp() {
    view->spot->visible = view->speech->visible = true;
    view->content->set("speak_group/bubble/text_speak",
                       MainGame::LanguageManager::Ins().GetGuideString(step_->SpeakLanguage));
    view->content->settle();
    view->content->transition("Lit").play(-1);
}

void GuidePresenter::OnUpdate(float) {
    if (!view->spot->visible) return;
    if (!target_ || !UIManager::Ins().GetWindowWithName(step_->GuideWin)) return Close();

    constexpr float rim = 10, distance = 60;
    const eng::Vec2 from = target_->toRoot(), to = target_->toRoot({target_->width, target_->height});
    view->spot->x = from.x - rim;
    view->spot->y = from.y - rim;
    view->spot->width = to.x - from.x + 2 * rim;
    view->spot->height = to.y - from.y + 2 * rim;
    const bool isBelow = step_->ArrowDir == 1;
    view->speech->y = isBelow ? to.y + distance : from.y - distance - view->speech->height;
}

// It is done first: what the button does may leave the scene.
void GuidePresenter::Touched() {
    const auto target = target_;
    auto* window = UIManager::Ins().GetWindowWithName(step_->GuideWin);
    Done();
    if (window && !step_->GuideCallback.empty())
        window->Perform(step_->GuideCallback);
    else if (target)
        target->fireClick();
}

void GuidePresenter::Done() {
    const auto isDone = std::exchange(isDone_, {});
    Close();  // first: the answer may open this window for the next step
    isDone.give(true);
}

void GuideWindows::Block() { UIManager::Ins().ShowWindow<GuideBgPresenter>(); }

// Steps on the map have no window yet.
eng::Task<bool> GuideWindows::ShowStep(const GuideConfigCfg& step, std::function<void()>) {
    const eng::Answer<bool> isDone;
    window_ = step.GuideWin.empty() ? nullptr : UIManager::Ins().ShowWindow<GuidePresenter>(&step, isDone);
    if (window_) co_return co_await isDone.get();
    UIManager::Ins().HideWindow<GuideBgPresenter>();
    co_return false;
}

}
