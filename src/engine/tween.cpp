#include "engine/tween.h"

#include "engine/ui/node.h"

#include <cmath>

namespace eng {
struct Tween::Run {
    Ref<Tracked> owner;
    Tweens::Apply apply;
    Clock clock;
    float seconds;
    std::function<void()> onStep{}, onDone{};
    Ease ease{Ease::QuadOut};
    std::optional<Curve> curve{};
    float wait{}, time{};
    int times{1};
    bool back{}, snapped{}, ended{};
    Waiters waiters{};

    Run(Tracked& owner, Clock clock, float seconds, Tweens::Apply apply)
        : owner(owner), apply(std::move(apply)), clock(clock), seconds(std::max(seconds, 0.f)) {
        App::count(1);
    }
    Run(const Run&) = delete;
    ~Run() { App::count(-1); }

    bool running() const { return !ended && owner; }

    // Shows the value after so many runs.
    void show(double runs, bool last) {
        double run = last ? std::max(times, 1) - 1 : std::floor(runs);
        float part = last ? 1.f : float(runs - run);
        if (back && std::int64_t(run) % 2) part = 1 - part;
        apply(curve ? curve->at(part) : eng::ease(ease, part), snapped);
        if (onStep && running()) onStep();
    }

    void end(bool done) {
        if (ended) return;
        ended = true;
        if (done && owner && onDone) guarded(onDone);
        waiters.resume();
    }

    void step(float dt) {
        time += dt;
        if (dt <= 0 || time < wait) return;
        double runs = seconds > 0 ? double(time - wait) / seconds : std::max(times, 0);
        bool last = times >= 0 && runs >= times;
        guarded([&] { show(runs, last); });
        if (last) end(true);
    }
};

Tween& Tween::ease(Ease ease) {
    if (auto run = run_.lock()) run->ease = ease, run->curve.reset();
    return *this;
}
Tween& Tween::ease(Curve curve) {
    if (auto run = run_.lock()) run->curve = std::move(curve);
    return *this;
}
Tween& Tween::after(float seconds) {
    if (auto run = run_.lock()) run->wait = seconds;
    return *this;
}
Tween& Tween::clock(Clock clock) {
    if (auto run = run_.lock()) run->clock = clock;
    return *this;
}
Tween& Tween::repeat(int times, bool back) {
    if (auto run = run_.lock()) run->times = times, run->back = back;
    return *this;
}
Tween& Tween::snap() {
    if (auto run = run_.lock()) run->snapped = true;
    return *this;
}
Tween& Tween::onStep(std::function<void()> call) {
    if (auto run = run_.lock()) run->onStep = std::move(call);
    return *this;
}
Tween& Tween::onDone(std::function<void()> call) {
    if (auto run = run_.lock()) run->onDone = std::move(call);
    return *this;
}

void Tween::stop(bool toEnd) {
    auto run = run_.lock();
    if (!run || !run->running()) return;
    if (toEnd) guarded([&] { run->show(0, true); });
    run->end(toEnd);
}

bool Tween::running() const {
    auto run = run_.lock();
    return run && run->running();
}

Wait Tween::finished() {
    auto run = run_.lock();
    return run && run->running() ? run->waiters.wait() : Wait();
}

Tween Tweens::start(Tracked& owner, Clock clock, float seconds, Apply apply) {
    runs_.push_back(std::make_shared<Tween::Run>(owner, clock, seconds, std::move(apply)));
    Tween tween;
    tween.run_ = runs_.back();
    return tween;
}

void Tweens::motion(float game, float real) {
    for (std::size_t i = 0, count = runs_.size(); i < count; i++) {
        auto run = runs_[i];
        if (run->running())
            run->step(run->clock == Clock::Game ? game : real);
        else
            run->end(false);
    }
    std::erase_if(runs_, [](const auto& run) { return run->ended; });
}

void Tweens::stop(const std::function<bool(const Tracked&)>& which) {
    for (std::size_t i = 0, count = runs_.size(); i < count; i++) {
        if (!runs_[i]->running() || !which(*runs_[i]->owner)) continue;
        const auto run = runs_[i];  // who waits for its end may begin others
        run->end(false);
    }
}

namespace {
float mixed(float from, float to, float part, bool snapped) {
    float value = from + (to - from) * part;
    return snapped ? std::round(value) : value;
}
Vec2 mixed(Vec2 from, Vec2 to, float part, bool snapped) {
    return {mixed(from.x, to.x, part, snapped), mixed(from.y, to.y, part, snapped)};
}
Vec3 mixed(Vec3 from, Vec3 to, float part, bool snapped) {
    return {mixed(from.xy(), to.xy(), part, snapped), mixed(from.z, to.z, part, snapped)};
}

Clock clockOf(const Object&) { return Clock::Game; }
Clock clockOf(const ui::Node&) { return Clock::Real; }

// The movement runs from what the value is when it begins, not when it was asked for.
template <class Owner, class T, class Get, class Set> Tween run(Owner& it, float seconds, T to, Get get, Set set) {
    auto apply = [=, &it, from = std::optional<T>()](float part, bool snapped) mutable {
        if (!from) from = get(it);
        set(it, mixed(*from, to, part, snapped));
    };
    return ins<Tweens>().start(it, clockOf(it), seconds, std::move(apply));
}
template <class Owner> Tween turn(Owner& it, float degrees, float seconds) {
    auto apply = [&it, degrees, from = std::optional<float>()](float part, bool snapped) mutable {
        if (!from) from = it.turn;
        it.turn = mixed(*from, *from + degrees, part, snapped);
    };
    return ins<Tweens>().start(it, clockOf(it), seconds, std::move(apply));
}

Tweens::Apply plain(std::function<void(float)> step) {
    return [step = std::move(step)](float part, bool snapped) { step(snapped ? std::round(part) : part); };
}
}

Tween tween(Tracked& owner, float seconds, std::function<void(float part)> step) {
    return ins<Tweens>().start(owner, Clock::Game, seconds, plain(std::move(step)));
}
Tween tween(ui::Node& owner, float seconds, std::function<void(float part)> step) {
    return ins<Tweens>().start(owner, Clock::Real, seconds, plain(std::move(step)));
}

Tween moveTo(Object& it, Vec3 world, float seconds) {
    return run(it, seconds, world, std::mem_fn(&Object::worldAt), std::mem_fn(&Object::setWorldAt));
}
Tween moveLocal(Object& it, Vec3 to, float seconds) {
    return run(
        it, seconds, to, [](Object& it) { return it.at; }, [](Object& it, Vec3 at) { it.at = at; });
}
Tween scaleTo(Object& it, Vec2 to, float seconds) {
    return run(
        it, seconds, to, [](Object& it) { return it.scale; }, [](Object& it, Vec2 scale) { it.scale = scale; });
}
Tween turnBy(Object& it, float degrees, float seconds) { return turn(it, degrees, seconds); }

Tween moveTo(ui::Node& it, Vec2 to, float seconds) {
    return run(
        it, seconds, to,
        [](ui::Node& it) {
            return Vec2{it.x, it.y};
        },
        [](ui::Node& it, Vec2 at) { it.x = at.x, it.y = at.y; });
}
Tween scaleTo(ui::Node& it, Vec2 to, float seconds) {
    return run(
        it, seconds, to,
        [](ui::Node& it) {
            return Vec2{it.scaleX, it.scaleY};
        },
        [](ui::Node& it, Vec2 scale) { it.scaleX = scale.x, it.scaleY = scale.y; });
}
Tween turnBy(ui::Node& it, float degrees, float seconds) { return turn(it, degrees, seconds); }

void stopTweens(Tracked& owner) {
    auto* top = dynamic_cast<Object*>(&owner);
    ins<Tweens>().stop([&](const Tracked& each) {
        if (&each == &owner) return true;
        if (!top) return false;
        auto* behaviour = dynamic_cast<const Behaviour*>(&each);
        const Object* object = behaviour ? behaviour->object : dynamic_cast<const Object*>(&each);
        for (; object; object = object->parent())
            if (object == top) return true;
        return false;
    });
}
}
