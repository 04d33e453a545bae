#include "meta/common/TimeManager.h"

#include "data/Prompts.h"
#include "data/sdk/TASDK.h"
#include "data/ServerDataManager.h"
#include "engine/device/device.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/Times.h"
#include "meta/player/PlayerManager.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr float noteSeconds = 60;

}

std::int64_t TimeManager::GetCurSeconds() const {
    const auto& time = eng::ins<eng::Time>();
    return isSet_ ? offset_ + static_cast<std::int64_t>(time.realNow) : time.utc();
}

std::vector<int> TimeManager::GetPreUtc8() const { return CommonTools::Date2TimeList(DayStart(GetCurDaysUtc8())); }

void TimeManager::OnNewDay(NewDayStep step, std::function<void(bool)> reset) {
    if (!steps_.emplace(step, std::move(reset)).second)
        eng::log(eng::Level::Error, fmt::format("step {} of the new day is taken already", int(step)));
}

bool TimeManager::IsLocalTime() {
    return eng::ins<CommonConfig>().GMOrderEnable && eng::ins<eng::Prefs>().number("IsLocalTime") == 1;
}

void TimeManager::SetSeconds(std::int64_t seconds) {
    const auto& time = eng::ins<eng::Time>();
    if (IsLocalTime()) seconds = time.utc();
    offset_ = seconds - static_cast<std::int64_t>(time.realNow);
    isSet_ = true;
    for (auto& what : std::exchange(waiting_, {})) eng::guarded(what);
}

void TimeManager::WhenSet(std::function<void()> what) {
    if (isSet_) return what();
    waiting_.push_back(std::move(what));
}

void TimeManager::GetServerSceonds() {
    if (!SimTools::IsInCity()) return;
    request_.cancel();  // an answer from before a sleep would be too old
    if (IsLocalTime()) return SetSeconds(eng::ins<eng::Time>().utc());
    request_.start(Ask());
}

eng::Task<> TimeManager::Ask() {
    auto& prompts = Prompts::Ins();
    auto& server = ServerDataManager::Ins();
    isAskingAgain_ = false;
    auto clock = co_await server.GetServerTime();
    while (!clock.ok) {
        isAskingAgain_ = true;
        co_await prompts.NetworkPrompt();
        if (!SimTools::IsInCity()) break;
        const auto cover = prompts.Cover();
        clock = co_await server.GetServerTime();
    }
    isAskingAgain_ = false;
    if (clock.ok) SetSeconds(clock.seconds);
}

void TimeManager::Update(float) {
    if (!isSet_) return;
    auto& player = PlayerManager::Ins().PlayerData;
    const int today = GetCurDaysUtc8(), last = player.LastLoginTime;
    // The server may put the clock back over midnight by a moment: that is no new day.
    if (today > last || today < last - 1) DailyChange();

    sinceNote_ += eng::ins<eng::Time>().realDt;
    if (sinceNote_ < noteSeconds) return;
    sinceNote_ = 0;
    player.OfflineTime.Note(static_cast<int>(GetCurSeconds()));
}

void TimeManager::DailyChange() {
    auto& last = PlayerManager::Ins().PlayerData.LastLoginTime;
    const int today = GetCurDaysUtc8();
    const bool isNewWeek = GameWeek(today) != GameWeek(last);
    last = today;
    for (auto& [step, reset] : steps_) eng::guarded([&] { reset(isNewWeek); });
    TASDK::Ins().Track(ta::DataReset{.reset_type = isNewWeek ? "week" : "day"});
    eng::ins<eng::Events>().send(EventConfig::DailyChange);
}

void TimeManager::EnterScene(BaseScene*) { GetServerSceonds(); }

void TimeManager::OnFocus(bool hasFocus) {
    IsAppFocus = hasFocus;
    if (!hasFocus) return;
    if (!isAskingAgain_) GetServerSceonds();
    eng::ins<eng::Events>().send(EventConfig::AppFocusState, {true});
}

}
