#include "engine/draw/draw.h"
#include "engine/draw/paint.h"

#include <cmath>

namespace eng {
BEHAVIOUR(Particles, sort, colour, glow, shown, picture, on, loop, autoPlay, duration, rate, delay, life, size, speed,
          spread, gravity, angle, tempo, burst, area, drag, sway, spin, flip, sizeOverLife, alphaOverLife)

namespace {
constexpr std::size_t mostSparks = 500;
}

void Particles::play() {
    sparks_.clear();
    time_ = emitted_ = 0;
    playing_ = true;
}

void Particles::stop() { playing_ = false; }

void Particles::onEnable() {
    if (autoPlay) play();
}

void Particles::onMotion(float dt) { time_ += dt * tempo; }

Rect Particles::bounds() const {
    const Vec3 at = object->worldAt();
    const float reach = speed * life + size + sway;
    const Vec2 half{reach + area.x / 2, reach + area.y / 2};
    return {at.x - half.x, at.y - half.y, 2 * half.x, 2 * half.y};
}

// Sends off what became due since somebody last looked, as if it had flown all the while.
void Particles::emit() const {
    const float end = loop ? time_ : std::min(time_, delay + duration);
    float from = std::exchange(emitted_, time_);
    std::erase_if(sparks_, [this](const Spark& spark) { return time_ - spark.born >= life; });
    if (!playing_ || !on || life <= 0) return;

    auto& random = ins<LookRandom>();
    const Pose pose = object->pose();
    const auto send = [&](float born) {
        if (time_ - born >= life || sparks_.size() >= mostSparks) return;
        const float way = angle + pose.turn + random.real(spread / -2, spread / 2);
        const Vec2 begin = pose.at.xy() + Vec2{area.x * pose.scale.x * random.real(-.5f, .5f),
                                               area.y * pose.scale.y * random.real(-.5f, .5f)};
        sparks_.push_back({begin, heading(way) * (speed * random.real(.6f, 1)), born, random.real(-1, 1)});
    };
    for (float start = delay; start <= end && burst > 0; start += std::max(duration, .05f)) {
        if (start >= from && time_ - start < life)
            for (int i = 0; i < burst; i++) send(start);
        if (!loop) break;
    }
    if (rate <= 0) return;
    from = std::max({from, delay, time_ - life});
    for (float born = std::ceil(from * rate) / rate; born < end; born += 1 / rate) send(born);
}

Pose Particles::poseOf(const Spark& spark, float scale) const {
    const float age = time_ - spark.born;
    const float flown = drag > 0 ? (1 - std::exp(-drag * age)) / drag : age;  // seconds at its first speed
    const float swings = sway * std::sin(age * 2.6f + spark.own * 3.1f);
    const Vec2 way = spark.speed * flown + Vec2{swings, -gravity * age * age / 2};
    Pose pose{.at = spark.from + way * scale};
    if (spin == 0 && flip == 0) pose.turn = angleOf(spark.speed);
    if (spin != 0) pose.turn = spark.own * (180 + spin * age);
    if (flip != 0) pose.scale.x = heading(spark.own * 180 + flip * age).x;
    return pose;
}

void Particles::draw(Painter& painter, const Transform& world) const {
    emit();
    if (!picture) return;
    const float scale = std::abs(object->worldScale().x);
    for (const Spark& spark : sparks_) {
        const float part = (time_ - spark.born) / life, side = size * scale * sizeOverLife.at(part);
        if (side <= 0) continue;
        Colour shown = colour;
        shown.a *= alphaOverLife.at(part);
        painter.state.transform = standing(poseOf(spark, scale), world);
        painter.picture(*picture, {side / -2, side / -2, side, side}, {shown, flash, glow});
    }
}

}
