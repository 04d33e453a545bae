#include "meta/tasks/SevenDays.h"

#include "data/sdk/TASDK.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/PayTool.h"
#include "meta/tasks/TaskManager.h"

#include <algorithm>
#include <fmt/format.h>

namespace ZavUroz::SevenDays {
using List = TaskManager::List;
namespace {

constexpr std::int64_t day = 86400;

int PartOf(int day) { return int(EGiftType::SevenWelfare1) + day; }
auto& Player() { return PlayerManager::Ins().PlayerData; }
bool IsNew(const GiftStruct& gift) { return gift.Id && !std::ranges::count(*Player().OldGift, gift.Id); }

const Listed gifts{RedDot{PlayerSystemUnlock::Task7Day, [] {
                              for (int day = 0; day <= GetToday(); day++)
                                  if (GiftPackTool::HasFreeNow(PartOf(day)) || IsNew(GetGift(day)))
                                      return GetSecondsLeft() > 0;
                              return false;
                          }}};

}

std::int64_t GetSecondsLeft() { return std::max<std::int64_t>(days * day - PlayerManager::Ins().GetSevenTime(), 0); }

bool IsOpen() {
    return PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Task7Day, nullptr, true) && GetSecondsLeft() > 0;
}

int GetToday() { return int(std::clamp<std::int64_t>(PlayerManager::Ins().GetSevenTime() / day, 0, days - 1)); }

bool HasTask(int day) {
    const auto tasks = TaskManager::Ins().GetTasks(List::SevenDayTask, day + 1);
    return std::ranges::count(tasks, TaskDefine::State::Completed, &TaskItem::State) > 0;
}

bool HasGift(int day) {
    using GiftPackTool::PackPrice;
    for (const auto& gift : GiftPackTool::GetGiftCfg(PartOf(day), true, true)) {
        const auto price = GiftPackTool::PriceOf(*gift.Config).Kind;
        if (gift.ResidueNum && price == PackPrice::Free) return true;
        if (gift.ResidueNum && price == PackPrice::Money) return IsNew(gift);
    }
    return false;
}

GiftStruct GetGift(int day) {
    const auto gifts = GiftPackTool::GetGiftCfg(PartOf(day), true, true);
    return gifts.empty() ? GiftStruct{} : gifts[0];
}

// A later day's offer stays longer: its Duration counts once for each day up to it.
std::int64_t GetGiftSecondsLeft(int day) {
    const auto* pack = GetGift(day).Config;
    if (!pack) return 0;
    const std::int64_t end = std::int64_t{day + 1} * 60 * pack->Duration;
    return std::max<std::int64_t>(end - PlayerManager::Ins().GetSevenTime(), 0);
}

void SeeGift(int day) {
    const int gift = GetGift(day).Id;
    if (!std::ranges::count(*Player().OldGift, gift)) Player().OldGift.Edit().push_back(gift);
}

eng::Task<bool> BuyGift(int day, std::function<void()> left) {
    const auto* pack = GetGift(day).Config;
    if (!pack) co_return false;
    if (!co_await GiftPackTool::BuyOrWatch(*pack, {"SevenTaskGiftBuy", Reason::SevenTaskGiftReceive}, std::move(left)))
        co_return false;
    TASDK::Ins().Track(ta::Task7DayBuy{pack->ID});
    co_return true;
}

bool HasLeft() {
    return TimeManager::Ins().IsSet() && !GetSecondsLeft() && TaskManager::Ins().HasRewards(List::SevenDayTask);
}

// First the tasks with their points, then all baskets that these reach. He sees what both have brought.
void TakeLeft() {
    auto& tasks = TaskManager::Ins();
    ShowRewardStruct paid;
    for (const auto& task : tasks.GetTasks(List::SevenDayTask)) {
        if (!tasks.ReceiveTask(List::SevenDayTask, task.TaskId)) continue;
        for (const auto& reward : task.RewardList)
            if (reward.Id != ItemId::SevenDayActivity) paid.RewardDic[reward.Id] += reward.Num;
    }
    if (!paid.RewardDic.empty()) SimTools::ShowReward(paid, "");
    tasks.ReceiveBoxes(List::SevenDayTask);
}

void Register() {
    PayTool::Ins().OnPaid(PurchaseType::SevenDayActivity, [](const PayTool::Order&, const OrderExtData& ext) {
        const int pack = GiftPackTool::PackOf(ext.Ext);
        if (!pack) eng::log(eng::Level::Error, fmt::format("参数错误:{} (the order names no pack)", ext.Ext));
        return pack ? GiftPackTool::Deliver(pack, Reason::SevenTaskGiftReceive) : std::nullopt;
    });
}
}
