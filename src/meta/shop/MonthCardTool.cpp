#include "meta/shop/MonthCardTool.h"

#include "data/sdk/ISSDK.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz::MonthCardTool {
using CommonTools::GetUtcTimeStamp;
namespace {

constexpr std::int64_t daySeconds = 86400, zoneSeconds = 8 * 3600;  // a day of the game begins at midnight UTC+8
constexpr int firstDiamondRow = 101, firstAdRow = 1;                // MonthlyCardCfg: week, month, season

std::int64_t DayOf(std::int64_t time) { return (time + zoneSeconds) / daySeconds; }

auto& DeadlineOf(MonthCardType type) {
    auto& player = PlayerManager::Ins().PlayerData;
    return type == MonthCardType::Diamond ? player.MonthCardDeadline : player.AdMonthCardDeadline;
}

void ShowRewards(const std::vector<RewardShow>& rewards) {
    if (auto& show = Displays::Ins().Rewards; show && !rewards.empty()) show(rewards, {}, "");
}
void ShowRewards(const ItemCounts& rewards) { ShowRewards(RewardTools::CommonItemDict2RewardShowList(rewards)); }

}

const MonthlyCardCfg* RowOf(MonthCardType type, MonthCardDurationType duration) {
    const int first = type == MonthCardType::Diamond ? firstDiamondRow : firstAdRow;
    const int place = int(duration) - int(MonthCardDurationType::Week);
    return place < 0 || place > 2 ? nullptr : TableManager::Ins().Find<MonthlyCardCfg>(first + place);
}

bool IsMonthCardValid(MonthCardType type) { return MainGame::IsMonthCardValid(DeadlineOf(type)); }
bool IsForEver(MonthCardType type) { return DeadlineOf(type) == forEver; }

std::int64_t CalDuration(MonthCardType type, MonthCardDurationType duration) {
    if (duration == MonthCardDurationType::Forever) return forEver;
    const auto* row = RowOf(type, duration);
    return row ? row->Day * daySeconds : 0;
}

void UpdateMonthCardDeadline(MonthCardType type, std::int64_t duration, bool isForever) {
    auto& deadline = DeadlineOf(type);
    if (deadline == forEver) return;
    if (isForever)
        deadline = forEver;
    else
        deadline = std::max<std::int64_t>(*deadline, GetUtcTimeStamp()) + duration;
}

// The day on which the card ends is his if he was told of it before. All wait while a table lacks what they bring.
static int DaysWaiting(std::int64_t told) {
    const auto& player = PlayerManager::Ins().PlayerData;
    const std::int64_t end = player.MonthCardDeadline, last = DayOf(player.LastMonthCardReceiveTime);
    const auto* card = RowOf(MonthCardType::Diamond, MonthCardDurationType::Week);
    if (end == 0 || !TimeManager::Ins().IsSet() || !card || !Goods::CanGive(card->DayReward)) return 0;
    const std::int64_t days = end < told ? DayOf(end) - last - 1 : DayOf(std::min(end, GetUtcTimeStamp())) - last;
    return int(std::max<std::int64_t>(days, 0));
}

int CheckMonthCardCanReceive() { return DaysWaiting(GetUtcTimeStamp()); }

ItemCounts GetDayRewards(int days) {
    ItemCounts rewards;
    const auto* row = RowOf(MonthCardType::Diamond, MonthCardDurationType::Week);
    if (!row || days < 1) return rewards;
    for (const auto& [item, count] : row->DayReward) rewards[item] += count * days;
    return rewards;
}

// It runs longer by so much. The days that wait are claimed with it, and so is the first one of a new card. Only a
// diamond card has such days.
static ItemCounts Extend(MonthCardType type, std::int64_t duration, bool isForever = false) {
    auto& player = PlayerManager::Ins().PlayerData;
    const bool isNew = !IsMonthCardValid(type);
    ItemCounts rewards;
    if (type == MonthCardType::Diamond) {
        const int days = CheckMonthCardCanReceive() + isNew;
        rewards = GetDayRewards(days);
        if (days > 0) player.LastMonthCardReceiveTime = GetUtcTimeStamp();
    }
    if (const auto* week = RowOf(type, MonthCardDurationType::Week); isNew && week) {
        const int missing =
            week->GainParagram3 + GameConfig::Level::TicketLimit - SimDataManager::Ins().GetResItemNum(ItemId::Ticket);
        if (const int more = std::min(missing, week->GainParagram3); more > 0)
            SimDataManager::Ins().Add(ItemId::Ticket, more, {Reason::MonthCardGiveTicket});
    }
    UpdateMonthCardDeadline(type, duration, isForever);
    return rewards;
}

ItemCounts AddMonthCard(MonthCardType type, MonthCardDurationType duration) {
    ItemCounts rewards = Extend(type, CalDuration(type, duration), duration == MonthCardDurationType::Forever);
    if (const auto* row = RowOf(type, duration); row && row->BuyReward.id)
        rewards[row->BuyReward.id] += row->BuyReward.count;
    RewardTools::ReceiveCommonItemDict(rewards, Reason::MonthCard);
    return rewards;
}

ItemCounts ClaimDays(std::int64_t told) {
    auto& player = PlayerManager::Ins().PlayerData;
    const ItemCounts rewards = GetDayRewards(DaysWaiting(told));
    if (rewards.empty()) return rewards;
    player.LastMonthCardReceiveTime = std::min<std::int64_t>(player.MonthCardDeadline, GetUtcTimeStamp());
    RewardTools::ReceiveCommonItemDict(rewards, Reason::MonthCardReward);
    return rewards;
}

CardExchange GetExchange() {
    constexpr int row = 100;  // MonthlyCardCfg
    const auto* card = TableManager::Ins().Row<MonthlyCardCfg>(row);
    if (!card || card->PriceId.size() < 3) return {};
    return {card->PriceId[1], card->PriceId[2], card->Day};
}

bool CanExchange() {
    const auto offer = GetExchange();
    return offer.Days > 0 && !IsForEver(MonthCardType::Diamond) && SimTools::SubResCheck(offer.Item, offer.Count) == 0;
}

bool Exchange(std::function<void()> left) {
    const auto offer = GetExchange();
    const int held = SimDataManager::Ins().GetResItemNum(offer.Item);
    if (offer.Days < 1 || !TimeManager::Ins().IsSet()) return false;
    if (IsForEver(MonthCardType::Diamond)) return SimTools::Refuse("VIP_for_ever"), false;
    if (SimTools::RefuseLack(offer.Item, offer.Count, "Tips_item_error_1", std::move(left))) return false;
    SimDataManager::Ins().Spend(offer.Item, offer.Count, Reason::MonthCardExchangeConsume);
    const ItemCounts rewards = Extend(MonthCardType::Diamond, offer.Days * daySeconds);
    RewardTools::ReceiveCommonItemDict(rewards, Reason::MonthCard);
    Displays::Ins().AfterSave([rewards] { ShowRewards(rewards); });
    TASDK::Ins().Track(ta::VipExchange{held, offer.Count, held - offer.Count});
    return true;
}

void Item2MonthCard(int item, int count) {
    const auto duration = item == ItemId::VipMonthCard     ? MonthCardDurationType::Month
                          : item == ItemId::VipSeasonCard  ? MonthCardDurationType::Season
                          : item == ItemId::VipForeverCard ? MonthCardDurationType::Forever
                                                           : MonthCardDurationType::Week;
    std::vector<RewardShow> rewards;  // of each card by itself
    for (int i = 0; i < count; i++)
        for (const auto type : {MonthCardType::Diamond, MonthCardType::AD})
            std::ranges::move(RewardTools::CommonItemDict2RewardShowList(AddMonthCard(type, duration)),
                              std::back_inserter(rewards));
    const auto show = [rewards] { ShowRewards(rewards); };
    Displays::Ins().AfterSave([show] { Displays::Ins().AfterSave(show); });  // what has brought the card comes first
}

void Register() {
    SDK::Ads::ISSDK::Ins().Spare([] { return IsMonthCardValid(MonthCardType::AD); });
    TASDK::Ins().OnRefresh([](auto& player) { player.is_vip = IsMonthCardValid(MonthCardType::Diamond); });
    for (const int card : {ItemId::VipWeekCard, ItemId::VipMonthCard, ItemId::VipSeasonCard, ItemId::VipForeverCard})
        SimDataManager::Ins().OnItem(card, Item2MonthCard);
    auto& shop = PayTool::Ins();
    const auto deliver = [](MonthCardType type) {
        return [type](const PayTool::Order&, const OrderExtData& ext) -> std::optional<PayTool::Show> {
            const auto duration = MonthCardDurationType(eng::parseInt(ext.Ext));
            const auto* card = RowOf(type, duration);
            if (!card || card->Day < 1 || !Goods::CanGive({card->BuyReward})) return std::nullopt;
            const auto* week = RowOf(type, MonthCardDurationType::Week);  // for all of them it says what a day brings
            if (type == MonthCardType::Diamond && (!week || !Goods::CanGive(week->DayReward))) return std::nullopt;
            return [rewards = AddMonthCard(type, duration)] { ShowRewards(rewards); };
        };
    };
    shop.OnPaid(PurchaseType::AdMonthCard, deliver(MonthCardType::AD));
    shop.OnPaid(PurchaseType::MonthCard, deliver(MonthCardType::Diamond));
}

}
