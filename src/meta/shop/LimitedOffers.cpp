#include "meta/shop/LimitedOffers.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/activities/Carnival.h"
#include "meta/common/GameRules.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/FirstRecharge.h"
#include "meta/shop/FundTools.h"
#include "meta/shop/GiftPackPush.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/PayTool.h"
#include "meta/shop/PiggyBank.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz {
namespace {

constexpr int highestFirstPurchase = 3;  // FirstRechargeCfg: it holds the same gift
constexpr int afterLevel = 1;            // ShopGiftPackCfg.UnlockConditonType

PlayerDB& Player() { return PlayerManager::Ins().PlayerData; }

}

PotatoGift GetPotatoGift() {
    const auto row = DataManager::GlobalCfgs(GlobalConfig::PotatoGift).Ints();
    return row.size() < 3 ? PotatoGift{} : PotatoGift{row[0], row[1], row[2]};
}

bool CheckPotatoGiftShow() {
    const auto& player = Player();
    return player.IsPotatoGiftBuy != 1 && !std::ranges::count(*player.NewFirstRechargeBuyIds, highestFirstPurchase) &&
           GetPotatoGiftSeconds() > 0;
}

int GetPotatoGiftSeconds() {
    const auto& seen = *Player().PotatoGiftPopTime;
    const int all = GetPotatoGift().Hours * 3600;
    return seen.empty() ? all : int(CommonTools::TimeList2Date(seen) + all - CommonTools::GetUtcTimeStamp());
}

void StartPotatoGift() {
    if (Player().PotatoGiftPopTime->empty())
        TimeManager::Ins().WhenSet(
            [] { Player().PotatoGiftPopTime = CommonTools::Date2TimeList(CommonTools::GetUtcTimeStamp()); });
}

BossTreasure BossTreasureShow() {
    const auto& player = Player();
    const auto& packs = TableManager::Ins().Rows<ShopGiftPackCfg>();
    for (const auto& [id, openedAt] : *player.BossTreasurePopDic) {
        const auto* pack = TableManager::Ins().Find<ShopGiftPackCfg>(id);
        if (!pack || std::ranges::count(*player.BuyBossTreasureIds, id)) continue;
        const auto left = CommonTools::TimeList2Date(openedAt) + pack->Duration * 60 - CommonTools::GetUtcTimeStamp();
        if (left > 0) return {id, int(left), false};
    }
    for (const auto& pack : packs)
        if (pack.Part == int(EGiftType::BossTreasure) && pack.UnlockConditonType == afterLevel &&
            pack.ConditonPara <= CommonTools::GetCurPassLv() && !player.BossTreasurePopDic->has(pack.ID))
            return {pack.ID, 0, true};
    return {};
}

void StartBossTreasure(int pack) {
    if (Player().BossTreasurePopDic->has(pack)) return;
    TimeManager::Ins().WhenSet([pack] {
        Player().BossTreasurePopDic.Edit()[pack] = CommonTools::Date2TimeList(CommonTools::GetUtcTimeStamp());
    });
}

static void CountBossTreasure(int pack) {
    Player().BuyBossTreasureIds.Edit().push_back(pack);
    TASDK::Ins().Track(ta::BossPackBuy{pack});
}

eng::Task<bool> BuyBossTreasure(const ShopGiftPackCfg& pack, std::function<void()> left) {
    if (GiftPackTool::IsForFilm(pack)) co_return false;  // its price is missing
    const GiftPackTool::PackReasons reasons{Reason::BossTreasureConsume, Reason::BossTreasureReceive};
    if (!co_await GiftPackTool::Buy(pack, std::to_string(pack.ID), reasons, std::move(left))) co_return false;
    if (GiftPackTool::PriceOf(pack).Kind != GiftPackTool::PackPrice::Money) CountBossTreasure(pack.ID);
    co_return true;
}

void RegisterOffers() {
    auto& shop = PayTool::Ins();
    shop.OnPaid(PurchaseType::PotatoGift, [](const PayTool::Order&, const OrderExtData&) {
        auto show = GiftPackTool::GiveDrop(GetPotatoGift().Drop, Reason::PotatoGiftReceive, GiftPackTool::Met::New);
        if (show) Player().IsPotatoGiftBuy = 1;
        return show;
    });
    shop.OnPaid(PurchaseType::BossTreasure, [](const PayTool::Order&, const OrderExtData& ext) {
        const int pack = eng::parseInt(ext.Ext);
        auto show = GiftPackTool::Deliver(pack, Reason::BossTreasureReceive);
        if (show) CountBossTreasure(pack);
        return show;
    });
    Carnival::Register();
    FirstRecharge::Register();
    FundTools::Register();
    GiftPackPush::Register();
    PiggyBank::Register();
}

}
