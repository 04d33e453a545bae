#include "engine/wait.h"

#include "engine/app.h"

namespace eng {
// Sums of frame times miss a round delay by less than this.
constexpr double roundingSeconds = 1e-4;

void Link::leave() {
    before->after = after;
    after->before = before;
    before = after = this;
}

void Link::enter(Link& ring) {
    leave();
    before = ring.before;
    after = &ring;
    before->after = ring.before = this;
}

void Link::takeAll(Link& ring) {
    if (ring.alone()) return;
    ring.after->before = before;
    before->after = ring.after;
    ring.before->after = this;
    before = ring.before;
    ring.before = ring.after = &ring;
}

Routine::Routine() { App::count(1); }
Routine::~Routine() { App::count(-1); }

void Routine::begin(Link& scope, std::coroutine_handle<> self) {
    enter(scope);
    self_ = self;
    resume(self);
}

void Routine::resume(std::coroutine_handle<> innermost) {
    running_ = true;
    innermost.resume();
    running_ = false;
    if (cancelled_ || self_.done()) end();
}

void Routine::cancel() {
    leave();
    if (running_)
        cancelled_ = true;
    else
        end();
}

void Routine::end() {
    leave();
    if (failure) logFailure(failure);
    self_.destroy();
}

Wait nextFrame() { return Wait(Wait::Kind::Frame); }

Wait delay(int ms, Clock clock) {
    if (ms < 1) return Wait();
    return Wait(clock == Clock::Game ? Wait::Kind::Game : Wait::Kind::Real, ms);
}

Wait until(std::function<bool()> holds) { return Wait(std::move(holds)); }

Wait::~Wait() {
    if (place_) App::current().waits().heapOf(*this).remove(*this);
}

void Wait::begin() {
    if (kind_ == Kind::Waiters)
        enter(waiters_->ring_);
    else
        App::current().waits().add(*this);
}

bool Wait::over() {
    if (kind_ != Kind::Until) return true;
    try {
        return holds_();
    } catch (...) {
        failure_ = std::current_exception();
        return true;
    }
}

void Wait::goOn() {
    leave();
    top_->resume(routine_);
}

Wait Waiters::wait() { return Wait(*this); }

void Waiters::resume() {
    Link now;
    now.takeAll(ring_);
    while (!now.alone()) static_cast<Wait*>(now.after)->goOn();
}

void Waits::Heap::put(Wait& wait, std::size_t place) {
    waits[place - 1] = &wait;
    wait.place_ = place;
}

void Waits::Heap::settle(Wait& wait) {
    auto sooner = [](const Wait& a, const Wait& b) {
        return a.due_ != b.due_ ? a.due_ < b.due_ : a.number_ < b.number_;
    };
    std::size_t place = wait.place_;
    for (; place > 1 && sooner(wait, *waits[place / 2 - 1]); place /= 2) put(*waits[place / 2 - 1], place);
    for (std::size_t child; (child = place * 2) <= waits.size(); place = child) {
        if (child < waits.size() && sooner(*waits[child], *waits[child - 1])) child++;
        if (!sooner(*waits[child - 1], wait)) break;
        put(*waits[child - 1], place);
    }
    put(wait, place);
}

bool Waits::Heap::isDue() const { return !waits.empty() && waits[0]->due_ <= now + roundingSeconds; }

void Waits::Heap::add(Wait& wait) {
    waits.push_back(&wait);
    wait.place_ = waits.size();
    settle(wait);
}

void Waits::Heap::remove(Wait& wait) {
    Wait& last = *waits.back();
    waits.pop_back();
    if (&last != &wait) {
        last.place_ = wait.place_;
        settle(last);
    }
    wait.place_ = 0;
}

Waits::~Waits() {
    for (Heap* heap : {&game_, &real_})
        for (Wait* wait : heap->waits) wait->place_ = 0;  // a scope may outlive the App
}

void Waits::beginFrame(double gameNow, double realNow) {
    game_.now = gameNow;
    real_.now = realNow;
    firstOfFrame_ = number_;
}

void Waits::add(Wait& wait) {
    wait.number_ = number_++;
    if (!wait.ms_) return wait.enter(frames_);
    Heap& heap = heapOf(wait);
    const bool inARow = &heap == &game_ && wait.top_->dueStep == step_;
    wait.due_ = (inARow ? wait.top_->due : heap.now) + wait.ms_ / 1000.0;
    heap.add(wait);
}

void Waits::takeDue(Heap& heap) {
    while (heap.isDue()) {
        due_.push_back(heap.waits[0]);
        heap.remove(*heap.waits[0]);
    }
}

void Waits::goOn(Wait& wait) {
    if (wait.kind_ == Wait::Kind::Game) wait.top_->due = wait.due_, wait.top_->dueStep = step_;
    wait.goOn();
}

void Waits::step(const Time& time) {
    step_++;
    if (!time.paused()) takeDue(game_);
    takeDue(real_);
    std::ranges::sort(due_, {}, &Wait::number_);
    Link due, frames, kept;
    for (Wait* wait : due_) wait->enter(due);
    due_.clear();
    frames.takeAll(frames_);  // what begins from now on gathers in frames_ again

    auto firstOf = [](Link& ring) { return ring.alone() ? nullptr : static_cast<Wait*>(ring.after); };
    while (true) {
        Wait *timed = firstOf(due), *framed = firstOf(frames);
        if (framed && framed->number_ >= firstOfFrame_) framed = nullptr;  // begun in this frame
        if (!timed && !framed) break;
        Wait& next = !timed || (framed && framed->number_ < timed->number_) ? *framed : *timed;
        if (next.kind_ == Wait::Kind::Game && time.paused()) {  // since one of the tasks before it
            next.leave();
            game_.add(next);
        } else if (next.over()) {
            goOn(next);
        } else {
            next.enter(kept);
        }
    }
    kept.takeAll(frames);
    kept.takeAll(frames_);
    frames_.takeAll(kept);

    while (!time.paused() && game_.isDue()) {  // short waits in a row
        Wait& next = *game_.waits[0];
        game_.remove(next);
        goOn(next);
    }
}
}
