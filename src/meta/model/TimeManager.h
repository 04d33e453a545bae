#pragma once

#include "engine/time.h"
#include "framework/BaseManager.h"

namespace ZavUroz {

// The game day begins at midnight UTC+8, the game week on Monday. All times are Unix seconds.
constexpr std::int64_t GameDay(std::int64_t time) { return (time + 28800) / 86400; }
constexpr std::int64_t GameWeek(std::int64_t day) { return (day + 3) / 7; }
constexpr std::int64_t DayStart(std::int64_t day) { return day * 86400 - 28800; }

// The clock that all rules go by.
class TimeManager : public Tessel::BaseManager<TimeManager> {
public:
    TimeManager() : BaseManager(29) {}

    std::int64_t GetCurSeconds() const { return eng::ins<eng::Time>().utc(); }
};

}
