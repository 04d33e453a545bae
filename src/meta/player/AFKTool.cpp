#include "meta/player/AFKTool.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/LevelTables.h"

#include <cmath>

namespace ZavUroz::AFKTool {
namespace {

// Whoever sees the way there finds the first basket begun.
const Listed baskets{RedDot{PlayerSystemUnlock::AFK, [] {
                                Begin();
                                return AFKReddot();
                            }}};

enum class For { Time = 1, Film };  // idle_get_type

int Setting(GlobalConfig key) { return DataManager::GlobalCfgs(key).Int(); }
LevelData& Campaign() { return SimDataManager::Ins().LevelDB; }
std::int64_t Now() { return TimeManager::Ins().GetCurSeconds(); }

int IntervalsIn(std::int64_t seconds) { return Interval() > 0 ? int(seconds / Interval()) : 0; }

// Whatever is stored: none, or at most all.
int Filled() { return std::clamp<int>(Campaign().AFKRewardTimes, 0, IntervalsIn(Limit())); }

// Without what is found the time that has passed waits.
bool HasTable() { return !RewardTools::GetAllRewardShowListByDrop(LastPassed().WaveReward).empty(); }

// The clock may have been put back: what was earned before that stays, and no time is paid twice.
void Fill() {
    if (!TimeManager::Ins().IsSet() || !HasTable()) return;
    Begin();
    auto& campaign = Campaign();
    const std::int64_t counted = std::min<std::int64_t>(Now() - campaign.AFKTimeStamp, Limit());
    const int before = Filled(), filled = IntervalsIn(counted) - before;
    if (filled < 1) return;
    RewardTools::MergeIntDic(campaign.AFKRewards.Edit(), Earn(LastPassed().WaveReward, filled));
    campaign.AFKRewardTimes = before + filled;
}

void HandOver(const ItemCounts& found, int seconds, For what) {
    ShowRewardStruct gift;
    gift.RewardDic = found;
    gift.IsAddRwd = true;
    const auto got = SimTools::ShowReward(gift, Reason::AFKReward, true);
    TASDK::Ins().Track(ta::IdleReward{.idle_get_type = int(what),
                                      .idle_get_time = seconds / 60,
                                      .idle_get_level = Campaign().CurrentLevel,
                                      .idle_get = ReportOf<ta::IdleGet>(got)});
}

}

int Interval() { return Setting(GlobalConfig::AFKRewardInterval); }
int Limit() { return Setting(GlobalConfig::AFKAccumulatedLimit); }

void Begin() {
    if (!TimeManager::Ins().IsSet()) return;
    auto& since = Campaign().AFKTimeStamp;
    if (since == 0 || since > Now()) since = int(Now());
}

std::int64_t GetSeconds() {
    const auto& campaign = Campaign();
    if (campaign.AFKTimeStamp == 0 || !TimeManager::Ins().IsSet()) return 0;
    return std::max<std::int64_t>(Now() - campaign.AFKTimeStamp, std::int64_t{Filled()} * Interval());
}

std::vector<RewardShow> GetAFkRewards() {
    Fill();
    auto shows = RewardTools::CommonItemDict2RewardShowList(Campaign().AFKRewards);
    std::ranges::sort(shows, {}, [](const RewardShow& show) { return std::pair(-show.Quality, show.Id); });
    return shows;
}

bool CanCollect() { return IntervalsIn(GetSeconds()) > 0; }

void CollectAFKRewards(bool isAd) {
    auto& campaign = Campaign();
    if (isAd) {
        const int seconds = Setting(GlobalConfig::AFKADTime);
        campaign.AFKAdTimes += 1;
        return HandOver(Earn(LastPassed().WaveReward, IntervalsIn(seconds)), seconds, For::Film);
    }
    if (!CanCollect() || !HasTable()) return;
    Fill();
    const ItemCounts found = campaign.AFKRewards;
    const int seconds = Filled() * Interval();
    campaign.AFKRewards = {};
    campaign.AFKRewardTimes = 0;
    campaign.AFKTimeStamp = int(Now());
    HandOver(found, seconds, For::Time);
}

bool AFKReddot() { return Campaign().AFKTimeStamp != 0 && GetSeconds() >= Setting(GlobalConfig::AFKReddotTime); }

Income GetCurBaseReward() {
    const ItemCounts found = RewardTools::RollDrop(LastPassed().WaveReward).items;
    const auto of = [&found](int item) {
        const int* count = found.find(item);
        return count ? WithBonus(*count) : 0;
    };
    return {of(ItemId::Gold), of(ItemId::Exp)};
}

int GetGoldByTimes(int hours) { return IntervalsIn(std::int64_t{hours} * 3600) * GetCurBaseReward().gold; }

const XLevelCfg& LastPassed() {
    static const XLevelCfg none;
    const auto* level = TableManager::Ins().Row<XLevelCfg>(std::max(Campaign().CurrentLevel - 1, 1));
    return level ? *level : none;
}

ItemCounts Earn(int dropId, int times) {
    ItemCounts found;
    for (int i = 0; i < times; i++) RewardTools::MergeIntDic(found, RewardTools::RollDrop(dropId).items);
    for (auto& [item, count] : found) count = WithBonus(count);
    return RewardTools::CalRandomItems(found);
}

// In 32 bits, and halves go to the even neighbour, as players' gold has always been counted.
int WithBonus(int count) {
    const float more = (1 + PlayerManager::Ins().GetAFKAdd()) * float(count);
    return eng::clampInt(std::nearbyint(double(more)));
}

}
