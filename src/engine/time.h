#pragma once

#include "engine/base.h"

#include <memory>
#include <optional>

namespace eng {
// The clocks, as ins<Time>().
class Time {
public:
    float dt{}, realDt{};     // this frame's step, game and real; inside a fixed step dt is 0.02f
    double now{}, realNow{};  // seconds since the start: game, real (runs on in a suspend)
    std::int64_t fixedMs{};   // fixed steps × 20: cooldowns compare whole numbers
    long frame{};
    float scale{1};  // the speed of the game; 0 is a pause
    static constexpr float fixedDt = 0.02f;

    Sub pause();          // the game clock stands still while anybody holds such a Sub
    bool paused() const;  // or the scale is 0

    std::int64_t utc() const { return utcMs() / 1000; }  // device clock, Unix
    std::int64_t utcMs() const;
    std::int64_t local() const;  // the device clock as it stands on the wall, as Unix seconds
    int zoneHours() const;       // its offset from UTC, without summer time

private:
    friend class App;
    void start(std::int64_t utc, bool realClock);
    void advance(float seconds);
    void sleep(double seconds);

    std::int64_t startMs_{};  // of the device clock; with a real clock: how far it is off
    bool realClock_{};
    double fixedDue_{};  // game time that no fixed step has covered yet
    mutable std::vector<std::shared_ptr<Sub::Held>> pauses_;
};

// ---- Calendar ----

struct Date {
    int year{}, month{}, day{}, hour{}, minute{}, second{};
    int weekday{};  // 0 = Sunday
    bool operator==(const Date&) const = default;
};
Date toDate(std::int64_t unix);
std::int64_t toUnix(const Date&);  // the weekday does not count
// Patterns like "yyyy-MM-dd HH:mm:ss", "MM/dd/yyyy HH:mm:ss", "yyyyMMddHHmm".
std::string dateText(const Date&, std::string_view pattern);
std::optional<Date> parseDate(std::string_view text, std::string_view pattern);
}
