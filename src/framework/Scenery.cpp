#include "framework/Scenery.h"

#include "engine/device/device.h"

#include <cmath>
#include <numbers>

namespace Tessel {
BEHAVIOUR(FPSTool, IsShow)
BEHAVIOUR(FadeIn, wait, seconds, alpha)
BEHAVIOUR(Gaze, mood)
BEHAVIOUR(KeepWidth, width)
BEHAVIOUR(Row, of, count, step)
BEHAVIOUR(Distant, share)
BEHAVIOUR(Drift, speed, reach)
BEHAVIOUR(Flutter, reach, seconds)

void KeepWidth::onStart() {
    half_ = object->get<eng::Camera>()->half;
    onLateUpdate(0);
}

void KeepWidth::onLateUpdate(float) {
    const eng::Int2 screen = eng::ins<eng::Device>().screen;
    if (screen.x <= 0) return;
    object->get<eng::Camera>()->apart = std::max(1.f, width / 2 * float(screen.y) / float(screen.x) / half_);
}

void Edges::onLateUpdate(float) {
    constexpr float phone = 5.4f, field = 4;  // from the middle to either side
    const auto* camera = eng::ins<eng::Scene>().camera();
    if (!camera) return;
    const float apart = std::max(0.f, camera->view().width / 2 - phone);
    if (apart == apart_) return;
    for (auto* thing : object->children())
        if (std::abs(thing->at.x) > field) thing->at.x += std::copysign(apart - apart_, thing->at.x);
    apart_ = apart;
}

void Row::onStart() {
    for (int i = 0; i < count; i++)
        eng::ins<eng::Scene>().spawn(of, object).at.x = (float(i) - float(count - 1) / 2) * step;
}

void Distant::onLateUpdate(float) {
    if (const auto* camera = eng::ins<eng::Scene>().camera()) object->at.x = camera->object->at.x * share;
}

void Drift::onStart() { at_ = object->at.x; }

void Drift::onMotion(float dt) {
    constexpr float step = .01f;  // about a pixel: in between there is nothing new to draw
    at_ += speed * dt;
    if (std::abs(at_) > reach) at_ = std::copysign(reach, -speed);
    object->at.x = std::round(at_ / step) * step;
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

void Gaze::onStart() {
    const auto& picture = object->get<eng::Sprite>()->picture;
    if (!picture) return setEnabled(false);  // a table has lost whose face this is
    name_ = picture->name;
    untilBlink_ = eng::ins<eng::LookRandom>().real(1, 5);
}

void Gaze::onMotion(float dt) {
    constexpr float blink = .13f;  // seconds
    auto& chance = eng::ins<eng::LookRandom>();
    untilBlink_ -= dt, untilLook_ -= dt;
    if (untilBlink_ < -blink) untilBlink_ = chance.real(3, 5);
    if (at) {
        const eng::Vec2 way = *at - object->worldAt().xy();
        look_ = std::abs(way.x) > std::abs(way.y) ? (way.x < 0 ? 'l' : 'r') : (way.y < 0 ? 'd' : 'u');
    } else if (untilLook_ < 0) {
        untilLook_ = chance.real(1.5f, 4);
        look_ = "lrud    "[chance.number(0, 8)];
    }
    const char traits[]{untilBlink_ < 0 ? 'b' : look_, 0};
    Wear(traits[0] == ' ' || !traits[0] ? "" : traits);
}

void Gaze::Wear(std::string_view look) {
    const std::string wanted = name_ + "@" + mood + std::string(look);
    if (worn_ == wanted) return;
    worn_ = wanted;
    object->get<eng::Sprite>()->picture = eng::load<eng::Picture>(wanted);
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
