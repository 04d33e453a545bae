#include "meta/activities/Carnival.h"

#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/PayTool.h"
#include "meta/tasks/TaskManager.h"

#include <fmt/format.h>

namespace ZavUroz::Carnival {
namespace {
constexpr int kind = 2, ofCarnival = 1;  // ActivitStartTime, ActivityExchangeCfg.Activity
constexpr std::int64_t day = 86400;

std::int64_t Since() {
    const int* start = PlayerManager::Ins().PlayerData.ActivitStartTime->find(kind);
    return start ? *start : 0;
}

}

void ReportLanterns(int before, const char* reason) {
    const int now = SimDataManager::Ins().GetResItemNum(ItemId::CarnivalItems);
    if (now == before) return;
    TASDK::Ins().Track(ta::CarnivalItemChange{.carnival_item_change_num = std::abs(now - before),
                                              .carnival_item_change_isadd = now > before ? 1 : -1,
                                              .carnival_item_change_bef = before,
                                              .carnival_item_change_aft = now,
                                              .carnival_item_change_reason = reason});
}

void Begin() {
    PlayerManager::Ins().PlayerData.ActivitStartTime.Edit()[kind] = int(TimeManager::Ins().GetCurSeconds());
    TaskManager::Ins().BeginCarnival();
}
std::int64_t GetEnd() { return Since() + GameConfig::ActivitySwitch::CarnivalDuration * day; }
std::int64_t GetTaskEnd() { return Since() + GameConfig::ActivitySwitch::CarnivalTaskDuration * day; }

int GetMost(const ExchangeStruct& exchange) {
    return std::min(exchange.NeedHasNum / std::max(exchange.NeedShow.Number, 1), exchange.ResidueTimes);
}

bool Exchange(int id, int times) {
    const auto all = CommonTools::GetExchangeCfg(ofCarnival);
    const auto row = std::ranges::find(all, id, &ExchangeStruct::ID);
    if (row == all.end() || times < 1 || times > GetMost(*row)) return false;
    auto& ledger = SimDataManager::Ins();
    const int before = ledger.GetResItemNum(ItemId::CarnivalItems);
    if (!ledger.Spend(row->NeedShow.Id, times * row->NeedShow.Number, Reason::CarnivalExchangeConsume)) return false;
    PlayerManager::Ins().PlayerData.ExchangeTimes.Edit()[id] += times;
    ShowRewardStruct got;
    got.RewardDic[row->RwdShow.Id] = times * row->RwdShow.Number;
    got.IsAddRwd = true;
    SimTools::ShowReward(got, Reason::CarnivalExchangeReceive);
    ReportLanterns(before, "exchange");
    TASDK::Ins().Track(ta::CarnivalExchange{.carnival_exchange_id = id, .carnival_exchange_num = times});
    RedDots::Ins().Renew();
    return true;
}

static std::optional<std::function<void()>> Deliver(int pack) {
    const int before = SimDataManager::Ins().GetResItemNum(ItemId::CarnivalItems);
    auto show = GiftPackTool::Deliver(pack, Reason::CarnivalGiftReceive);
    ReportLanterns(before, "giftpack");
    return show;
}

eng::Task<bool> TakeGift(const GiftStruct& gift) {
    const auto price = GiftPackTool::PriceOf(*gift.Config);
    if (gift.ResidueNum < 1) co_return false;
    if (price.Kind == GiftPackTool::PackPrice::Money)
        co_return co_await PayTool::Ins().Pay(price.Id, fmt::format("{};{}", price.Id, gift.Id));
    if (!GiftPackTool::IsForFilm(*gift.Config)) co_return false;
    co_return co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog("", [pack = gift.Id] {
        if (const auto show = Deliver(pack)) Displays::Ins().AfterSave(*show);
    });
}

void Register() {
    PayTool::Ins().OnPaid(PurchaseType::CarnivalGift, [](const PayTool::Order&, const OrderExtData& ext) {
        int pack = GiftPackTool::PackOf(ext.Ext);  // older orders name their price alone
        for (const auto& gift : GiftPackTool::GetGiftCfg(int(EGiftType::Carnival), false, false))
            if (!pack && GiftPackTool::PriceOf(*gift.Config).Id == ext.FuncId) pack = gift.Id;
        return Deliver(pack);
    });
}

}
