#include "meta/common/Times.h"

#include "engine/text.h"
#include "meta/common/TimeManager.h"
#include "meta/settings/LanguageManager.h"

using ZavUroz::TimeManager;

namespace MainGame::CommonTools {

std::int64_t GetUtcTimeStamp() { return TimeManager::Ins().GetCurSeconds(); }
std::int64_t GetUtcMilliTimeStamp() { return GetUtcTimeStamp() * 1000; }

std::int64_t NextDay(std::int64_t time) { return ZavUroz::DayStart(ZavUroz::GameDay(time) + 1); }

std::int64_t NextWeek(std::int64_t time) {
    constexpr int firstMonday = -3;  // a game day
    const auto tomorrow = ZavUroz::GameDay(time) + 1;
    return ZavUroz::DayStart((ZavUroz::GameWeek(tomorrow) + 1) * 7 + firstMonday);
}

std::int64_t NextMonth(std::int64_t time) {
    const eng::Date date = eng::toDate(time + 8 * 3600);
    const bool isDecember = date.month == 12;
    return eng::toUnix({date.year + isDecember, isDecember ? 1 : date.month + 1, 1}) - 8 * 3600;
}

bool IsAhead(std::int64_t mark) { return TimeManager::Ins().IsSet() && mark > NextDay(GetUtcTimeStamp()); }

std::string GetTodayDateStr() { return eng::dateText(eng::toDate(GetUtcTimeStamp() + 8 * 3600), "yyyy-MM-dd"); }

std::int64_t TimeList2Date(const std::vector<int>& list) {
    if (list.size() < 6) {
        eng::log(eng::Level::Error, "检查转换的时间 (no such time)");
        return GetUtcTimeStamp();
    }
    eng::Date date{list[0], list[1], list[2], list[3], list[4], list[5]};
    std::int64_t time = eng::toUnix(date);
    eng::Date settled = eng::toDate(time);
    date.weekday = settled.weekday;
    return date == settled ? time : GetUtcTimeStamp();  // there is no 30th of February
}

std::vector<int> Date2TimeList(std::int64_t time) {
    eng::Date date = eng::toDate(time);
    return {date.year, date.month, date.day, date.hour, date.minute, date.second};
}

std::string GetRemainFormatTime(std::int64_t seconds) {
    std::int64_t days = seconds / 86400, hours = seconds % 86400 / 3600;
    if (days < 1) return eng::fill("{0:D2}:{1:D2}:{2:D2}", hours, seconds % 3600 / 60, seconds % 60);
    auto& language = LanguageManager::Ins();
    std::string text = eng::fill("{0}{1}", days, language.GetString("Tag_Day"));
    return hours ? text + eng::fill("{0}{1}", hours, language.GetString("Tag_Hour")) : text;
}

std::string GetRemainFormatTimeWithTag(std::int64_t seconds) {
    std::int64_t hours = seconds / 3600, minutes = seconds % 3600 / 60;
    auto& language = LanguageManager::Ins();
    if (hours > 0) return eng::fill(language.GetString("PROGRESSBAR_H_M"), TimeString(hours), TimeString(minutes));
    if (minutes < 1) return eng::fill(language.GetString("FOODPRODUCTIONWIN_S"), TimeString(seconds % 60));
    return eng::fill(language.GetString("PROGRESSBAR_M_S"), TimeString(minutes), TimeString(seconds % 60));
}

std::string GetRemainFormatTimeSecond(std::int64_t seconds) {
    std::int64_t hours = seconds / 3600, minutes = seconds % 3600 / 60;
    if (hours > 0) return eng::fill("{0:00}h{1:00}m{2:00}s", hours, minutes, seconds % 60);
    if (minutes < 1) return eng::fill("{0:00}s", seconds % 60);
    return eng::fill("{0:00}m{1:00}s", minutes, seconds % 60);
}

std::string Time2String(std::int64_t seconds, int length) {
    std::string second = TimeString(seconds % 60);
    if (length == 1) return second;
    std::string minute = TimeString(seconds % 3600 / 60) + ":" + second;
    if (length == 2) return minute;
    return TimeString(seconds / 3600) + ":" + minute;
}

std::string TimeString(std::int64_t number) {
    std::string text = std::to_string(number);
    return text.size() == 1 ? "0" + text : text;
}

}
