#pragma once

#include "meta/activities/Define.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz {

enum class FundState { CanReceive = 1, Received, Lock };

// The growth funds: each pays for a few levels of the campaign, also for those that were won before. One row of
// presents is free, two are bought. The next fund opens when the last level of the one before is won.
namespace FundTools {

std::vector<const ActivityFundCfg*> GetFundConfig(int fund);
std::vector<int> GetUnlockConfigType();   // the funds that are open
int GetOpenFundViewType();                // the one to look at first
int GetFundPriceId(int fund, FundLevel);  // MoneyTemplateCfg

bool IsBought(int fund, FundLevel);
IdAndCount RewardOf(const ActivityFundCfg&, FundLevel);
FundState StateOf(const ActivityFundCfg&, FundLevel);
bool Receive(const ActivityFundCfg&, FundLevel, eng::Vec3 from);  // it flies from there to where it belongs
bool CheckReceiveReward(int fund);
int GetFirstStage(int fund);  // the place of the first with something to take, or else of the last that is reached

void Register();  // deliveries

}
}
