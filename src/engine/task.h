#pragma once

#include "engine/base.h"

#include <array>
#include <coroutine>
#include <exception>
#include <type_traits>
#include <variant>

namespace eng {
template <class T = void> class Task;

// Game follows the time scale and stands still in a pause; Real runs on.
enum class Clock { Game, Real };

// ---- Waits ----

class Wait;
Wait nextFrame();                         // ends among the tasks of the next frame, wherever in this one it began
Wait delay(int ms, Clock = Clock::Game);  // below 1 ms it does not wait at all
Wait until(std::function<bool()> holds);  // tested at once, then once a frame

Task<> all(std::vector<Task<>>);  // side by side; the first failure is passed on when all have ended
template <class T>
Task<std::optional<T>> withTimeout(Task<T>, float seconds);  // real time; none = too late, the task is cancelled
Task<bool> withTimeout(Task<>, float seconds);
template <class F> Task<std::invoke_result_t<F>> onWorker(F f);  // runs f on the worker thread, goes on here

// Runs when the block is left, also by a cancel.
struct Defer {
    std::function<void()> atEnd;
    ~Defer() { guarded(atEnd); }
};

// ---- How tasks hang together ----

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
    void beginFrame(double gameNow, double realNow);
    void step(bool gameStands);  // ends what is over, in the order in which the waits began

private:
    friend class Wait;
    struct Heap {  // the next one due stands first
        double now{};
        std::vector<Wait*> waits;
        void add(Wait&);
        void remove(Wait&);
        void put(Wait&, std::size_t place);
        void settle(Wait&);
    };
    Heap& heapOf(const Wait& wait) { return wait.kind_ == Wait::Kind::Game ? game_ : real_; }
    void add(Wait&);
    void takeDue(Heap&);

    Heap game_, real_;
    Link frames_;  // for the next frame and for conditions
    std::vector<Wait*> due_;
    std::uint64_t number_{}, firstOfFrame_{};
};

// ---- Task ----

template <class T> class Result {
public:
    void return_value(T value) { value_.emplace(std::move(value)); }
    T take() { return std::move(*value_); }

private:
    std::optional<T> value_;
};
template <> class Result<void> {
public:
    void return_void() {}
    void take() {}
};

// A coroutine: co_await it, or give it to a Scope. Nothing of it runs before that. Parameters are taken by value, and a
// lambda that is one captures nothing, since its captures die with the lambda.
template <class T> class [[nodiscard]] Task {
public:
    struct promise_type : Routine, Result<T> {
        struct Last {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                auto awaiter = self.promise().awaiter;
                return awaiter ? awaiter : std::noop_coroutine();
            }
            void await_resume() noexcept {}
        };
        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() { return {}; }
        Last final_suspend() noexcept { return {}; }
        void unhandled_exception() { failure = std::current_exception(); }
    };

    Task(Task&& other) noexcept : routine_(std::exchange(other.routine_, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(routine_, other.routine_);
        return *this;
    }
    ~Task() {
        if (routine_) routine_.destroy();
    }

    // Destroyed before the locals of the one that awaits, so that a cancel runs from the inside out.
    class Awaiting {
    public:
        explicit Awaiting(Task task) : task_(std::move(task)) {}
        bool await_ready() { return false; }
        template <class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> awaiter) {
            auto& promise = task_.routine_.promise();
            promise.awaiter = awaiter;
            promise.top = awaiter.promise().top;
            return task_.routine_;
        }
        T await_resume() {
            auto& promise = task_.routine_.promise();
            if (promise.failure) std::rethrow_exception(promise.failure);
            return promise.take();
        }

    private:
        Task task_;
    };
    Awaiting operator co_await() { return Awaiting(std::move(*this)); }  // a failure is thrown on

private:
    friend class Scope;
    explicit Task(std::coroutine_handle<promise_type> routine) : routine_(routine) {}
    std::coroutine_handle<promise_type> routine_;
};

// ---- Answer ----

// A one-shot result: a dialog's choice, a window's closing. Copies share it. Whoever waits when nobody is left to
// answer waits until cancelled.
template <class T = bool> class Answer {
public:
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    void give(Value value = {}) const {  // all waiters have gone on when this returns; a second answer does nothing
        if (given()) return;
        state_->value = std::move(value);
        wake();
    }
    void fail(std::exception_ptr failure) const {  // thrown in every waiter; logged when there never is one
        if (given()) return;
        state_->failure = std::move(failure);
        wake();
    }
    bool given() const { return state_->value || state_->failure; }
    Task<T> get() const { return get(state_); }

private:
    struct State {
        std::optional<Value> value;
        std::exception_ptr failure;
        bool heard{};
        Waiters waiters;
        ~State() {
            if (failure && !heard) logFailure(failure);
        }
    };
    void wake() const {
        auto state = state_;  // a waiter may destroy the answer
        state->waiters.resume();
    }
    static Task<T> get(std::shared_ptr<State> state) {
        if (!state->value && !state->failure) co_await state->waiters.wait();
        state->heard = true;
        if (state->failure) std::rethrow_exception(state->failure);
        if constexpr (std::is_copy_constructible_v<Value> && !std::is_void_v<T>)
            co_return *state->value;
        else if constexpr (!std::is_void_v<T>)
            co_return std::move(*state->value);
    }

    std::shared_ptr<State> state_{std::make_shared<State>()};
};

// Runs the work and gives its result, or its failure, as the answer.
template <class T, class R> Task<> passOn(Task<T> work, Answer<R> answer) {
    try {
        if constexpr (std::is_void_v<T>) {
            co_await std::move(work);
            answer.give();
        } else {
            answer.give(co_await std::move(work));
        }
    } catch (...) {
        answer.fail(std::current_exception());
    }
}

// ---- Scope ----

// Owns running tasks; every window, behaviour, battle and entity has one. A cancel destroys their coroutines: locals
// clean up, and no line after the wait runs. What must happen in any case stands in a Defer. A task that cancels itself
// ends at its next wait.
class Scope {
public:
    Scope() = default;
    Scope(const Scope&) = delete;
    ~Scope();

    void start(Task<>);  // runs at once up to its first real wait; a failure is logged
    // The same, and its result. Cancelling the waiter leaves the work running; a failure reaches the waiter.
    template <class T> Task<T> run(Task<T> work) {
        Answer<T> answer;
        start(passOn(std::move(work), answer));
        return answer.get();
    }
    void cancel();  // the scope can be used again afterwards
    bool busy() const { return !tasks_.alone(); }

private:
    Link tasks_;
    bool ending_{};
};

// ---- The templates from above ----

template <class T> Task<std::optional<T>> withTimeout(Task<T> work, float seconds) {
    Answer<std::optional<T>> answer;
    Scope both;
    both.start(passOn(std::move(work), answer));
    both.start([](float seconds, Answer<std::optional<T>> answer) -> Task<> {
        co_await delay(clampInt(seconds * 1000.0), Clock::Real);
        answer.give();
    }(seconds, answer));
    co_return co_await answer.get();
}

// The worker runs one job after the other; then `done` runs on the main thread.
void runOnWorker(std::function<void()> job, std::function<void()> done);

template <class F> Task<std::invoke_result_t<F>> onWorker(F f) {
    using T = std::invoke_result_t<F>;
    struct Job {
        F f;
        std::optional<typename Answer<T>::Value> value{};
        std::exception_ptr failure{};
        void run() try {
            if constexpr (std::is_void_v<T>)
                f(), value.emplace();
            else
                value.emplace(f());
        } catch (...) {
            failure = std::current_exception();
        }
    };
    auto job = std::make_shared<Job>(std::move(f));
    Answer<T> answer;
    runOnWorker([job] { job->run(); },
                [job, answer] {
                    if (job->failure)
                        answer.fail(job->failure);
                    else
                        answer.give(std::move(*job->value));
                });
    co_return co_await answer.get();
}
}
