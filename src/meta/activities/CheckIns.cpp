#include "meta/activities/CheckIns.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/tables/ActivityTables.h"

#include <algorithm>

namespace ZavUroz::CheckIns {
namespace {

constexpr int endless = 99;      // CheckInComplexCfg.RefreshTime
constexpr int byCalendar = 1;    // CheckInComplexCfg.DayType: a day that is missed is gone
constexpr std::size_t days = 7;  // of a card

const Listed morning{RedDot{PlayerSystemUnlock::CheckIn7, [] { return CanCheckIn(daily); }}};

auto& Saved() { return LocalDataManager::Ins().GetData<CheckInData>().CheckInDict; }
int Today() { return TimeManager::Ins().GetCurDaysUtc8(); }

const CheckInComplexCfg* RowOf(int type) {
    const auto& rows = TableManager::Ins().Rows<CheckInComplexCfg>();
    const auto found = std::ranges::find(rows, type, &CheckInComplexCfg::CheckInType);
    return found == rows.end() ? nullptr : &*found;
}

std::vector<const CheckInDayCfg*> DaysOf(const CheckInComplexCfg& row, int loop) {
    const auto& all = TableManager::Ins().Rows<CheckInDayCfg>();
    int last = 0;
    for (const auto& day : all)
        if (day.GroupID == row.GroupID) last = std::max(last, day.Loop);
    std::vector<const CheckInDayCfg*> found;
    for (const auto& day : all)
        if (found.size() < days && day.GroupID == row.GroupID && day.Loop == std::min(last, loop))
            found.push_back(&day);
    return found;
}

bool IsFull(const CheckInComplexCfg& row, const CheckInGroupInfo& card) {
    if (card.dates.empty()) return false;
    const int size = int(DaysOf(row, card.curLoop + 1).size());
    if (row.DayType == byCalendar) return Today() - card.dates[0] >= size;
    return std::ssize(card.dates) >= size && card.dates.back() < Today();
}

// The card of today: a full one makes room for the next as soon as the day has changed.
CheckInGroupInfo CardOf(const CheckInComplexCfg& row) {
    const auto* saved = Saved()->find(row.CheckInType);
    auto card = saved ? *saved : CheckInGroupInfo{};
    std::erase_if(card.dates, [](int day) { return day > Today() + 1; });  // the server's clock was wrong
    if (!IsFull(row, card)) return card;
    return {.dates = {}, .curLoop = card.curLoop + 1, .loopCount = card.loopCount + 1};
}

bool IsDue(const CheckInComplexCfg& row, const CheckInGroupInfo& card) {
    const bool isOver = row.RefreshTime != endless && row.RefreshTime < card.curLoop;
    return TimeManager::Ins().IsSet() && !isOver && (card.dates.empty() || card.dates.back() < Today());
}

}

// By the calendar, a full card calls nobody: the next one begins when he looks at it.
bool CanCheckIn(int type) {
    const auto* row = RowOf(type);
    const auto* saved = row && row->DayType == byCalendar ? Saved()->find(type) : nullptr;
    return row && !(saved && IsFull(*row, *saved)) && IsDue(*row, CardOf(*row));
}

std::vector<CheckInItem> GetDays(int type, bool isGenerous) {
    std::vector<CheckInItem> items;
    const auto* row = RowOf(type);
    if (!row) return items;
    const auto card = CardOf(*row);
    const int taken = int(card.dates.size()), first = taken ? card.dates[0] : Today();
    const bool isDue = IsDue(*row, card), isCalendar = row->DayType == byCalendar;
    if (isCalendar && isDue && !taken) Saved().Edit()[type] = card;
    for (const auto* day : DaysOf(*row, card.curLoop + 1)) {
        const int place = int(items.size());
        const bool isTaken = isCalendar ? std::ranges::count(card.dates, first + place) > 0 : place < taken;
        const bool isToday = isCalendar ? first + place == Today() : place == taken;
        auto rewards = RewardTools::CommonItemDict2RewardShowList(RewardTools::RollDrop(day->DayReward).items);
        if (!isGenerous && items.size() + 1 < days && rewards.size() > 1) rewards.resize(1);
        items.push_back({isTaken            ? CheckInState::CheckIn
                         : isDue && isToday ? CheckInState::CanCheckIn
                                            : CheckInState::NotCheckIn,
                         std::move(rewards)});
    }
    return items;
}

bool CheckIn(int type, const std::vector<CheckInItem>& seen) {
    const auto items = GetDays(type);
    const auto today = std::ranges::find(items, CheckInState::CanCheckIn, &CheckInItem::State);
    if (today == items.end()) return false;
    const auto place = std::size_t(today - items.begin());
    const bool isOtherCard = place >= seen.size() || seen[place].State == CheckInState::CheckIn;  // midnight has passed
    const auto& rewards = isOtherCard ? today->Rewards : seen[place].Rewards;
    if (rewards.empty()) return false;
    auto card = CardOf(*RowOf(type));
    card.dates.push_back(Today());
    Saved().Edit()[type] = card;

    ta::CheckIn report{type, int(card.dates.size()), card.loopCount + 1, {}};
    for (const auto& reward : rewards) report.checkin_reward.push_back({reward.Id, reward.Number});
    const int loop = card.curLoop + 1;
    if (DaysOf(*RowOf(type), loop).at(0)->Loop == loop) TASDK::Ins().Track(report);  // not for repeats of the last card
    ShowRewardStruct gift;
    gift.RewardDic = RewardTools::RewardShowList2CommonItemDict(rewards);
    gift.IsAddRwd = true;
    SimTools::ShowReward(gift, Reason::SignReward, true);
    RedDots::Ins().Renew();
    return true;
}

}
