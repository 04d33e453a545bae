#pragma once

#include "engine/app.h"
#include "meta/activities/Define.h"
#include "meta/common/Records.h"

#include <functional>

namespace ZavUroz {
struct MonthlyCardCfg;

// The two cards that run for a while: what they are good for, and what one more of them brings.
namespace MonthCardTool {

const MonthlyCardCfg* RowOf(MonthCardType, MonthCardDurationType);  // none for one that is not sold
bool IsMonthCardValid(MonthCardType);
bool IsForEver(MonthCardType);                                   // one more of them would bring no day
std::int64_t CalDuration(MonthCardType, MonthCardDurationType);  // seconds
void UpdateMonthCardDeadline(MonthCardType, std::int64_t duration, bool isForever);

int CheckMonthCardCanReceive();                                 // days of the diamond card that wait to be claimed
ItemCounts GetDayRewards(int days);                             // what they bring
ItemCounts AddMonthCard(MonthCardType, MonthCardDurationType);  // one more card: all that it brings at once is granted
void Item2MonthCard(int item, int count);                       // cards that come as a reward
ItemCounts ClaimDays(std::int64_t told);  // those that wait; he was told of them then. Returns what they have brought

// A diamond card for what was collected in the game.
struct CardExchange {
    int Item{}, Count{};  // what it costs
    int Days{};
};
CardExchange GetExchange();
bool CanExchange();                         // there is enough
bool Exchange(std::function<void()> left);  // `left`: he goes where there is more of it

void Register();  // deliveries of paid cards, cards that come as a reward, and rewards without films

}
}
