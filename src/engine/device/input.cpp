#include "engine/device/input.h"

namespace eng {

void Input::press(Vec2 p) { finger(Finger::Down, 0, p); }
void Input::move(Vec2 p) { finger(Finger::Move, 0, p); }
void Input::release() {
    for (int id : {0, 1, 2}) finger(Finger::Up, id, events_.empty() ? at : events_.back().at);
}

void Input::pinch(Vec2 a, Vec2 b) {
    finger(Finger::Down, 1, a);
    finger(Finger::Down, 2, b);
}

void Input::turnWheel(float by) { turned_ += by; }
void Input::type(std::string_view text) { written_ += text; }
void Input::finger(Finger what, int id, Vec2 p) { events_.push_back({what, id, p}); }

void Input::key(std::string_view name, bool down) {
    if (down)
        keysDown_.emplace_back(name);
    else
        std::erase(keysHeld_, name);
}

bool Input::keyPressed(std::string_view name) const { return std::ranges::count(keysPressed_, name) > 0; }
bool Input::keyHeld(std::string_view name) const { return std::ranges::count(keysHeld_, name) > 0; }
void Input::showKeyboard(bool shown) { writing_ = shown; }

void Input::readInput() {
    const bool isIdle = events_.empty() && touches.empty() && turned_ == 0 && written_.empty() && keysDown_.empty();
    rest = isIdle ? rest + ins<Time>().realDt : 0;
    pressed = released = false;
    for (TouchPoint& touch : touches) touch.moved = false;
    while (!events_.empty() && take(events_.front())) events_.pop_front();

    wheel = std::exchange(turned_, 0.f);
    typed = std::exchange(written_, {});
    keysPressed_ = std::exchange(keysDown_, {});
    for (const std::string& name : keysPressed_)
        if (!keyHeld(name)) keysHeld_.push_back(name);
}

bool Input::take(const Event& event) {
    const auto touch = std::ranges::find(touches, event.id, &TouchPoint::id);
    const bool down = touch != touches.end();
    // A quick drag begins where the finger came down and ends where it left, not where the mouse has got to since.
    const bool points = event.id == first_ || (event.id == 0 && touches.empty());
    if (points && (pressed || released) && !(event.at == at)) return false;
    if (event.what == Finger::Up) {
        if (!down) return true;
        touches.erase(touch);
        if (event.id == first_) {
            at = event.at;
            held = false;
            released = true;
            first_ = -1;
            waits_ = true;
        }
        if (touches.empty()) waits_ = false;
        return true;
    }
    if (down) {
        touch->moved |= !(touch->at == event.at);
        touch->at = event.at;
    } else if (event.what == Finger::Down) {
        const bool leads = first_ < 0 && !waits_;
        if (leads && (pressed || released)) return false;  // it would hide the click or the drag before it
        touches.push_back({event.id, event.at, false});
        if (leads) {
            first_ = event.id;
            pressed = held = true;
        }
    }
    // A mouse also points while its button is up.
    if (event.id == first_ || (event.id == 0 && touches.empty())) at = event.at;
    return true;
}

}
