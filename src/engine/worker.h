#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace eng {
class App;

// The one thread beside the main one. It runs jobs in order, and posts what follows each of them to the App.
class Worker {
public:
    explicit Worker(App&);
    ~Worker();  // ends after the job that is running

    void start(std::function<void()> job, std::function<void()> done);
    void finish();  // waits until nothing is left to do

private:
    struct Job {
        std::function<void()> run, done;
    };
    void loop();

    App& app_;
    std::mutex mutex_;
    std::condition_variable change_;
    std::vector<Job> jobs_;
    bool busy_{}, ends_{};
    std::thread thread_;
};
}
