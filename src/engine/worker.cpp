#include "engine/worker.h"

#include "engine/app.h"

namespace eng {
Worker::Worker(App& app) : app_(app), thread_([this] { loop(); }) {}

Worker::~Worker() {
    {
        std::lock_guard lock(mutex_);
        ends_ = true;
    }
    change_.notify_all();
    thread_.join();
}

void Worker::start(std::function<void()> job, std::function<void()> done) {
    {
        std::lock_guard lock(mutex_);
        jobs_.push_back({std::move(job), std::move(done)});
    }
    change_.notify_all();
}

void Worker::finish() {
    std::unique_lock lock(mutex_);
    change_.wait(lock, [this] { return jobs_.empty() && !busy_; });
}

void Worker::loop() {
    std::unique_lock lock(mutex_);
    while (true) {
        change_.wait(lock, [this] { return ends_ || !jobs_.empty(); });
        if (ends_) return;
        Job job = std::move(jobs_.front());
        jobs_.erase(jobs_.begin());
        busy_ = true;
        lock.unlock();
        guarded(job.run);
        // What the job holds may belong to the main thread, so it is let go there.
        app_.post([job = std::move(job)] { job.done(); });
        lock.lock();
        busy_ = false;
        change_.notify_all();
    }
}

void runOnWorker(std::function<void()> job, std::function<void()> done) {
    App::current().worker().start(std::move(job), std::move(done));
}
}
