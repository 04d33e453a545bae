#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Dates and times as players read them and as saved data keeps them. All clocks count Unix seconds.
namespace MainGame::CommonTools {

std::int64_t GetUtcTimeStamp();  // the game's clock
std::int64_t GetUtcMilliTimeStamp();
// When the game day, week or month after that moment begins: at midnight UTC+8, weeks on Monday. A Sunday belongs to
// the week after it: what begins then lasts for eight days and not for one.
std::int64_t NextDay(std::int64_t time);
std::int64_t NextWeek(std::int64_t time);
std::int64_t NextMonth(std::int64_t time);
// Noted for a day that lies beyond tomorrow: the server's clock was wrong then, and what counts from there would stand
// still until that day.
bool IsAhead(std::int64_t mark);
std::string GetTodayDateStr();  // "2025-03-01": the game day, which begins at midnight UTC+8

// Saved data keeps a date as year, month, day, hour, minute and second in UTC. What is no such date reads as now.
std::int64_t TimeList2Date(const std::vector<int>& list);
std::vector<int> Date2TimeList(std::int64_t time);

std::string GetRemainFormatTime(std::int64_t seconds);         // 01:02:05; from one day on "2d3h"
std::string GetRemainFormatTimeWithTag(std::int64_t seconds);  // "01 h 02 min", "02 min 05 s", "05 s"
std::string GetRemainFormatTimeSecond(std::int64_t seconds);   // 01h02m05s, 02m05s, 05s
std::string Time2String(std::int64_t seconds, int length);     // 1: 05, 2: 02:05, else 01:02:05
std::string TimeString(std::int64_t number);                   // at least two characters

}
