#include "meta/shop/GiftPackTool.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

namespace ZavUroz::GiftPackTool {
namespace {

enum LoopCondition { Refreshes = 1, LevelsPassed };
constexpr int levelLock = 1;  // EGiftLockType
constexpr int onlyShown = 2;  // Price[0] of what nobody can buy

const std::vector<ShopGiftPackCfg>& Rows() { return TableManager::Ins().Rows<ShopGiftPackCfg>(); }

bool IsReached(const ShopGiftPackCfg& row) {
    const auto* refreshes = PlayerManager::Ins().PlayerData.GiftPackRefreshCountDict->find(row.Part);
    const int passed = CommonTools::GetCurPassLv();
    return std::ranges::all_of(row.LoopUp, [&](const Ints& condition) {
        if (condition.size() < 2) return true;
        if (condition[0] == Refreshes) return (refreshes ? *refreshes : 0) >= condition[1];
        return condition[0] != LevelsPassed || passed >= condition[1];
    });
}

// The first daily pack, so many times, whatever it costs after that
bool IsGivenAway(const ShopGiftPackCfg& row) {
    return row.Part == int(EGiftType::Daily) && row.Stall == 1 &&
           PlayerManager::Ins().GetGiftTimes(row.ID) < DataManager::GlobalCfgs(GlobalConfig::DailyFreeTimes).Int();
}

bool IsOfEvent(const ShopGiftPackCfg& row) {
    constexpr int first = int(EGiftType::SevenWelfare1), last = first + 6;
    return row.Part == int(EGiftType::Carnival) || (row.Part >= first && row.Part <= last);
}

// Without a limit it never is.
bool IsSoldOut(const ShopGiftPackCfg& row) {
    return row.LimitNum > 0 && PlayerManager::Ins().GetGiftTimes(row.ID) >= row.LimitNum;
}

}

std::vector<GiftStruct> GetGiftCfg(int giftType, bool soldOutLast, bool byStall) {
    std::vector<GiftStruct> gifts;
    for (const auto& row : Rows())
        if (row.Part == giftType)
            gifts.push_back({row.ID, &row, std::max(row.LimitNum - PlayerManager::Ins().GetGiftTimes(row.ID), 0),
                             RewardTools::RollDrop(row.Reward).items, false});
    if (soldOutLast) std::ranges::stable_sort(gifts, {}, [](const GiftStruct& gift) { return gift.ResidueNum == 0; });
    if (byStall) std::ranges::stable_sort(gifts, {}, [](const GiftStruct& gift) { return gift.Config->Stall; });
    return gifts;
}

std::vector<const ShopGiftPackCfg*> GetGiftPackCfgs(int part, int loop) {
    std::vector<const ShopGiftPackCfg*> packs;
    for (const auto& row : Rows())
        if (row.Part == part && row.Loop == loop) packs.push_back(&row);
    return packs;
}

int GetShopGiftPackMaxLoop(int part) {
    int loop = 0;
    for (const auto& row : Rows())
        if (row.Part == part && IsReached(row)) loop = std::max(loop, row.Loop);
    return loop;
}

void GiftTimesReset(int part, int loop) {
    for (const auto* pack : GetGiftPackCfgs(part, loop)) PlayerManager::Ins().PlayerData.GiftTimes.Edit()[pack->ID] = 0;
}

bool IsFree(const ShopGiftPackCfg& row) {
    if (IsGivenAway(row)) return true;
    if (row.Price.empty()) return false;
    if (row.Price[0] == 0) return row.Part != int(EGiftType::ChapterGift) || row.Price.size() < 2;  // there it is money
    return row.Price[0] > onlyShown && row.Price.size() == 2 && row.Price[1] == 0;
}

bool IsForFilm(const ShopGiftPackCfg& row) { return IsFree(row) && !IsGivenAway(row) && row.Price[0] == 0; }

bool HasFreeNow(int giftType) {
    return std::ranges::any_of(Rows(), [giftType](const ShopGiftPackCfg& row) {
        return row.Part == giftType && IsFree(row) && PlayerManager::Ins().GetGiftTimes(row.ID) < row.LimitNum;
    });
}

bool CheckGiftLock(const ShopGiftPackCfg& row) {
    return row.UnlockConditonType != levelLock || row.ConditonPara <= CommonTools::GetCurPassLv();
}

std::vector<GiftStruct> GetEnableGiftsByType(int giftType) {
    auto gifts = GetGiftCfg(giftType, true, true);
    std::erase_if(gifts, [](const GiftStruct& gift) { return gift.ResidueNum == 0 || !CheckGiftLock(*gift.Config); });
    return gifts;
}

PackPrice PriceOf(const ShopGiftPackCfg& row) {
    if (IsFree(row) || row.Price.size() < 2) return {};
    if (row.Price[0] < 2) return {PackPrice::Money, row.Price[1], 1};
    return {PackPrice::Item, row.Price[0], row.Price[1]};
}

std::string OldPriceText(const ShopGiftPackCfg& row) {
    const bool isMoney = PriceOf(row).Kind == PackPrice::Money;
    const std::size_t place = isMoney ? 0 : 1;
    if (row.OldPrice.size() <= place) return "";
    return (isMoney ? GameConfig::Purchase::CurrencySymbol : "") + std::to_string(row.OldPrice[place]);
}

std::string MoneyText(int moneyTemplate) {
    const auto* price = TableManager::Ins().Row<MoneyTemplateCfg>(moneyTemplate);
    return price ? SumText(price->Price) : "";
}

std::string SumText(double sum) { return GameConfig::Purchase::CurrencySymbol + eng::number(sum, 2); }

std::optional<std::function<void()>> GiveDrop(int drop, std::string_view reason, Met met) {
    if (!Goods::CanGiveDrop(drop)) return std::nullopt;
    const auto got = RewardTools::ReceiveDrop(drop, reason);
    RedDots::Ins().Renew();
    return [got, met] {
        const std::string title = LanguageManager::Ins().GetString("reward_tips");
        if (met != Met::Never) return SimTools::ShowGranted(got, title, met == Met::Always);
        if (const auto& rewards = Displays::Ins().Rewards) rewards(got, {}, title);
    };
}

std::optional<std::function<void()>> Deliver(int pack, std::string_view reason) {
    const auto* row = TableManager::Ins().Row<ShopGiftPackCfg>(pack);
    auto show = row ? GiveDrop(row->Reward, reason, IsOfEvent(*row) ? Met::Always : Met::Never) : std::nullopt;
    if (show) PlayerManager::Ins().PlayerData.GiftTimes.Edit()[pack]++;
    return show;
}

eng::Task<bool> Buy(const ShopGiftPackCfg& row, std::string ext, PackReasons reasons, std::function<void()> left) {
    const PackPrice price = PriceOf(row);
    if (IsSoldOut(row) || !Goods::CanGiveDrop(row.Reward)) co_return false;
    if (!IsFree(row) && (row.Price.size() < 2 || row.Price[0] == onlyShown)) co_return false;
    if (price.Kind == PackPrice::Money) co_return co_await PayTool::Ins().Pay(price.Id, std::move(ext));
    if (price.Kind == PackPrice::Item && !SimTools::SpendOrExplain(price.Id, price.Count, reasons.Spent, left))
        co_return false;
    if (const auto show = Deliver(row.ID, reasons.Got)) Displays::Ins().AfterSave(*show);
    co_return true;
}

eng::Task<bool> BuyOrWatch(const ShopGiftPackCfg& row, PackReasons reasons, std::function<void()> left) {
    if (!IsForFilm(row)) {
        std::string ext = fmt::format("{};{}", PriceOf(row).Id, row.ID);
        co_return co_await Buy(row, std::move(ext), reasons, std::move(left));
    }
    if (IsSoldOut(row) || !Goods::CanGiveDrop(row.Reward)) co_return false;
    const auto give = [pack = row.ID, got = std::string(reasons.Got)] {
        if (const auto show = Deliver(pack, got)) Displays::Ins().AfterSave(*show);
    };
    co_return co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("AD_WATCH_Common"), give);
}

int PackOf(std::string_view ext) {
    const auto comma = ext.find(';');
    return comma == std::string_view::npos ? 0 : eng::parseInt(ext.substr(comma + 1));
}

}
