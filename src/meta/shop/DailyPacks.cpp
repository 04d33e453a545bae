#include "meta/shop/DailyPacks.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/PayTool.h"

namespace ZavUroz {
using namespace CommonTools;

namespace {

const Listed gifts{RedDot{PlayerSystemUnlock::DailyGiftPack, [] { return DailyPacks::Ins().ShouldShowMainRedDot(); }}};

std::int64_t NextOf(DailyGiftPackType shelf, std::int64_t time) {
    return shelf == DailyGiftPackType::DailyGiftPack    ? NextDay(time)
           : shelf == DailyGiftPackType::WeeklyGiftPack ? NextWeek(time)
                                                        : NextMonth(time);
}

auto& Player() { return PlayerManager::Ins().PlayerData; }

// It costs nothing or a film, or lacks its price.
bool CallsHim(const ShopGiftPackCfg& pack) {
    return (pack.Price.empty() || pack.Price[0] == 0) && PlayerManager::Ins().GetGiftTimes(pack.ID) < pack.LimitNum;
}

// The presents of this month, as far as the player had come in the campaign when it began.
int HighestLoop() {
    int loop = 1;
    for (const auto& row : TableManager::Ins().Rows<RechargeAccumulatedCfg>())
        if (row.LoopUp <= CommonTools::GetCurPassLv()) loop = std::max(loop, row.Loop);
    return loop;
}

}

DailyPacks::DailyPacks() : data_(LocalDataManager::Ins().GetData<DailyGiftPackData>()) {}

// ---- Packs ----

void DailyPacks::UpdateRefreshTime() {
    if (!TimeManager::Ins().IsSet()) return;
    const std::int64_t now = GetUtcTimeStamp();
    for (const auto shelf : shelves) {
        const int part = int(shelf);
        const auto* renewed = data_.RefreshTimestampDict->find(part);
        const auto* loop = Player().GiftPackLoopDict->find(part);
        const bool isFirst = !renewed || !*renewed || !loop || !*loop;
        if (!isFirst && !IsAhead(*renewed) && NextOf(shelf, *renewed) > now) continue;
        if (GiftPackTool::GetGiftPackCfgs(part, 1).empty()) continue;  // their table has a slip: they come after it
        int next = 1;
        if (!isFirst) {
            Player().GiftPackRefreshCountDict.Edit()[part]++;
            next = std::max(GiftPackTool::GetShopGiftPackMaxLoop(part), 1);
            GiftPackTool::GiftTimesReset(part, next);
        }
        Player().GiftPackLoopDict.Edit()[part] = next;
        data_.RefreshTimestampDict.Edit()[part] = now;
    }
}

std::vector<GiftStruct> DailyPacks::GetPacks(DailyGiftPackType shelf) {
    UpdateRefreshTime();
    const auto* loop = Player().GiftPackLoopDict->find(int(shelf));
    auto packs = GiftPackTool::GetGiftCfg(int(shelf), true, true);
    std::erase_if(packs, [loop](const GiftStruct& pack) { return pack.Config->Loop != (loop ? *loop : 1); });
    for (auto& pack : packs) pack.Reddot = CallsHim(*pack.Config);
    return packs;
}

std::int64_t DailyPacks::GetPartRemainTime(DailyGiftPackType shelf) {
    UpdateRefreshTime();
    const std::int64_t now = GetUtcTimeStamp();
    const auto* renewed = data_.RefreshTimestampDict->find(int(shelf));
    return NextOf(shelf, renewed ? *renewed : now) - now;
}

bool DailyPacks::HasFreeNow(DailyGiftPackType shelf) {
    UpdateRefreshTime();
    const auto* loop = Player().GiftPackLoopDict->find(int(shelf));
    return std::ranges::any_of(GiftPackTool::GetGiftPackCfgs(int(shelf), loop ? *loop : 1),
                               [](const auto* pack) { return CallsHim(*pack); });
}

eng::Task<bool> DailyPacks::Take(int id) {
    const auto* row = TableManager::Ins().Row<ShopGiftPackCfg>(id);
    const auto isThis = [id](const GiftStruct& pack) { return pack.Id == id && pack.ResidueNum > 0; };
    if (!row || std::ranges::none_of(GetPacks(DailyGiftPackType(row->Part)), isThis)) co_return false;
    const bool isFilm = GiftPackTool::IsForFilm(*row);
    if (!co_await GiftPackTool::BuyOrWatch(*row, {"", Reason::DailyGiftReceive})) co_return false;
    constexpr int firstFilm = 15;  // ad_type_id of the daily one
    if (isFilm && row->Stall == 1)
        TASDK::Ins().Track(ta::AdPlaySuccess{firstFilm + row->Part - int(DailyGiftPackType::DailyGiftPack)});
    co_return true;
}

std::optional<std::function<void()>> DailyPacks::Deliver(int pack) {
    const auto show = GiftPackTool::Deliver(pack, Reason::DailyGiftReceive);
    if (!show) return show;
    UpdateRewardProgress();
    const std::int64_t now = GetUtcTimeStamp();
    if (!data_.RechargeTimestamp || NextDay(data_.RechargeTimestamp) < now || IsAhead(data_.RechargeTimestamp)) {
        data_.RechargeDay += 1;
        data_.RechargeTimestamp = int(now);
        TASDK::Ins().Track(ta::TotalRechargeChange{data_.RechargeDay, data_.RewardProgressLoop});
    }
    return show;
}

// ---- Presents for days with a purchase ----

void DailyPacks::UpdateRewardProgress() {
    // Without the table nobody could have what is left of the last month.
    if (!TimeManager::Ins().IsSet() || TableManager::Ins().Rows<RechargeAccumulatedCfg>().empty()) return;
    const int now = int(GetUtcTimeStamp());
    if (IsAhead(data_.RewardProgressTimestamp)) data_.RewardProgressTimestamp = now;
    const bool isFirst = !data_.RewardProgressTimestamp;
    if (!isFirst && NextMonth(data_.RewardProgressTimestamp) > now) return;
    data_.RewardProgressTimestamp = now;
    if (isFirst) return void(data_.RewardProgressLoop = 1);  // he may have bought something already
    while (TakeStage()) continue;                            // what he has left of the last month
    data_.RewardProgressLoop = HighestLoop();
    data_.RewardCount = data_.RechargeDay = data_.RechargeTimestamp = 0;
}

std::vector<DailyPacks::Stage> DailyPacks::GetStages() {
    UpdateRewardProgress();
    std::vector<Stage> stages;
    for (const auto& row : TableManager::Ins().Rows<RechargeAccumulatedCfg>()) {
        if (row.Loop != std::max<int>(data_.RewardProgressLoop, 1)) continue;
        stages.push_back({row.Stage, row.NeedDay, row.Reward,
                          int(stages.size()) < data_.RewardCount ? Stage::Taken
                          : data_.RechargeDay >= row.NeedDay     ? Stage::Ready
                                                                 : Stage::NotYet});
    }
    return stages;
}

std::int64_t DailyPacks::GetMonthRemainTime() { return NextMonth(GetUtcTimeStamp()) - GetUtcTimeStamp(); }

int DailyPacks::GetDays() {
    UpdateRewardProgress();
    return data_.RechargeDay;
}

bool DailyPacks::TakeStage() {
    const auto stages = GetStages();
    const auto next = std::ranges::find_if(stages, [](const Stage& stage) { return stage.State != Stage::Taken; });
    if (next == stages.end() || next->State != Stage::Ready) return false;
    const auto show = GiftPackTool::GiveDrop(next->Reward, Reason::DailyGiftReceive);
    if (!show) return false;
    data_.RewardCount += 1;
    Displays::Ins().AfterSave(*show);
    TASDK::Ins().Track(ta::TotalRechargeReward{next->Number, data_.RewardProgressLoop, next->Reward});
    return true;
}

bool DailyPacks::ShouldShowMainRedDot() {
    return std::ranges::count(GetStages(), Stage::Ready, &Stage::State) > 0 ||
           std::ranges::any_of(shelves, [this](DailyGiftPackType shelf) { return HasFreeNow(shelf); });
}

void RegisterDailyPacks() {
    PayTool::Ins().OnPaid(PurchaseType::DailyGift, [](const PayTool::Order&, const OrderExtData& ext) {
        return DailyPacks::Ins().Deliver(GiftPackTool::PackOf(ext.Ext));
    });
}

}
