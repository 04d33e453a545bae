#include "meta/common/InputController.h"

#include "engine/device/input.h"
#include "engine/events.h"
#include "engine/time.h"

#include <cmath>

namespace ZavUroz {
namespace {

constexpr float dragPixels = 3;        // more than this in one frame is a drag
constexpr float longPressTime = 0.3f;  // seconds

template <class M> void Send(const eng::Event<M>& event, const std::type_identity_t<M>& message) {
    eng::ins<eng::Events>().send(event, message);
}

}

void InputController::Update() {
    const auto& input = eng::ins<eng::Input>();
    if (input.touches.size() >= 2) return Pinch();
    fingerDistance_ = 0;

    if (input.pressed) {
        type_ = InputType::MouseDown;
        heldFor_ = 0;
        speed_ = {};
        before_ = input.at;
        Send(EventConfig::DownEvent, {World(input.at)});
    }
    if (input.released) Release();
    if (type_ == InputType::MouseDown || type_ == InputType::MouseMove || type_ == InputType::LongPress) Hold();
    Drift();
    if (input.wheel != 0) Send(EventConfig::ScaleEvent, {input.wheel * 10});
}

void InputController::Pinch() {
    const auto& touches = eng::ins<eng::Input>().touches;
    type_ = InputType::TwoScale;
    eng::ins<eng::Events>().send(EventConfig::MultFingers);
    if (touches.size() > 2) {
        fingerDistance_ = 0;
        return;
    }
    if (!touches[0].moved && !touches[1].moved) return;
    const float distance = (touches[0].at - touches[1].at).length();
    const float spread = fingerDistance_ > 0 ? distance - fingerDistance_ : 0;
    fingerDistance_ = distance;
    if (spread != 0) Send(EventConfig::ScaleEvent, {spread * 0.1f});
}

void InputController::Release() {
    auto state = OnNone;
    if (type_ == InputType::MouseDown || heldFor_ <= eng::ins<eng::Time>().realDt)
        state = OnDownUp;
    else if (type_ == InputType::MouseMove)
        state = OnMoveUp;
    else if (type_ == InputType::LongPress)
        state = OnLongUp;
    type_ = InputType::None;
    heldFor_ = 0;
    Send(EventConfig::UpEvent, {World(eng::ins<eng::Input>().at), state});
}

void InputController::Hold() {
    const float dt = eng::ins<eng::Time>().realDt;
    const auto at = eng::ins<eng::Input>().at;
    heldFor_ += dt;
    if ((at - before_).length() > dragPixels) {
        type_ = InputType::MouseMove;
        const auto from = World(before_), to = World(at);
        if (dt > 0) speed_ = (to - from) * (1 / dt);
        Send(EventConfig::MoveEvent, {from, to});
    } else if (type_ != InputType::MouseMove && heldFor_ >= longPressTime) {
        type_ = InputType::LongPress;
        Send(EventConfig::LongPressEvent, {World(before_)});
    }
    before_ = at;
}

// After a drag the world goes on for a while, ever slower.
void InputController::Drift() {
    const float dt = eng::ins<eng::Time>().realDt;
    if (!eng::ins<eng::Input>().held) speed_ = speed_ * std::pow(0.1f, dt);
    if (type_ != InputType::None) return;
    if (speed_.length() < 1)
        speed_ = {};
    else
        Send(EventConfig::MoveUpInertance, {speed_ * -dt});
}

}
