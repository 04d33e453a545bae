#pragma once

#include "engine/task.h"
#include "meta/shop/GiftPackTool.h"

namespace ZavUroz {

// The player's first seven days with their tasks, which TaskManager knows. Each day of 24 hours opens new ones, and an
// offer of its own. Days count from 0.
namespace SevenDays {

constexpr int days = 7;

bool IsOpen();                  // begun, and not over
int GetToday();                 // the last day that has begun
std::int64_t GetSecondsLeft();  // 0: over
bool HasTask(int day);          // one can be claimed
bool HasGift(int day);          // its offer costs nothing or a film, or is sold for money and new
GiftStruct GetGift(int day);    // Config: null where there is none
std::int64_t GetGiftSecondsLeft(int day);
void SeeGift(int day);  // from now on it is not new
eng::Task<bool> BuyGift(int day, std::function<void()> left = {});

// What he has earned and not taken by the end is his all the same.
bool HasLeft();
void TakeLeft();

void Register();

}
}
