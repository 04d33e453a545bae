#include "meta/activities/GiftChainManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr int chained = 1;  // ShopGiftPackCfg.GiftType

const Listed chain{
    Activity{.Type = EActivityType::EndlessGift,
             .Begin = [](const ActiveCenterCfg& round) { GiftChainManager::Ins().Data.ActiveCenterId = round.ID; },
             .End = [] { GiftChainManager::Ins().Reset(); },
             .HasNews = [] { return GiftChainManager::Ins().HasNews(); }}};

const std::vector<ShopGiftPackCfg>& Packs() { return TableManager::Ins().Rows<ShopGiftPackCfg>(); }

}

GiftChainManager::GiftChainManager() : Data(LocalDataManager::Ins().GetData<EndlessGiftData>()) {}

// "100206;26022": the gift, and the round in which it was bought.
void GiftChainManager::Init() {
    PayTool::Ins().OnPaid(PurchaseType::EndlessGift, [this](const PayTool::Order&, const OrderExtData& ext) {
        const auto comma = ext.Ext.find(';');
        const bool hasRound = comma != std::string::npos;
        return Deliver(eng::parseInt(ext.Ext.substr(0, comma)),
                       hasRound ? eng::parseInt(ext.Ext.substr(comma + 1)) : int(Data.ActiveCenterId));
    });
}

void GiftChainManager::Reset() {
    Data.Stall = 1;
    const auto* round = TableManager::Ins().Find<ActiveCenterCfg>(Data.ActiveCenterId);
    for (const auto& gift : Packs())
        if (gift.GiftType == chained || (round && gift.Part == round->RoundID))
            PlayerManager::Ins().PlayerData.GiftTimes.Edit()[gift.ID] = 0;
}

std::vector<const ShopGiftPackCfg*> GiftChainManager::GetGifts() {
    std::vector<const ShopGiftPackCfg*> gifts;
    if (const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::EndlessGift))
        for (const auto& gift : Packs())
            if (gift.Part == round->RoundID) gifts.push_back(&gift);
    std::ranges::stable_sort(gifts, {}, &ShopGiftPackCfg::Stall);
    return gifts;
}

GiftChainManager::Price GiftChainManager::PriceOf(const ShopGiftPackCfg& gift) { return Price(gift.Price.at(0)); }

bool GiftChainManager::CanTake(const ShopGiftPackCfg& gift) const {
    if (PlayerManager::Ins().GetGiftTimes(gift.ID) >= gift.LimitNum) return false;
    if (gift.GiftType != chained || Data.Stall >= gift.Stall) return true;
    SimTools::Refuse("Common_Get_Rewards_Before");
    return false;
}

eng::Task<bool> GiftChainManager::Take(const ShopGiftPackCfg& gift) {
    if (!CanTake(gift) || !Goods::CanGiveDrop(gift.Reward)) co_return false;
    const int round = Data.ActiveCenterId;
    const auto give = [this, &gift, round] {
        if (const auto show = Deliver(gift.ID, round)) Displays::Ins().AfterSave(*show);
    };
    switch (PriceOf(gift)) {
    case Money: co_return co_await PayTool::Ins().Pay(gift.Price.at(1), fmt::format("{};{}", gift.ID, round));
    case Film:
        co_return co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
            LanguageManager::Ins().GetString("AD_WATCH_Common"), [give] {
                constexpr int endlessGift = 14;
                give();
                TASDK::Ins().Track(ta::AdPlaySuccess{.ad_type_id = endlessGift});
            });
    case Free: give(); co_return true;
    }
    co_return false;
}

std::optional<std::function<void()>> GiftChainManager::Deliver(int gift, int round) {
    const auto show = GiftPackTool::Deliver(gift, Reason::EndlessRewardReceive);
    if (!show) return std::nullopt;
    const auto gifts = GetGifts();
    const auto taken = std::ranges::find(gifts, gift, &ShopGiftPackCfg::ID);
    auto& player = PlayerManager::Ins();
    if (round != Data.ActiveCenterId || taken == gifts.end())
        player.PlayerData.GiftTimes.Edit()[gift]--;  // of a round that is over: this one has a chain of its own
    else if ((*taken)->Stall < Data.Stall && player.GetGiftTimes(gift) <= (*taken)->LimitNum)
        Data.Stall += 1;  // he may have it more than once, and each time is a step
    // On to the first that he has not had: one that was paid twice skips no other.
    for (const auto* next : gifts)
        if (next->Stall == Data.Stall && player.GetGiftTimes(next->ID) > 0) Data.Stall += 1;
    return show;
}

bool GiftChainManager::HasNews() const {
    return std::ranges::any_of(GetGifts(), [this](const ShopGiftPackCfg* gift) {
        return gift->Stall == Data.Stall && PriceOf(*gift) != Money;
    });
}

}
