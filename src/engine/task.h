#pragma once

#include "engine/wait.h"

#include <array>
#include <type_traits>
#include <variant>

namespace eng {
template <class T = void> class Task;

// nextFrame(), delay() and until() stand in wait.h.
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
