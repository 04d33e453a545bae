#pragma once

#include "engine/events.h"
#include "framework/BaseManager.h"

#include <map>

namespace ZavUroz {

// The game day begins at midnight UTC+8, the game week on Monday. All times are Unix seconds.
constexpr std::int64_t GameDay(std::int64_t time) { return (time + 28800) / 86400; }
constexpr std::int64_t GameWeek(std::int64_t day) { return (day + 3) / 7; }
constexpr std::int64_t DayStart(std::int64_t day) { return day * 86400 - 28800; }

// What a new day resets, in this order.
enum class NewDayStep {
    Player,
    Shop,
    Tasks,
    ActivityTasks,
    Level,
    Gifts,
    DailyChallenge,
    Devil,
    Mix,
    PvP,
    Arena,
    TeamUp,
};

struct AppFocusState {
    bool IsFocus{};
};
namespace EventConfig {
inline constexpr eng::Event<ZavUroz::AppFocusState> AppFocusState{402};
inline constexpr eng::Event<> DailyChange{1601};
}

// The clock that all rules go by: the game server's, carried on by the device, also while that sleeps. Until the server
// has answered it is the device's own, which may be wrong by days: then no day begins and nothing grows or is paid by
// the time. All of it is caught up after the first answer. Each midnight it lets all features reset what they count by
// day or week.
class TimeManager : public BaseManager<TimeManager> {
public:
    std::int64_t GetCurSeconds() const;
    int GetCurDaysUtc8() const { return static_cast<int>(GameDay(GetCurSeconds())); }
    std::int64_t GetSeconds2NextDay() const { return DayStart(GetCurDaysUtc8() + 1) - GetCurSeconds(); }
    std::vector<int> GetPreUtc8() const;  // when today began, as saved data keeps a date

    // Each feature registers its own step, once. One that fails is logged, and the others still run.
    void OnNewDay(NewDayStep, std::function<void(bool isNewWeek)>);

    void SetSeconds(std::int64_t);  // the server's time
    void GetServerSceonds();        // asks for it, in the city; the player decides when to ask again after a failure
    static bool IsLocalTime();      // a tester has the device's clock in its place
    bool IsSet() const { return isSet_; }  // the server has told the time in this run
    void WhenSet(std::function<void()>);   // now, or as soon as it has: for what writes a time down
    bool IsAppFocus{true};

    void Update(float) override;
    void EnterScene(BaseScene*) override;
    void OnFocus(bool) override;

private:
    eng::Task<> Ask();
    void DailyChange();

    std::map<NewDayStep, std::function<void(bool)>> steps_;
    std::vector<std::function<void()>> waiting_;
    std::int64_t offset_{};  // from the real time since the start to the server's clock
    bool isSet_{};
    bool isAskingAgain_{};  // the first answer failed, and the player is in it
    float sinceNote_{};     // real seconds since the profile learned how late it is
    eng::Scope request_;
};

}
