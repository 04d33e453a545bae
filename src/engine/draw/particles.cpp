#include "engine/draw/draw.h"
#include "engine/draw/paint.h"

#include <cmath>

namespace eng {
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
    const float reach = speed * life + size;
    return {at.x - reach, at.y - reach, 2 * reach, 2 * reach};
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
        sparks_.push_back({pose.at.xy(), heading(way) * (speed * random.real(.6f, 1)), born});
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

void Particles::draw(Painter& painter, const Transform& world) const {
    emit();
    if (!picture) return;
    const float scale = std::abs(object->worldScale().x);
    for (const Spark& spark : sparks_) {
        const float age = time_ - spark.born, side = size * scale * sizeOverLife.at(age / life);
        if (side <= 0) continue;
        const Vec2 at = spark.from + spark.speed * (age * scale) + Vec2{0, -gravity * age * age / 2};
        painter.state.transform = standing({at, {1, 1}, angleOf(spark.speed)}, world);
        painter.picture(*picture, {side / -2, side / -2, side, side}, {colour, flash, glow});
    }
}

}
