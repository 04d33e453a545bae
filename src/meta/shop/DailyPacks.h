#pragma once

#include "data/DataBlock.h"
#include "engine/task.h"
#include "meta/shop/GiftPackTool.h"

namespace ZavUroz {

class DailyGiftPackData : public DataBlock {
public:
    DailyGiftPackData() : DataBlock("DailyGiftPack_DB") {}
    Prop<eng::OrderedMap<int, std::int64_t>> RefreshTimestampDict{this, "RefreshTimestampDict"};  // by shelf
    // Days with a purchase, of this month
    Prop<int> RewardProgressTimestamp{this, "RewardProgressTimestamp"};  // when it began
    Prop<int> RewardCount{this, "RewardCount"};                          // presents taken
    Prop<int> RewardProgressLoop{this, "RewardProgressLoop"};            // RechargeAccumulatedCfg.Loop
    Prop<int> RechargeDay{this, "RechargeDay"};
    Prop<int> RechargeTimestamp{this, "RechargeTimestamp"};  // when the last one was counted
};

enum class DailyGiftPackType { DailyGiftPack = 2, WeeklyGiftPack, MonthlyGiftPack };  // ShopGiftPackCfg.Part

// Three shelves of packs, new every day, every Monday and on the first of each month, the first pack of each for
// nothing or for a film. Whoever buys something here on several days of a month gets presents on top. What is due is
// renewed before anybody looks at it or takes something.
class DailyPacks {
public:
    static constexpr DailyGiftPackType shelves[]{DailyGiftPackType::DailyGiftPack, DailyGiftPackType::WeeklyGiftPack,
                                                 DailyGiftPackType::MonthlyGiftPack};
    DailyPacks();
    static DailyPacks& Ins() { return eng::ins<DailyPacks>(); }

    std::vector<GiftStruct> GetPacks(DailyGiftPackType);
    std::int64_t GetPartRemainTime(DailyGiftPackType);  // seconds until new ones come
    bool HasFreeNow(DailyGiftPackType);
    eng::Task<bool> Take(int pack);

    // Presents for days with a purchase, one after another
    struct Stage {
        int Number{};             // as reports know it
        int NeedDay{}, Reward{};  // DropCfg
        enum State { Taken, Ready, NotYet } State{};
    };
    std::vector<Stage> GetStages();
    std::int64_t GetMonthRemainTime();
    int GetDays();
    bool TakeStage();  // the next one

    bool ShouldShowMainRedDot();
    std::optional<std::function<void()>> Deliver(int pack);  // a paid one

private:
    void UpdateRefreshTime();
    void UpdateRewardProgress();

    DailyGiftPackData& data_;
};

void RegisterDailyPacks();

}
