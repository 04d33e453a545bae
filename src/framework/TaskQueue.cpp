#include "framework/TaskQueue.h"

#include "engine/app.h"

#include <fmt/format.h>

namespace Tessel {

int TaskQueue::Queue(Job job) {
    if (GetQueueCount() >= length_) return 0;
    waiting_.emplace_back(++last_, std::move(job));
    return last_;
}

void TaskQueue::StartJobs() {
    std::erase_if(running_, [](const auto& job) { return !job.second.busy(); });
    while (std::ssize(running_) < parallel_ && !waiting_.empty()) {
        auto [number, job] = std::move(waiting_.front());
        waiting_.pop_front();
        running_[number].start([](Job job) -> eng::Task<> { co_await job(); }(std::move(job)));
    }
}

eng::Task<> TaskQueue::Process() {
    for (StartJobs(); GetRunningCount() || GetQueueCount(); StartJobs()) co_await eng::nextFrame();
}

void TaskQueue::Cancel(int job) {
    std::erase_if(waiting_, [job](const auto& waiting) { return waiting.first == job; });
    if (const auto found = running_.find(job); found != running_.end()) found->second.cancel();
}

void TaskQueue::Cancel() {
    waiting_.clear();
    for (auto& [number, job] : running_) job.cancel();
}

void TaskQueue::CancelAfter(int ms) {
    waiting_.clear();
    std::vector<int> jobs;
    for (const auto& [number, job] : running_) jobs.push_back(number);
    ending_.start([](TaskQueue& queue, std::vector<int> jobs, int ms) -> eng::Task<> {
        co_await eng::delay(ms, eng::Clock::Real);
        for (const int job : jobs) queue.Cancel(job);
    }(*this, std::move(jobs), ms));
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
