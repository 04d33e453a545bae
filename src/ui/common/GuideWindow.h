#pragma once

#include "framework/Window.h"
#include "meta/guide/GuideScreen.h"
#include "ui/common/ChapterInterludeWindow.h"
#include "ui/common/StoryWindow.h"

namespace ZavUroz {

class GuideView : public BaseView {
public:
    Child<eng::ui::Node> dark{this, "bg"};
    Child<eng::ui::Graph> spot{this, "action_btn"};
    Child<eng::ui::Component> speech{this, "speak_group"};
    Child<eng::ui::Component> tag{this, "tagText"};
    Child<eng::ui::Node> hand{this, "hand"};
};

// A step of the tutorial: the game lies in the dark but for what the player is to touch, a hand points there, and the
// gardener says why. A touch there does what it always does. When it is missing, the next touch anywhere ends the step,
// so that nobody is ever stuck.
class GuidePresenter : public BasePersenter<GuideView> {
public:
    void OnCreated() override;
    void OnOpened(const GuideConfigCfg*, GuideAim, eng::Answer<bool> isDone);
    void OnClosed() override;
    void OnUpdate(float) override;
    std::optional<GuideScreen::Touch> Asked() const;

private:
    bool IsInWindow() const { return !step_->GuideWin.empty(); }
    bool Find();  // false: it is not there
    bool FindPart();
    bool FindOnMap();
    bool FindWay();
    void LightUp(eng::Rect);
    void Light(eng::Rect, bool isFramed);
    void Appear();
    void Lose();
    void PlaceSpeech();
    void MoveHand();
    void WatchMap();

    eng::ui::Node* Under(eng::Vec2) const;
    void Touched(eng::Vec2);
    void TouchedBeside();
    void Finish();
    void Done();

    const GuideConfigCfg* step_{};
    GuideAim aim_;
    std::optional<eng::Answer<bool>> isDone_;
    eng::Ref<eng::ui::Node> target_, pressed_;
    eng::Vec2 middle_;     // of the target
    double movedAt_{};     // it
    eng::Vec2 from_, to_;  // of the hand
    double openedAt_{}, foundAt_{};
    float missing_{};  // seconds
    bool isFound_{}, isLost_{}, isPressed_{};
    eng::Sub completed_;
};

// Takes all touches while the next step is on its way.
class GuideBgPresenter : public BasePersenter<> {
public:
    void OnCreated() override { view->opaque = true; }  // at once: a window is seen only a frame later
    void OnOpened() {}
};

class GuideWindows : public GuideScreen {
public:
    void Block() override;
    eng::Task<bool> ShowStep(const GuideConfigCfg&, GuideAim) override;
    bool IsShown() const override { return window_ && window_->IsLoadDone(); }
    eng::Task<bool> TellStory(int story) override { return ZavUroz::TellStory(story); }
    eng::Task<bool> ShowChapter() override { return ZavUroz::ShowChapter(); }
    std::optional<Touch> Asked() const override { return IsShown() ? window_->Asked() : std::nullopt; }

private:
    eng::Ref<GuidePresenter> window_;
};

}
