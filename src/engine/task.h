#pragma once

#include "engine/base.h"

#include <array>
#include <coroutine>
#include <exception>
#include <type_traits>

namespace eng {
enum class Clock { Game, Real };                // Game follows the time scale; Real ignores it and runs on in a pause
template<class T = void> class [[nodiscard]] Task {   // coroutine; co_await it, or give it to a Scope
 public: struct promise_type;  Task(Task&&) noexcept; ~Task();
  bool await_ready(); std::coroutine_handle<> await_suspend(std::coroutine_handle<>); T await_resume(); };   // rethrows a failure
struct [[nodiscard]] Wait { bool await_ready(); void await_suspend(std::coroutine_handle<>); void await_resume(); };

Wait nextFrame();
Wait delay(int ms, Clock = Clock::Game);        // below 1 ms it does not wait at all
Wait until(std::function<bool()> holds);        // tested at once, then once a frame

class Scope {                                   // owns running tasks; every window, behaviour, battle, entity has one
 public: ~Scope();                              // = cancel()
  void start(Task<>);                           // runs at once up to its first real wait; a failure is logged
  template<class T> Task<T> run(Task<T>);       // the same, and its result: cancelling the waiter leaves the work running; a failure reaches the waiter
  void cancel();  bool busy() const; };         // the scope can be used again afterwards

template<class T = bool> class Answer {         // one-shot result: a dialog's choice, a window's closing
 public: void give(T = {}); bool given() const; Task<T> get(); };     // give resumes all waiters before it returns; a second give does nothing
template<class T> Task<std::optional<T>> withTimeout(Task<T>, float seconds);   // real time; none = too late, the task is cancelled
Task<bool> withTimeout(Task<>, float seconds);
Task<> all(std::vector<Task<>>);
template<class F> Task<std::invoke_result_t<F>> onWorker(F f);        // runs f on the worker thread, goes on here
struct Defer { std::function<void()> atEnd; ~Defer(); };              // runs when the block is left, also by a cancel
}
