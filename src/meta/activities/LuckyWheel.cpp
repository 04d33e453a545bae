#include "meta/activities/LuckyWheel.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/Goods.h"
#include "meta/tables/ItemTables.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

const Listed wheel{Activity{.Type = EActivityType::DragonTreasure,
                            .Begin =
                                [](const ActiveCenterCfg& round) {
                                    LuckyWheel::Ins().Reset();
                                    LuckyWheel::Ins().Data.ActiveCenterId = round.ID;
                                },
                            .End = [] { LuckyWheel::Ins().Reset(); },
                            .HasNews = [] { return LuckyWheel::Ins().HasNews(); },
                            .TakeLeft = [] { return LuckyWheel::Ins().GetPresents().TakeAll(); }}};

const IntRows& PlacesOf(const ActiveSecretTreasureCfg& round) {
    static const IntRows none;
    const auto* drop = TableManager::Ins().Row<DropCfg>(round.TurntableReward);
    return drop ? drop->RandomDropItem : none;
}

std::vector<RewardShow> Give(const ItemCounts& items, std::string_view reason) {
    const ItemCounts rewards = RewardTools::CalRandomItems(items);
    RewardTools::ReceiveCommonItemDict(rewards, reason);
    return RewardTools::CommonItemDict2RewardShowList(rewards);
}

}

LuckyWheel::LuckyWheel() : Data(LocalDataManager::Ins().GetData<WheelDrawData>()) {}

const ActiveSecretTreasureCfg* LuckyWheel::Round() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::DragonTreasure);
    return round ? TableManager::Ins().Row<ActiveSecretTreasureCfg>(round->RoundID) : nullptr;
}

void LuckyWheel::Reset() {
    Data.LuckyValue = 0;
    Data.DrawCount = 0;
    Data.AlreadyGetRewards.Edit().clear();
    Data.LastFreeDrawTime = 0;
    Data.ExchangeCount.Edit().clear();
}

// ---- Turns ----

std::vector<RewardShow> LuckyWheel::GetPlaces() {
    std::vector<RewardShow> places;
    if (const auto* round = Round())
        for (const auto& row : PlacesOf(*round)) places.push_back(RewardTools::GetRewardShowById(row.at(0), row.at(1)));
    return places;
}

std::int64_t LuckyWheel::GetSecondsToFree() const {
    constexpr std::int64_t hour = 3600;
    const auto* round = Round();
    if (!round || !Data.LastFreeDrawTime || CommonTools::IsAhead(Data.LastFreeDrawTime)) return 0;
    const std::int64_t next = Data.LastFreeDrawTime + round->FreeTime * hour + 1;
    return std::max<std::int64_t>(0, next - TimeManager::Ins().GetCurSeconds());
}

IdAndCount LuckyWheel::GetPrice(int times) const {
    const auto* round = Round();
    if (!round || round->Consume.size() < 2) return {};
    const IdAndCount price = round->Consume[times == 1 ? 0 : 1];
    return {price.id, times == 1 && !GetSecondsToFree() ? 0 : price.count};
}

std::vector<WheelTurn> LuckyWheel::Turn(int times) {
    const auto* round = Round();
    if (!round || !TimeManager::Ins().IsSet() || !Goods::CanGiveDrop(round->TurntableReward)) return {};
    const auto price = GetPrice(times);
    const bool isFree = times == 1 && !GetSecondsToFree();
    if (!SimTools::SpendOrRefuse(price.id, price.count, Reason::WheelDrawOpenConsume)) return {};
    if (isFree) Data.LastFreeDrawTime = TimeManager::Ins().GetCurSeconds();

    std::vector<WheelTurn> turns;
    for (int i = 0; i < times; i++) turns.push_back(TurnOnce(*round));
    LocalDataManager::Ins().CheckSave();

    ta::DragonTreasureDraw report{.draw_type = isFree       ? 0
                                               : times == 1 ? 1
                                                            : 2,
                                  .draw_total = Data.DrawCount,
                                  .draw_reward = {},
                                  .draw_luck = Data.LuckyValue,
                                  .dragon_crystal = SimDataManager::Ins().GetResItemNum(round->FinalReward)};
    for (const auto& turn : turns)
        for (const auto& reward : turn.Rewards) report.draw_reward.push_back({reward.Id, reward.Number});
    TASDK::Ins().Track(report);
    return turns;
}

WheelTurn LuckyWheel::TurnOnce(const ActiveSecretTreasureCfg& round) {
    const IntRows& places = PlacesOf(round);
    if (Data.LuckyValue < round.LuckLimit) Data.LuckyValue += 1;
    Data.DrawCount += 1;
    if (Data.LuckyValue < round.LuckLimit) {
        DropResult drawn = RewardTools::RollDrop(round.TurntableReward);
        std::erase(drawn.hits, -1);
        for (const int hit : drawn.hits)
            if (places.at(std::size_t(hit)).at(0) == round.FinalReward) Data.LuckyValue = 0;
        return {drawn.hits, Give(drawn.items, Reason::WheelDrawOpenReceive)};
    }
    Data.LuckyValue = 0;
    const auto best = std::ranges::find_if(places, [&](const Ints& row) { return row.at(0) == round.FinalReward; });
    if (best == places.end()) {
        eng::log(eng::Level::Error,
                 fmt::format("未找到终极奖励，请检查ActiveSecretTreasure{}配置 (the best reward is not on the wheel)",
                             round.ID));
        return {};
    }
    ItemCounts reward;
    reward[round.FinalReward] = best->at(1);
    RewardTools::ReceiveCommonItemDict(reward, Reason::WheelDrawOpenReceive);
    return {{int(best - places.begin())}, RewardTools::CommonItemDict2RewardShowList(reward)};
}

// ---- Presents ----

Presents LuckyWheel::GetPresents() {
    static const IntRows none;
    const auto* round = Round();
    return {round ? round->TotalReward : none, Data.DrawCount, Data.AlreadyGetRewards, Reason::WheelDrawProgressReceive,
            [](int turns, int stage) {
                TASDK::Ins().Track(ta::DragonTreasureTotalDraw{turns, stage});
            }};
}

bool LuckyWheel::HasNews() { return Round() && (GetPresents().HasEarned() || !GetSecondsToFree()); }

// ---- Prizes ----

std::vector<const ActiveSecretTreasureExchangeCfg*> LuckyWheel::GetPrizes() {
    std::vector<const ActiveSecretTreasureExchangeCfg*> prizes;
    if (const auto* round = Round())
        for (const auto& prize : TableManager::Ins().Rows<ActiveSecretTreasureExchangeCfg>())
            if (prize.ExchangeID == round->ExchangeID) prizes.push_back(&prize);
    return prizes;
}

int LuckyWheel::GetLeft(const ActiveSecretTreasureExchangeCfg& prize) const {
    if (PlayerManager::HasIconOf(prize.Reward.id)) return 0;  // from an earlier fair
    const int* taken = Data.ExchangeCount->find(prize.ID);
    return std::max(0, prize.Limit - (taken ? *taken : 0));
}

std::vector<RewardShow> LuckyWheel::Swap(const ActiveSecretTreasureExchangeCfg& prize) {
    if (GetLeft(prize) < 1) {
        SimTools::Refuse("Tips_times_error_1");
        return {};
    }
    if (!Goods::CanGive({prize.Reward})) return {};
    const auto [item, price] = prize.Consume;
    const int held = SimDataManager::Ins().GetResItemNum(item);
    if (!SimTools::SpendOrRefuse(item, price, Reason::WheelDrawExchangeConsume)) return {};
    Data.ExchangeCount.Edit()[prize.ID]++;
    ItemCounts reward;
    reward[prize.Reward.id] = prize.Reward.count;
    const auto got = Give(reward, Reason::WheelDrawExchangeReceive);
    LocalDataManager::Ins().CheckSave();
    TASDK::Ins().Track(ta::DragonTreasureExchange{.exchange_item = prize.ID,
                                                  .dragon_crystal_bfo = held,
                                                  .dragon_crystal_use = price,
                                                  .dragon_crystal_aft = held - price});
    return got;
}

}
