#include "ui/common/GuideWindow.h"

#include "data/TableManager.h"
#include "engine/device/input.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/guide/Define.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"

#include <cmath>
#include <fmt/format.h>

namespace ZavUroz {

using eng::Rect, eng::Vec2;

WINDOW(Guide, "GuideWin", UILayer::GuideWin, CacheTime::Max)
EXAMPLE(Guide, TableManager::Ins().Row<GuideConfigCfg>(GameConfig::Guide::HeroGuideId), GuideAim{}, eng::Answer<bool>{})
WINDOW(GuideBg, "GuideBgWin", UILayer::GuideBg, CacheTime::Max)

namespace {

constexpr float patience = 2, patienceWithWindows = 5;  // seconds until something counts as missing
constexpr double beforeTaps = .2;                       // seconds; taps right after it were meant for something else

enum class Beside { Nothing, Ends, TapsToo, ReachesGame, EndsToo };  // GuideConfigCfg.ClickMaskType: a tap elsewhere

int Setting(const GuideConfigCfg& step, std::size_t place) {
    return step.ClickMaskType.size() > place ? step.ClickMaskType[place] : 0;
}

Rect PlaceOf(const eng::ui::Node& node) { return {node.x, node.y, node.width, node.height}; }

double Now() { return eng::ins<eng::Time>().realNow; }

Vec2 Finger() { return eng::ins<eng::ui::Ui>().root().fromScreen(eng::ins<eng::Input>().at); }

}

void GuidePresenter::OnCreated() {
    view->dark->click.set([this] { TouchedBeside(); });
    view->spot->click.set([this](eng::ui::Touch& touch) { Touched(touch.at); });
    view->spot->touchBegin.set([this](eng::ui::Touch& touch) {
        pressed_ = Under(touch.at);
        while (pressed_ && !pressed_->hears()) pressed_ = pressed_->parent();
        if (pressed_) pressed_->held(true);
    });
}

void GuidePresenter::OnOpened(const GuideConfigCfg* step, GuideAim aim, eng::Answer<bool> isDone) {
    UIManager::Ins().HideWindow<GuideBgPresenter>();
    step_ = step;
    aim_ = std::move(aim);
    isDone_ = std::move(isDone);
    target_ = {};
    openedAt_ = Now();
    missing_ = 0;
    isFound_ = isLost_ = isPressed_ = false;
    view->spot->visible = view->speech->visible = view->tag->visible = view->hand->visible = false;
    view->dark->alpha = 0;
    view->dark->visible = IsInWindow() || Beside(Setting(*step, 0)) != Beside::ReachesGame;
    view->spot->radius = float(step->GuideAngle);
    view->spot->touchable = IsInWindow();  // on the map, touches reach the game itself
    completed_ = eng::ins<eng::Events>().on(EventConfig::CompleteGuide, [this] { Done(); });
}

void GuidePresenter::OnClosed() {
    completed_.off();
    aim_ = {};
    if (isDone_) std::exchange(isDone_, std::nullopt)->give(false);
}

void GuidePresenter::OnUpdate(float) {
    if (!isDone_ || isLost_) return;
    const auto& input = eng::ins<eng::Input>();
    if (pressed_ && !input.held) std::exchange(pressed_, {})->held(false);
    if (input.pressed) isPressed_ = view->spot->visible && PlaceOf(*view->spot).has(Finger());
    const bool isDragged = aim_.from && input.held && isPressed_;
    // He sees the whole garden while he carries something.
    constexpr float fade = .12f;  // seconds
    const float change = eng::ins<eng::Time>().realDt / fade * (isDragged ? -1.f : 1.f);
    view->content->alpha = std::clamp(view->content->alpha + change, 0.f, 1.f);
    if (isDragged) return;

    if (!Find()) {
        if (isFound_) return aim_.from ? Done() : Close();
        if (target_) return;  // it is on its way
        const bool hasWindow = !IsInWindow() || UIManager::Ins().GetWindowWithName(step_->GuideWin);
        missing_ += eng::ins<eng::Time>().realDt / (hasWindow ? patience : patienceWithWindows);
        if (missing_ >= 1) Lose();
        return;
    }
    if (!std::exchange(isFound_, true)) Appear();
    PlaceSpeech();
    MoveHand();
    if (!IsInWindow()) WatchMap();
}

// ---- What it points at ----

bool GuidePresenter::Find() { return IsInWindow() ? FindPart() : FindOnMap(); }

// Windows fly in, and only what stands still can be pointed at. Buttons may breathe: their middle stays where it is.
bool GuidePresenter::FindPart() {
    constexpr double still = .2;   // seconds
    constexpr float breath = 100;  // units a second
    auto* window = UIManager::Ins().GetWindowWithName(step_->GuideWin);
    if (!window || !window->IsLoadDone()) {
        target_ = {};  // a kept window keeps its parts: that one is on its way no more
        return false;
    }
    if (!isFound_) target_ = window->FindPart(step_->GetGuideObjFun);
    for (const eng::ui::Node* around = target_.get(); around; around = around->parent())
        if (!around->shown()) target_ = {};
    if (!target_) return false;
    const Vec2 from = target_->toRoot(), to = target_->toRoot({target_->width, target_->height});
    const Vec2 middle = (from + to) * .5f;
    const float moved = (middle - std::exchange(middle_, middle)).length();
    if (moved > breath * eng::ins<eng::Time>().realDt) movedAt_ = Now();
    if (!isFound_ && Now() < movedAt_ + still) return false;
    LightUp({from.x, from.y, to.x - from.x, to.y - from.y});
    return true;
}

bool GuidePresenter::FindOnMap() {
    if (aim_.from) return FindWay();
    std::optional<Vec2> spot;
    if (aim_.spot)
        spot = aim_.spot();
    else if (const auto& at = step_->GuidePos; at.size() > 1)
        spot = eng::ins<eng::ui::Ui>().root().fromWorld({at[0], at[1], 0});
    else
        return true;  // a word, and nothing to touch
    if (!spot) return false;
    const Vec2 size{float(step_->GuideWidth), float(step_->GuideHeight)};
    if (size.x > 0 && size.y > 0) LightUp({spot->x - size.x / 2, spot->y - size.y / 2, size.x, size.y});
    return true;
}

// All that it can be dragged about in stays light.
bool GuidePresenter::FindWay() {
    const auto from = aim_.from(), to = aim_.to ? aim_.to() : std::nullopt;
    if (!from || !to) return false;
    from_ = *from, to_ = *to;
    const auto low = aim_.low ? aim_.low() : std::nullopt, high = aim_.high ? aim_.high() : std::nullopt;
    const auto& root = eng::ins<eng::ui::Ui>().root();
    const Vec2 begin = low.value_or(Vec2{}), end = high.value_or(Vec2{root.width, root.height});
    Light({begin.x, begin.y, end.x - begin.x, end.y - begin.y}, false);
    return true;
}

void GuidePresenter::LightUp(Rect place) {
    constexpr float rim = 10, nearlyAll = .9f;
    const auto& root = eng::ins<eng::ui::Ui>().root();
    const bool isWide = place.width > root.width * nearlyAll;  // its rim and round corners lie beside the screen
    const float left = isWide ? -view->spot->radius : std::max(place.x - rim, rim),
                right = isWide ? root.width - left : std::min(place.x + place.width, root.width - 2 * rim) + rim;
    Light({left, place.y - rim, right - left, place.height + 2 * rim}, !isWide);
    from_ = to_ = {(left + right) / 2, place.y + place.height / 2};
}

void GuidePresenter::Light(Rect place, bool isFramed) {
    auto& spot = *view->spot;
    spot.x = place.x, spot.y = place.y;
    spot.width = place.width, spot.height = place.height;
    spot.line.a = isFramed;
    spot.visible = true;
}

void GuidePresenter::Appear() {
    foundAt_ = Now();
    auto& content = *view->content;
    const auto say = [](eng::ui::Node& whole, eng::ui::Text& text, const std::string& key) {
        whole.visible = !key.empty();
        if (whole.visible) text.text = LanguageManager::Ins().GetGuideString(key);
    };
    say(*view->speech, content.get<eng::ui::Text>("speak_group/bubble/text_speak"), step_->SpeakLanguage);
    say(*view->tag, content.get<eng::ui::Text>("tagText/title"), step_->TagLanguage);
    content.settle();
    if (step_->IsMask) content.transition("Dark").play();
    content.transition("Speak").play();
    content.transition("Lit").play(-1);
}

void GuidePresenter::Lose() {
    isLost_ = true;
    view->dark->visible = true;
    eng::log(eng::Level::Error, fmt::format("Step {} of the tutorial points at {}/{}, which is not there", step_->ID,
                                            step_->GuideWin, step_->GetGuideObjFun));
}

// Above what is lit, or below it, wherever all of it can be read.
void GuidePresenter::PlaceSpeech() {
    constexpr float distance = 50, belowHand = 110, fromEdge = 30;
    const auto& root = eng::ins<eng::ui::Ui>().root();
    const Rect lit = view->spot->visible ? PlaceOf(*view->spot) : Rect{0, root.height * .4f, 0, 0};
    auto& speech = *view->speech;
    const float top = root.safeTop() + fromEdge, bottom = root.height - root.safeBottom() - fromEdge - speech.height;
    const float above = lit.y - distance - speech.height, below = lit.y + lit.height + belowHand;
    const bool wantsBelow = step_->ArrowDir == 1, isBelow = wantsBelow ? below <= bottom : above < top;
    speech.y = std::clamp(isBelow ? below : above, top, std::max(top, bottom));
    auto& tag = *view->tag;
    const float half = tag.width / 2 + fromEdge;
    tag.x = std::clamp(lit.x + lit.width / 2, half, std::max(half, root.width - half));
    tag.y = wantsBelow ? below + 40 : lit.y - tag.height - 8;  // past the hand, which comes from below
}

// It knocks at what is to be tapped, and shows the way of what is to be dragged.
void GuidePresenter::MoveHand() {
    constexpr double again = 1;    // second
    constexpr float height = 110;  // of the hand
    constexpr int noArrows = 2;    // GuideConfigCfg.ArrowDir
    const auto& spot = *view->spot;
    const bool isTapped = spot.line.a > 0 && step_->ArrowDir != noArrows;  // and that is not all of the screen
    auto& hand = *view->hand;
    const double since = Now() - foundAt_ - aim_.handAfter;
    hand.visible = spot.visible && (aim_.from || isTapped) && since >= 0;
    const float time = float(std::fmod(since, again));
    if (aim_.from) {
        const float eased = 1 - (1 - time) * (1 - time);
        hand.x = from_.x + (to_.x - from_.x) * eased;
        hand.y = from_.y + (to_.y - from_.y) * eased;
        return;
    }
    const float lowest = eng::ins<eng::ui::Ui>().root().height - height;
    hand.x = from_.x + std::min(spot.width * .3f, 110.f);
    hand.y = std::min(from_.y + std::min(spot.height * .3f, 70.f), lowest) + 14 * std::abs(std::sin(time * 6.3f));
}

// ---- What is touched ----

eng::ui::Node* GuidePresenter::Under(Vec2 at) const {
    if (!target_) return nullptr;
    auto* part = target_->hit(target_->fromRoot(at));
    return part ? part : target_.get();
}

// It is done first: what the button does may leave the scene.
void GuidePresenter::Touched(Vec2 at) {
    if (!isDone_ || !isFound_ || Now() < openedAt_ + beforeTaps) return;
    const eng::Ref<eng::ui::Node> touched = Under(at);
    const auto* step = step_;
    auto* window = UIManager::Ins().GetWindowWithName(step->GuideWin);
    Finish();
    if (window && !step->GuideCallback.empty())
        window->Perform(step->GuideCallback);
    else if (touched)
        touched->fireClick();
}

void GuidePresenter::WatchMap() {
    if (aim_.from || !eng::ins<eng::Input>().released || !std::exchange(isPressed_, false)) return;
    if (!PlaceOf(*view->spot).has(Finger()) || Now() < openedAt_ + beforeTaps) return;
    if (const auto tapped = aim_.tapped) tapped();
    Finish();
}

void GuidePresenter::TouchedBeside() {
    if (!isDone_) return;
    if (isLost_) return Done();
    if (step_->ClickMaskType.size() < 2)
        eng::log(eng::Level::Error,
                 fmt::format("检查guideconfig id:{}的ClickMaskType (what does a tap beside it do?)", step_->ID));
    if (Now() < openedAt_ + GameConfig::Guide::Delay) return;
    switch (Beside(Setting(*step_, 0))) {
    case Beside::Nothing: return SoundManager::Ins().PlayEft(SoundNameDefine::ClickOnOpenSpace);
    case Beside::Ends:
    case Beside::EndsToo: return Finish();
    case Beside::TapsToo:
        if (const auto tapped = aim_.tapped) tapped(), Finish();
        return;
    case Beside::ReachesGame: return;
    }
}

void GuidePresenter::Finish() {
    const bool isClosed = Setting(*step_, 1) == 0;  // else the game says when it is done
    if (isClosed) Done();
}

void GuidePresenter::Done() {
    if (!isDone_) return;
    const auto isDone = std::exchange(isDone_, std::nullopt);
    Close();  // first: the answer may open this window for the next step
    isDone->give(true);
}

std::optional<GuideScreen::Touch> GuidePresenter::Asked() const {
    if (!isDone_ || !isFound_ || Now() < openedAt_ + beforeTaps) return {};
    return GuideScreen::Touch{from_, to_};
}

void GuideWindows::Block() { UIManager::Ins().ShowWindow<GuideBgPresenter>(); }

eng::Task<bool> GuideWindows::ShowStep(const GuideConfigCfg& step, GuideAim aim) {
    const eng::Answer<bool> isDone;
    window_ = UIManager::Ins().ShowWindow<GuidePresenter>(&step, std::move(aim), isDone);
    co_return window_&& co_await isDone.get();
}

}
