#pragma once

#include "engine/app.h"
#include "framework/Names.h"

#include <deque>
#include <map>

namespace Tessel {

// Runs jobs in their order, at most so many at a time, and lets so many wait.
class TaskQueue {
public:
    using Job = std::function<eng::Task<>()>;
    TaskQueue(int maxParallelizationCount, int maxQueueLength)
        : parallel_(maxParallelizationCount), length_(maxQueueLength) {}

    bool Queue(Job);        // false: full
    eng::Task<> Process();  // runs them; ends when none waits and none runs
    void Cancel();          // drops the waiting ones and ends the running ones
    int GetQueueCount() const { return int(waiting_.size()); }
    int GetRunningCount() const { return running_; }

private:
    void StartJobs();
    eng::Task<> Run(Job);

    std::deque<Job> waiting_;
    int parallel_, length_, running_{};
    eng::Scope tasks_;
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
