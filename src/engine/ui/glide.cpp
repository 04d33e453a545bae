#include "engine/ui/glide.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace eng::ui {
constexpr float kSlowing = 2.4f;     // share of the speed that a free glide loses in a second
constexpr float kStiffness = 15;     // of the springs, per second; at home after about a third of a second
constexpr float kResistance = .55f;  // of the content against being pulled over its ends
constexpr float kMemory = .025f;     // seconds over which the finger's speed is taken
constexpr float kFarthest = 4;       // views that a smooth move passes; it leaves out what lies before
constexpr float kSlowest = 12;       // units a second; below it a glide is over
constexpr float kNear = 25;          // units; what a finger meets there is still below it when the glide is over

// Beyond an end the content follows ever less, and never leaves the view.
static float resisted(float over, float view) {
    return view > 0 ? view * (1 - 1 / (over * kResistance / view + 1)) : 0;
}
static float unresisted(float shown, float view) {
    return shown < view ? (1 / (1 - shown / view) - 1) * view / kResistance : view * 100;
}

float Glide::inside(float place) const { return std::clamp(place, 0.f, end); }

void Glide::hold() {
    state_ = Held;
    speed_ = pulled_ = 0;
    float over = at - inside(at);
    hand_ = inside(at) + std::copysign(unresisted(std::abs(over), view), over);
}

void Glide::pull(float by) {
    if (state_ != Held) return;
    hand_ += by;
    float over = hand_ - inside(hand_), before = at;
    at = inside(hand_) + std::copysign(resisted(std::abs(over), view), over);
    pulled_ += at - before;
}

float Glide::landing() const { return inside(at + speed_ / kSlowing); }

void Glide::letGo() {
    if (state_ != Held) return;
    if (at != inside(at)) return spring(inside(at));
    state_ = std::abs(speed_) > kSlowest ? Free : Resting;
    slowing_ = kSlowing;
}

void Glide::letGo(float target) {
    target = inside(target);
    // A glide whose slowing is bent a little ends on the target without a second pull; anything else needs the spring.
    float slowing = target == at ? 0 : speed_ / (target - at);
    if (slowing < kSlowing / 2 || slowing > kSlowing * 2.5f) return spring(target);
    state_ = Free;
    slowing_ = slowing;
}

void Glide::moveTo(float target) {
    target = inside(target);
    at = std::clamp(at, target - kFarthest * view, target + kFarthest * view);
    // No faster than the spring takes without swinging over.
    float most = kStiffness * std::abs(target - at);
    speed_ = state_ == Resting ? 0 : std::clamp(speed_, -most, most);
    spring(target);
}

void Glide::spring(float target) {
    state_ = Sprung;
    target_ = target;
}

void Glide::put(float target) {
    state_ = Resting;
    speed_ = 0;
    at = inside(target);
}

void Glide::resize(float newView, float newContent) {
    view = newView;
    float before = std::exchange(end, std::max(0.f, newContent - newView));
    if (state_ == Resting || end < before) hand_ = at = inside(at);
    if (state_ == Sprung) target_ = inside(target_);
}

float Glide::target() const {
    if (state_ == Sprung) return target_;
    return state_ == Free ? inside(at + speed_ / slowing_) : at;
}

bool Glide::isThere() const { return std::abs(target() - at) < kNear; }

bool Glide::step(float seconds) {
    if (seconds <= 0 || state_ == Resting) return false;
    float before = at;
    if (state_ == Held) {
        speed_ += (pulled_ / seconds - speed_) * (1 - std::exp(-seconds / kMemory));
        return std::exchange(pulled_, 0.f) != 0;
    }
    if (state_ == Free) {
        float left = std::exp(-slowing_ * seconds);
        at += speed_ * (1 - left) / slowing_;
        speed_ *= left;
        if (at != inside(at))
            spring(inside(at));
        else if (std::abs(speed_) < kSlowest) {
            at = inside(at + speed_ / slowing_);
            state_ = Resting;
        }
        return at != before;
    }
    // A critically damped spring in its exact form: the same way at any frame rate.
    float from = at - target_, rise = speed_ + kStiffness * from, left = std::exp(-kStiffness * seconds);
    at = target_ + (from + rise * seconds) * left;
    speed_ = (speed_ - kStiffness * rise * seconds) * left;
    if (std::abs(at - target_) < .5f && std::abs(speed_) < kSlowest) put(target_);
    return at != before;
}
}
