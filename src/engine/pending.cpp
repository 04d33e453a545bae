// Plain bodies for modules that are still being built. Each gives way to the real one by itself, because it is weak;
// this file goes when the last one stands.
#include "engine/audio.h"
#include "engine/input.h"
#include "engine/ui.h"

#define PENDING __attribute__((weak))

namespace eng {
namespace {
struct PendingMotion : EngineModule {
    void motion(float, float) override {
        auto& input = ins<Input>();
        input.pressed = input.released = false;
    }
};
}
void makePending() {
    make<Input>();
    make<PendingMotion>();
}

PENDING int Audio::play(Channel, std::string_view, bool, float) { return 0; }

PENDING void Input::press(Vec2 p) {
    at = p;
    pressed = held = true;
}
PENDING void Input::move(Vec2 p) { at = p; }
PENDING void Input::release() {
    released = true;
    held = false;
}

PENDING void Input::type(std::string_view) {}
PENDING void Input::showKeyboard(bool) {}
PENDING bool Input::keyPressed(std::string_view) const { return false; }
}
