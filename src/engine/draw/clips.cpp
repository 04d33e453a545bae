#include "engine/draw/draw.h"
#include "engine/draw/paint.h"

#include <cmath>
#include <numbers>

namespace eng {
BEHAVIOUR(Clips, clips, start, tempo)

namespace {
constexpr float circle = 2 * std::numbers::pi_v<float>;

// How far a clip has bent, lifted or turned a picture at this part of its time. Sizes are shares of the picture's own.
struct Bend {
    Vec2 shift{}, scale{1, 1};
    float turn{};
};

float overshoot(float u) {  // from 0 to 1 and a little beyond on the way
    const float back = u - 1;
    return 1 + 2.7f * back * back * back + 1.7f * back * back;
}

Bend bendOf(Motion motion, float u) {
    const float wave = std::sin(u * circle), arch = std::sin(u * circle / 2);
    switch (motion) {
    case Motion::None: return {};
    case Motion::Breathe: return {.scale = {1 - .025f * wave, 1 + .04f * wave}};
    case Motion::Bob:
        return {.shift = {0, -.07f * std::abs(wave)}, .scale = {1, 1 + .03f * std::abs(wave)}, .turn = 4 * wave};
    case Motion::Lunge:
        return {.shift = {0, -.1f * arch},
                .scale = {1 + .12f * arch, 1 + .12f * arch},
                .turn = 14 * std::sin(u * circle) * (1 - u)};
    case Motion::Shake: return {.shift = {.08f * std::sin(u * 3 * circle) * (1 - u), 0}};
    case Motion::Pop: return {.scale = Vec2{1, 1} * std::max(0.f, overshoot(u))};
    case Motion::Fall: {  // a hop, and down within a third of its time: he is seen to fall before he has faded
        const float way = std::min(1.f, u * 3), down = way * way;
        return {.shift = {0, -.3f * down - .3f * std::sin(way * circle / 2)},
                .scale = {1, 1 - .5f * down},
                .turn = 80 * down};
    }
    case Motion::Spin: return {.turn = 360 * u};
    case Motion::Open: return {.scale = {1 + .1f * arch, 1 - .2f * arch + .15f * std::sin(u * circle)}};
    }
    return {};
}
}

const Clip* Clips::find(std::string_view name) const {
    const auto found = std::ranges::find(clips, name, &Clip::name);
    return found == clips.end() ? nullptr : &*found;
}

bool Clips::has(std::string_view name) const { return find(name); }

float Clips::length(std::string_view name) const {
    const Clip* clip = find(name);
    return clip ? clip->seconds : 0;
}

void Clips::onEnable() {
    base_ = start;
    baseTempo_ = 1;
    once_.clear();
    time_ = 0;
}

void Clips::loop(std::string_view name, float tempo) {
    baseTempo_ = tempo;
    if (base_ == name) return;
    base_ = name;
    if (once_.empty()) time_ = 0;
}

void Clips::play(std::string_view name, bool hold, float tempo) {
    if (!has(name)) return;
    once_ = name;
    hold_ = hold;
    onceTempo_ = tempo;
    time_ = 0;
}

const std::string& Clips::current() const { return once_.empty() ? base_ : once_; }

void Clips::onMotion(float dt) {
    time_ += dt * tempo * (once_.empty() ? baseTempo_ : onceTempo_);
    if (once_.empty() || hold_ || time_ < length(once_)) return;
    time_ -= length(once_);
    once_.clear();
}

float Clips::part() const {
    const float seconds = length(current());
    if (seconds <= 0) return 0;
    const float times = time_ / seconds;
    return once_.empty() ? times - std::floor(times) : std::min(times, 1.f);
}

Transform Clips::pose(Vec2 size) const {
    const Clip* clip = find(current());
    if (!clip || clip->motion == Motion::None) return {};
    const Bend bend = bendOf(clip->motion, part());
    const Vec2 middle{0, clip->motion == Motion::Spin ? size.y / -2 : 0};
    return Transform::move(middle + Vec2{bend.shift.x * size.x, bend.shift.y * size.y}) * Transform::turn(bend.turn) *
           Transform::scale(bend.scale) * Transform::move(middle * -1);
}

const Picture* Clips::frame() const {
    const Clip* clip = find(current());
    if (!clip || clip->frames.empty()) return nullptr;
    const auto last = clip->frames.size() - 1;
    return clip->frames[std::min(last, static_cast<std::size_t>(part() * static_cast<float>(clip->frames.size())))]
        .get();
}

}
