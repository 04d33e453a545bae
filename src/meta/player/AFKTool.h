#pragma once

#include "meta/common/Records.h"

// What the garden earns while nobody looks: baskets that fill one after another, each worth a wave won in the last
// level that was passed. Once all of them are full they wait to be emptied.
namespace ZavUroz {
struct XLevelCfg;

namespace AFKTool {

int Interval();             // seconds that fill a basket; 0: none ever fills
int Limit();                // seconds that fill them all
void Begin();               // from now on, unless they are being filled already
std::int64_t GetSeconds();  // since they were last emptied

// What is in them, the best first. Baskets are filled when somebody asks.
std::vector<RewardShow> GetAFkRewards();
bool CanCollect();
// For a film the player gets what a while would have brought, and the baskets stay as they are.
void CollectAFKRewards(bool isAd = false);
bool AFKReddot();  // it is worth a visit

struct Income {
    int gold, exp;
};
Income GetCurBaseReward();  // of one basket
int GetGoldByTimes(int hours);

// For all that is earned without a battle
const XLevelCfg& LastPassed();           // the level that it is measured by: the first one before any
ItemCounts Earn(int dropId, int times);  // drawn anew each time, with the bonus of the diamond card, boxes opened
int WithBonus(int count);

// As analytics want to know it: ta::PatrolReward, ta::IdleGet
template <class Record> std::vector<Record> ReportOf(const std::vector<RewardShow>& got) {
    std::vector<Record> records;
    for (const auto& reward : got)
        records.push_back({reward.Id, reward.Number, reward.Type == RewardType::Item ? "item" : "hero"});
    return records;
}

}
}
