#pragma once

#include "meta/activities/Define.h"
#include "meta/common/Records.h"

namespace ZavUroz {

// The two cards that run for a while: what they are good for, and what one more of them brings.
namespace MonthCardTool {

bool IsMonthCardValid(MonthCardType);
std::int64_t CalDuration(MonthCardType, MonthCardDurationType);  // seconds
void UpdateMonthCardDeadline(MonthCardType, std::int64_t duration, bool isForever);

int CheckMonthCardCanReceive();                                 // days of the diamond card that wait to be claimed
ItemCounts GetDayRewards(int days);                             // what they bring
ItemCounts AddMonthCard(MonthCardType, MonthCardDurationType);  // one more card: all that it brings at once is granted
void Item2MonthCard(int item, int count);                       // cards that come as a reward

void Register();  // deliveries of paid cards, and rewards without films

}
}
