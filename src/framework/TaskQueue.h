#pragma once

#include "engine/app.h"
#include "framework/Names.h"

#include <deque>
#include <map>
#include <ranges>

namespace Tessel {

// Runs jobs in their order, at most so many at a time, and lets so many wait.
class TaskQueue {
public:
    using Job = std::function<eng::Task<>()>;
    TaskQueue(int maxParallelizationCount, int maxQueueLength)
        : parallel_(maxParallelizationCount), length_(maxQueueLength) {}

    int Queue(Job);            // its number; 0: full
    eng::Task<> Process();     // runs them; ends when none waits and none runs
    void Cancel(int job);      // drops that one, or ends it
    void Cancel();             // the same for all
    void CancelAfter(int ms);  // those that wait are dropped at once, those that run have so long to end
    int GetQueueCount() const { return int(waiting_.size()); }
    int GetRunningCount() const { return int(std::ranges::count_if(running_ | std::views::values, &eng::Scope::busy)); }

private:
    void StartJobs();

    std::deque<std::pair<int, Job>> waiting_;  // by their numbers
    std::map<int, eng::Scope> running_;
    int parallel_, length_, last_{};
    eng::Scope ending_;
};

// A place for routines of code that has no scope of its own.
class RoutineTool {
public:
    static RoutineTool& Ins() { return eng::ins<RoutineTool>(); }
    int StartCo(eng::Task<> routine);
    void Stop(int routine) { routines_.erase(routine); }
    void StopAll() { routines_.clear(); }

private:
    std::map<int, eng::Scope> routines_;
    int last_{};
};

// Random ids: of things in a battle or the garden, and of what is saved or sent.
namespace IdFactory {
int NewGuid();             // nothing makes sure that it is unique
std::string NewGuidStr();  // 36 characters
}

}
