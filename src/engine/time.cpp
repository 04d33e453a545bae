#include "engine/time.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>

#include <fmt/format.h>

namespace eng {
namespace {
constexpr float longestStep = 0.1f;  // seconds of the game in one frame

std::int64_t systemMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}
}

void Time::start(std::int64_t utc, bool realClock) {
    realClock_ = realClock;
    startMs_ = (utc ? utc * 1000 : systemMs()) - (realClock ? systemMs() : 0);
}

void Time::advance(float seconds) {
    frame++;
    realDt = seconds;
    dt = paused() ? 0 : std::min(seconds * scale, longestStep);
    realNow += realDt;
    now += dt;
    fixedDue_ += dt;
}

void Time::sleep(double seconds) {
    realNow += seconds;
    if (realClock_) startMs_ += std::llround(seconds * 1000);
}

Sub Time::pause() {
    pauses_.push_back(std::make_shared<Sub::Held>());
    return Sub(pauses_.back());
}

bool Time::paused() const {
    std::erase_if(pauses_, [](auto& pause) { return !pause->on; });
    return !pauses_.empty() || !(scale > 0);
}

std::int64_t Time::utcMs() const { return startMs_ + (realClock_ ? systemMs() : std::llround(realNow * 1000)); }

std::int64_t Time::local() const {
    std::time_t now = utc();
    std::tm wall{};
    localtime_r(&now, &wall);
    return now + wall.tm_gmtoff;
}

int Time::zoneHours() const {
    tzset();
    return static_cast<int>(-timezone / 3600);
}

Date toDate(std::int64_t unix) {
    using namespace std::chrono;
    sys_seconds moment{seconds(unix)};
    auto midnight = floor<days>(moment);
    year_month_day day(midnight);
    hh_mm_ss clock(moment - midnight);
    return {int(day.year()),
            int(unsigned(day.month())),
            int(unsigned(day.day())),
            int(clock.hours().count()),
            int(clock.minutes().count()),
            int(clock.seconds().count()),
            int(weekday(midnight).c_encoding())};
}

std::int64_t toUnix(const Date& date) {
    using namespace std::chrono;
    auto month = year(date.year) / January + (months(date.month) - months(1));
    sys_seconds midnight = sys_days(month / 1) + (days(date.day) - days(1));
    return (midnight + hours(date.hour) + minutes(date.minute) + seconds(date.second)).time_since_epoch().count();
}

namespace {
// The part of a date that a pattern's letter stands for.
int Date::*partOf(char letter) {
    switch (letter) {
    case 'y': return &Date::year;
    case 'M': return &Date::month;
    case 'd': return &Date::day;
    case 'H': return &Date::hour;
    case 'm': return &Date::minute;
    case 's': return &Date::second;
    default: return nullptr;
    }
}

// Cuts the run of equal letters off the front of the pattern.
std::string_view cutToken(std::string_view& pattern) {
    auto token = pattern.substr(0, std::min(pattern.find_first_not_of(pattern[0]), pattern.size()));
    pattern.remove_prefix(token.size());
    return token;
}
}

std::string dateText(const Date& date, std::string_view pattern) {
    std::string text;
    while (!pattern.empty()) {
        auto token = cutToken(pattern);
        if (auto part = partOf(token[0]))
            text += fmt::format("{:0{}}", date.*part, token.size());
        else
            text += token;
    }
    return text;
}

std::optional<Date> parseDate(std::string_view text, std::string_view pattern) {
    Date date{1970, 1, 1};
    while (!pattern.empty()) {
        auto token = cutToken(pattern);
        auto piece = text.substr(0, token.size());
        if (auto part = partOf(token[0])) {
            auto [end, error] = std::from_chars(piece.data(), piece.data() + piece.size(), date.*part);
            if (error != std::errc{} || piece[0] == '-') return std::nullopt;
            piece = piece.substr(0, end - piece.data());
        } else if (piece != token) {
            return std::nullopt;
        }
        text.remove_prefix(piece.size());
    }
    Date settled = toDate(toUnix(date));
    date.weekday = settled.weekday;
    if (!text.empty() || date != settled) return std::nullopt;  // no such day or hour
    return date;
}
}
