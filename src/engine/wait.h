#pragma once

#include "engine/base.h"

#include <coroutine>
#include <exception>

namespace eng {
// Game follows the time scale and stands still in a pause; Real runs on.
enum class Clock { Game, Real };

class Time;

// What a task can co_await, beside other tasks.
class Wait;
Wait nextFrame();  // ends among the tasks of the next frame, wherever in this one it began
// Below 1 ms it does not wait at all. Waits of the game clock in a row add up exactly, however long frames are: the
// next one counts from when the last one was due.
Wait delay(int ms, Clock = Clock::Game);
Wait until(std::function<bool()> holds);  // tested at once, then once a frame

// A place in a ring of others: entering and leaving cost no search, and whoever is destroyed has left.
struct Link {
    Link *before{this}, *after{this};

    Link() = default;
    Link(const Link&) = delete;
    ~Link() { leave(); }
    bool alone() const { return after == this; }
    void leave();
    void enter(Link& ring);    // as its last one
    void takeAll(Link& ring);  // after those that are here already
};

// What every coroutine carries. The outermost one, which a scope has started, stands for all that it awaits: a cancel
// destroys its frame, and with it those of the tasks inside, innermost first.
class Routine : public Link {
public:
    Routine();
    Routine(const Routine&) = delete;
    ~Routine();

    void begin(Link& scope, std::coroutine_handle<> self);
    void resume(std::coroutine_handle<> innermost);
    void cancel();  // one that is running ends at its next wait

    std::coroutine_handle<> awaiter{};
    Routine* top{this};
    double due{};             // when its last wait for the game clock was over,
    std::uint64_t dueStep{};  // and in which step of the waits it went on
    std::exception_ptr failure{};

private:
    void end();

    std::coroutine_handle<> self_{};
    bool running_{}, cancelled_{};
};

// The waits that hang on one thing: an answer, the end of a tween. They go on when it says so, or never.
class Waiters {
public:
    Wait wait();
    void resume();  // all that wait now have gone on when this returns; they may destroy the Waiters
    bool empty() const { return ring_.alone(); }

private:
    friend class Wait;
    Link ring_;
};

// One suspended place in a task. It lives in the frame of its coroutine, so that a cancel takes it along.
class [[nodiscard]] Wait : Link {
public:
    Wait() = default;  // does not wait at all
    ~Wait();
    bool await_ready() const { return kind_ == Kind::None || (kind_ == Kind::Until && holds_()); }
    template <class P> void await_suspend(std::coroutine_handle<P> routine) {
        routine_ = routine;
        top_ = routine.promise().top;
        begin();
    }
    void await_resume() const {
        if (failure_) std::rethrow_exception(failure_);
    }

private:
    friend class Waiters;
    friend class Waits;
    friend Wait nextFrame();
    friend Wait delay(int, Clock);
    friend Wait until(std::function<bool()>);
    enum class Kind { None, Frame, Until, Game, Real, Waiters };

    explicit Wait(Kind kind, int ms = 0) : kind_(kind), ms_(ms) {}
    explicit Wait(std::function<bool()> holds) : kind_(Kind::Until), holds_(std::move(holds)) {}
    explicit Wait(Waiters& waiters) : kind_(Kind::Waiters), waiters_(&waiters) {}
    void begin();
    bool over();
    void goOn();

    Kind kind_{};
    int ms_{};
    double due_{};            // seconds on its clock
    std::uint64_t number_{};  // in the order in which waits began
    std::size_t place_{};     // in the heap of its clock, from 1; 0 = in none
    std::function<bool()> holds_;
    std::exception_ptr failure_;
    Waiters* waiters_{};
    std::coroutine_handle<> routine_;
    Routine* top_{};
};

// All waits of one App for time and for conditions.
class Waits {
public:
    ~Waits();
    void beginFrame(double gameNow, double realNow);
    void step(const Time&);  // ends what is over, in the order in which the waits began

private:
    friend class Wait;
    struct Heap {      // the next one due stands first
        double now{};  // seconds
        std::vector<Wait*> waits;
        bool isDue() const;
        void add(Wait&);
        void remove(Wait&);
        void put(Wait&, std::size_t place);
        void settle(Wait&);
    };
    Heap& heapOf(const Wait& wait) { return wait.kind_ == Wait::Kind::Game ? game_ : real_; }
    void add(Wait&);
    void takeDue(Heap&);
    void goOn(Wait&);

    Heap game_, real_;
    Link frames_;  // for the next frame and for conditions
    std::vector<Wait*> due_;
    std::uint64_t number_{}, firstOfFrame_{}, step_{};
};
}
