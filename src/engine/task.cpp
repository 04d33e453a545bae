#include "engine/task.h"

namespace eng {
Task<> all(std::vector<Task<>> tasks) {
    Scope scope;
    std::vector<Task<>> results;
    for (auto& task : tasks) results.push_back(scope.run(std::move(task)));
    std::exception_ptr first;
    for (auto& result : results) {
        try {
            co_await result;
        } catch (...) {
            if (first)
                logFailure(std::current_exception());
            else
                first = std::current_exception();
        }
    }
    if (first) std::rethrow_exception(first);
}

Task<bool> withTimeout(Task<> work, float seconds) {
    auto inTime = withTimeout(
        [](Task<> work) -> Task<bool> {
            co_await work;
            co_return true;
        }(std::move(work)),
        seconds);
    co_return (co_await inTime).has_value();
}

Scope::~Scope() {
    ending_ = true;
    cancel();
}

void Scope::start(Task<> task) {
    if (ending_) return;
    auto routine = std::exchange(task.routine_, nullptr);
    routine.promise().begin(tasks_, routine);
}

void Scope::cancel() {
    Link now;
    now.takeAll(tasks_);
    while (!now.alone()) static_cast<Routine*>(now.after)->cancel();
}
}
