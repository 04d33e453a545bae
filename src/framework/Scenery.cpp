#include "framework/Scenery.h"

#include "engine/device/device.h"

#include <cmath>
#include <numbers>

namespace Tessel {

void KeepWidth::onStart() {
    half_ = object->get<eng::Camera>()->half;
    onLateUpdate(0);
}

void KeepWidth::onLateUpdate(float) {
    const eng::Int2 screen = eng::ins<eng::Device>().screen;
    if (screen.x <= 0) return;
    object->get<eng::Camera>()->apart = std::max(1.f, width / 2 * float(screen.y) / float(screen.x) / half_);
}

void Row::onStart() {
    for (int i = 0; i < count; i++)
        eng::ins<eng::Scene>().spawn(of, object).at.x = (float(i) - float(count - 1) / 2) * step;
}

void Drift::onMotion(float dt) {
    object->at.x += speed * dt;
    if (std::abs(object->at.x) > reach) object->at.x = std::copysign(reach, -speed);
}

void Flutter::onStart() {
    home_ = object->at.xy();
    round_ = eng::ins<eng::LookRandom>().real(0, 1);
}

void Flutter::onMotion(float dt) {
    round_ += dt / seconds;
    const float angle = round_ * 2 * std::numbers::pi_v<float>;
    const float x = home_.x + reach.x * std::sin(angle);
    const float y = home_.y + reach.y * std::sin(2 * angle) + .15f * std::sin(23 * angle);
    object->scale.x = std::copysign(object->scale.x, object->at.x - x);  // it looks where it flies
    object->at.x = x, object->at.y = y;
}

void FPSTool::onUpdate(float) {
    auto& label = *object->get<eng::Label>();
    label.shown = IsShow;
    frames_++;
    const double now = eng::ins<eng::Time>().realNow;
    if (now - since_ < 1) return;
    label.text = std::to_string(frames_);
    frames_ = 0;
    since_ = now;
}

}
