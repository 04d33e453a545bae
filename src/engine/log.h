#pragma once

#include "engine/base.h"

#include <mutex>
#include <thread>

namespace eng {
class App;

// Who listens to the log of an App, and what it has said so far.
class LogBook {
public:
    explicit LogBook(App& app, bool keepsLines) : app_(app), keepsLines_(keepsLines) {}

    Sub listen(LogListener, bool anyThread);
    void write(Level, std::string_view text);
    std::vector<std::string> lines(Level) const;

    std::atomic<bool> onlyErrors{};  // the one switch of the log: notes and warnings are dropped

private:
    struct Listener : Sub::Held {
        LogListener call;
        bool anyThread{};
        std::atomic<std::thread::id> calledOn{};  // a listener does not hear what it logs itself
    };
    void tell(Listener&, Level, const std::string& text, const std::string& stack);

    App& app_;
    bool keepsLines_;  // tests read them; a game that runs for days keeps none
    std::thread::id mainThread_{std::this_thread::get_id()};
    mutable std::mutex mutex_;
    std::vector<std::shared_ptr<Listener>> listeners_;
    std::vector<std::pair<Level, std::string>> lines_;
};
}
