#include "framework/TaskQueue.h"

#include "engine/app.h"

#include <fmt/format.h>

namespace Tessel {

bool TaskQueue::Queue(Job job) {
    if (GetQueueCount() >= length_) return false;
    waiting_.push_back(std::move(job));
    return true;
}

void TaskQueue::StartJobs() {
    while (running_ < parallel_ && !waiting_.empty()) {
        Job job = std::move(waiting_.front());
        waiting_.pop_front();
        running_++;
        tasks_.start(Run(std::move(job)));
    }
}

eng::Task<> TaskQueue::Run(Job job) {
    eng::Defer done{[this] { running_--; }};
    co_await job();
}

eng::Task<> TaskQueue::Process() {
    while (running_ || !waiting_.empty()) {
        StartJobs();
        if (running_) co_await eng::nextFrame();
    }
}

void TaskQueue::Cancel() {
    waiting_.clear();
    tasks_.cancel();
}

int RoutineTool::StartCo(eng::Task<> routine) {
    std::erase_if(routines_, [](const auto& ended) { return !ended.second.busy(); });
    routines_[++last_].start(std::move(routine));
    return last_;
}

// Ids decide nothing, so they don't shift the draws of the rules.
int IdFactory::NewGuid() { return eng::ins<eng::LookRandom>().number(INT32_MIN, INT32_MAX); }

// It begins with the time: with the same seed, each start of the game draws the same numbers.
std::string IdFactory::NewGuidStr() {
    auto part = [] { return static_cast<std::uint32_t>(NewGuid()); };
    const std::int64_t ms = eng::ins<eng::Time>().utcMs();
    const std::uint32_t b = part(), c = part();
    return fmt::format("{:08x}-{:04x}-7{:03x}-{:04x}-{:04x}{:08x}", ms >> 16, ms & 0xffff, b & 0xfff,
                       0x8000 | (c >> 18), c & 0xffff, part());
}

}
