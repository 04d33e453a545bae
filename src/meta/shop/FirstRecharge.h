#pragma once

#include "meta/common/Records.h"

namespace ZavUroz {

enum class FirstRechargeState { CanReceive, Lock, Received };

// The first purchase: a few steps of FirstRechargeCfg, each bought once. From then on each brings a present a day, and
// what was not taken waits.
namespace FirstRecharge {

bool IsBought(int step);
FirstRechargeState StateOf(int step, int day);  // days count from 0
int DaysUntil(int step, int day);               // of one that was bought
bool Receive(int step, int day);                // the present of that day
bool CanReceive(int step);
bool CheckFirstRechargeReceive();  // of the first step, which calls the player
bool IsOffered();                  // there is something to buy or to take

bool CanPop();         // he has not seen it today
void ResetShowTime();  // he sees it now

void CheckFirstRecharge();  // the first step is his from now on, as if he had paid for it

void Register();  // deliveries

}
}
