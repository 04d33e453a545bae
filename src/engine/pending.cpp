// Plain bodies for modules that are still being built. Each gives way to the real one by itself, because it is weak;
// this file goes when the last one stands.
#include "engine/audio.h"
#include "engine/input.h"
#include "engine/ui.h"

#define PENDING __attribute__((weak))

namespace eng {
namespace {
struct Running {
    Ref<Tracked> owner;
    float seconds{}, now{};
    std::function<void(float)> show;
    bool endless{};
};
struct PendingMotion : EngineModule {
    std::vector<std::shared_ptr<Running>> running;
    void motion(float, float real) override {
        for (auto& one : std::vector(running)) {
            if (!one->owner) continue;
            one->now += real;
            const float part = std::min(one->now / one->seconds, 1.f);
            if (part >= 1 && !one->endless) one->owner = {};
            one->show(part);
        }
        std::erase_if(running, [](auto& one) { return !one->owner; });
        auto& input = ins<Input>();
        input.pressed = input.released = false;
    }
};
}
void makePending() {
    make<Input>();
    make<PendingMotion>();
}

PENDING float ease(Ease, float part, float, float) { return part; }
PENDING Tween& Tween::clock(Clock) { return *this; }
PENDING Tween& Tween::repeat(int times, bool) {
    ins<PendingMotion>().running.back()->endless = times < 0;
    return *this;
}
PENDING void Tween::stop(bool) {}
PENDING Tween tween(Tracked& owner, float seconds, std::function<void(float)> show) {
    ins<PendingMotion>().running.push_back(
        std::make_shared<Running>(Running{&owner, seconds, 0, std::move(show), false}));
    return {};
}
PENDING void stopTweens(Tracked&) {}
PENDING int Audio::play(Channel, std::string_view, bool, float) { return 0; }
PENDING Vec2 Camera::toScreen(Vec3) const { return {}; }
PENDING Vec3 Camera::toWorld(Vec2) const { return {}; }

PENDING void Input::press(Vec2 p) {
    at = p;
    pressed = held = true;
}
PENDING void Input::move(Vec2 p) { at = p; }
PENDING void Input::release() {
    released = true;
    held = false;
}

namespace ui {
PENDING bool Scroll::read(std::string_view, std::string_view) { return true; }
PENDING void Scroll::reset() {}
PENDING void Scroll::arrange(Axis) {}
PENDING void Scroll::pressed(Touch&) {}
PENDING bool Scroll::takesDrag(Vec2) { return false; }
PENDING void Scroll::dragged(Vec2) {}
PENDING void Scroll::dropped() {}
PENDING bool Scroll::wheel(float) { return false; }
}
}
