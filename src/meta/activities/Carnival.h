#pragma once

#include "engine/task.h"
#include "meta/activities/Define.h"
#include "meta/shop/Define.h"

// Thirty days for each player, from the moment on which it begins for him. Nothing in the game begins it yet.
namespace ZavUroz::Carnival {

void Begin();
std::int64_t GetEnd();  // Unix second; tasks end three days earlier
std::int64_t GetTaskEnd();

int GetMost(const ExchangeStruct&);           // times that he can pay for, and that are left
bool Exchange(int exchange, int times);       // as the table and the purse are now; false: nothing has happened
eng::Task<bool> TakeGift(const GiftStruct&);  // for a film, or for money

void ReportLanterns(int before, const char* reason);  // if he has more or fewer now
void Register();                                      // the delivery of its gifts

}
