#include "meta/shop/FirstRecharge.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/DataManager.h"

namespace ZavUroz::FirstRecharge {
using CommonTools::GetUtcTimeStamp, CommonTools::TimeList2Date;
namespace {

constexpr int mainStep = 1;
constexpr std::int64_t daySeconds = 86400;

auto& Player() { return PlayerManager::Ins().PlayerData; }
const std::vector<FirstRechargeCfg>& Steps() { return TableManager::Ins().Rows<FirstRechargeCfg>(); }

bool IsTaken(int step, int day) {
    const auto* taken = Player().NewFirstRechargeReceive->find(step);
    return taken && std::ranges::count(*taken, day);
}

void Note(int step) {
    Player().NewFirstRechargeBuyIds.Edit().push_back(step);
    Player().NewFirstRechargeBuyTime.Edit()[step] = CommonTools::Date2TimeList(GetUtcTimeStamp());
}

// Somebody may have paid for a step twice, when the first payment took long. He gets the second one at once, and the
// days of the first one go on.
void Open(const FirstRechargeCfg& step, std::vector<PayTool::Show>& shows) {
    if (!IsBought(step.ID)) return Note(step.ID);
    for (const int drop : step.Reward)
        if (auto show = GiftPackTool::GiveDrop(drop, Reason::FirstChargeRewardReceive)) shows.push_back(*show);
}

std::optional<PayTool::Show> Deliver(const PayTool::Order&, const OrderExtData& ext) {
    const bool isAll = ext.FuncId == DataManager::GlobalCfgs(GlobalConfig::AllFirstMoneyId).Int();
    std::vector<const FirstRechargeCfg*> steps;
    for (const auto& step : Steps())
        if ((isAll || step.ID == eng::parseInt(ext.Ext)) && !step.Reward.empty()) steps.push_back(&step);
    const auto canGive = [](const auto* step) { return std::ranges::all_of(step->Reward, Goods::CanGiveDrop); };
    if (steps.empty() || !std::ranges::all_of(steps, canGive)) return std::nullopt;
    std::vector<PayTool::Show> shows;
    for (const auto* step : steps) Open(*step, shows);
    RedDots::Ins().Renew();
    return [shows] {
        for (const auto& show : shows) show();
    };
}

}

bool IsBought(int step) { return std::ranges::count(*Player().NewFirstRechargeBuyIds, step); }

// The next present waits from midnight on, in UTC, as soon as the server has told the time.
int DaysUntil(int step, int day) {
    const auto* bought = TimeManager::Ins().IsSet() ? Player().NewFirstRechargeBuyTime->find(step) : nullptr;
    const std::int64_t since = bought ? GetUtcTimeStamp() / daySeconds - TimeList2Date(*bought) / daySeconds : 0;
    return int(std::max<std::int64_t>(day - since, 0));
}

FirstRechargeState StateOf(int step, int day) {
    if (!IsBought(step)) return FirstRechargeState::Lock;
    if (IsTaken(step, day)) return FirstRechargeState::Received;
    return DaysUntil(step, day) ? FirstRechargeState::Lock : FirstRechargeState::CanReceive;
}

bool Receive(int step, int day) {
    const auto* row = TableManager::Ins().Row<FirstRechargeCfg>(step);
    if (!row || day < 0 || day >= std::ssize(row->Reward) || StateOf(step, day) != FirstRechargeState::CanReceive)
        return false;
    ShowRewardStruct present;
    present.RewardDic = RewardTools::RollDrop(row->Reward[std::size_t(day)]).items;
    present.IsAddRwd = true;
    if (present.RewardDic.empty()) return false;  // it waits for its table
    auto& taken = Player().NewFirstRechargeReceive.Edit()[step];
    taken.push_back(day);
    std::ranges::sort(taken);
    SimTools::ShowReward(present, Reason::FirstChargeRewardReceive);
    RedDots::Ins().Renew();
    return true;
}

bool CanReceive(int step) {
    const auto* row = TableManager::Ins().Find<FirstRechargeCfg>(step);
    for (int day = 0; row && day < std::ssize(row->Reward); day++)
        if (StateOf(step, day) == FirstRechargeState::CanReceive) return true;
    return false;
}

bool CheckFirstRechargeReceive() { return CanReceive(mainStep); }

// It goes with the last present of the first step, but never while another one that was paid for still waits.
bool IsOffered() {
    if (Steps().empty()) return false;
    return !IsBought(mainStep) || std::ranges::any_of(Steps(), [](const FirstRechargeCfg& step) {
        const auto* taken = Player().NewFirstRechargeReceive->find(step.ID);
        return IsBought(step.ID) && (taken ? taken->size() : 0) < step.Reward.size();
    });
}

bool CanPop() {
    if (Steps().empty()) return false;
    const auto& shown = *Player().FirstRechargePopTime;
    const auto& clock = TimeManager::Ins();
    if (!clock.IsSet() || (!shown.empty() && TimeList2Date(clock.GetPreUtc8()) - TimeList2Date(shown) < daySeconds))
        return false;
    return !IsBought(mainStep) || CheckFirstRechargeReceive();
}

void ResetShowTime() {
    TimeManager::Ins().WhenSet([] { Player().FirstRechargePopTime = TimeManager::Ins().GetPreUtc8(); });
}

void CheckFirstRecharge() {
    if (IsBought(mainStep)) return;
    Note(mainStep);
    RedDots::Ins().Renew();
}

void Register() { PayTool::Ins().OnPaid(PurchaseType::FirstRecharge, Deliver); }

}
