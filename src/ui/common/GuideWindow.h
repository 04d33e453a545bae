#pragma once

#include "framework/Window.h"
#include "meta/guide/GuideScreen.h"
#include "ui/common/ChapterInterludeWindow.h"
#include "ui/common/StoryWindow.h"

namespace ZavUroz {

class GuideView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Node> spot{this, "action_btn"};
    Tessel::Child<eng::ui::Node> speech{this, "speak_group"};
};

// A step of the tutorial: the game lies in the dark but for the part of a window that the player is to touch. When that
// part is missing, or goes away, so does the step.
class GuidePresenter : public Tessel::BasePersenter<GuideView> {
public:
    void OnOpened(const GuideConfigCfg*, eng::Answer<bool> isDone);
    void OnClosed() override;
    void OnUpdate(float) override;

private:
    eng::Task<> FindTarget();
    void LightUp();
    void Touched();
    void Done();

    const GuideConfigCfg* step_{};
    eng::Answer<bool> isDone_;
    eng::Ref<eng::ui::Node> target_;
    eng::Sub completed_;
};

// Takes all touches while the next step is on its way.
class GuideBgPresenter : public Tessel::BasePersenter<> {
public:
    void OnOpened() {}
};

// What the tutorial has of windows so far.
class GuideWindows : public MainGame::GuideScreen {
public:
    void Block() override;
    eng::Task<bool> ShowStep(const GuideConfigCfg&, std::function<void()> onTap) override;
    bool IsShown() const override { return window_ && window_->IsLoadDone(); }
    eng::Task<bool> TellStory(int story) override { return ZavUroz::TellStory(story); }
    eng::Task<bool> ShowChapter() override { return ZavUroz::ShowChapter(); }

private:
    eng::Ref<GuidePresenter> window_;
};

}
