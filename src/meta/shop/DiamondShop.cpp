#include "meta/shop/DiamondShop.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/AFKTool.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/shop/ShopData.h"
#include "meta/tables/DataManager.h"

namespace MainGame {
using namespace ZavUroz;
namespace {

auto& FirstPays() { return LocalDataManager::Ins().GetData<FirstPayData>(); }
auto& Player() { return PlayerManager::Ins().PlayerData; }
bool IsGold(const ShopResourceCfg& pack) { return pack.ShopType == int(PackShelf::Gold); }

std::vector<IdAndCount> ContentOf(const ShopResourceCfg& pack) {
    if (!pack.ResourceNum.id) return {};
    std::vector<IdAndCount> content{{pack.ResourceNum.id, DiamondShop::GetAmount(pack)}};
    if (DiamondShop::HasExtra(pack)) content.push_back(pack.ExtraReward);
    return content;
}

// Gives what is in it this time, and answers how to show it: the bonus stands by itself. That of the first purchase
// does not come again, whatever was paid.
PayTool::Show Give(const ShopResourceCfg& pack, std::string_view reason) {
    std::vector<RewardShow> shows;
    for (const auto& [item, count] : ContentOf(pack)) {
        SimDataManager::Ins().Add(item, count, {reason});
        shows.push_back(RewardTools::GetRewardShowById(item, count));
    }
    if (pack.ExtraType == int(PackExtra::FirstTime) && FirstPays().IsFirstPay(pack.ID)) FirstPays().PutId(pack.ID);
    if (IsGold(pack)) TASDK::Ins().Track(ta::ShopCoin{pack.ShopLv, DiamondShop::GetAmount(pack)});
    RedDots::Ins().Renew();
    return [shows] {
        if (const auto& rewards = Displays::Ins().Rewards) rewards(shows, {}, "");
    };
}

void GiveAndShow(const ShopResourceCfg& pack) { Displays::Ins().AfterSave(Give(pack, Reason::ShopResource)); }

std::optional<PayTool::Show> DeliverPack(int id) {
    const auto* pack = TableManager::Ins().Row<ShopResourceCfg>(id);
    if (!pack || !Goods::CanGive(ContentOf(*pack))) return std::nullopt;
    return Give(*pack, Reason::ShopPayDiamondGet);
}

}

std::vector<const ShopResourceCfg*> DiamondShop::GetPacks(PackShelf shelf) {
    std::vector<const ShopResourceCfg*> packs;
    for (const auto& row : TableManager::Ins().Rows<ShopResourceCfg>())
        if (row.ShopType == int(shelf)) packs.push_back(&row);
    return packs;
}

int DiamondShop::GetGoldShopNum(const ShopResourceCfg* pack) {
    for (const auto* row : GetPacks(PackShelf::Gold))
        if (!pack && row->ResourceType == int(PackWay::Free)) pack = row;
    if (!pack) {
        eng::log(eng::Level::Error, "ShopResourceCfg == null (there is no free gold in the shop)");
        return 0;
    }
    const Ints hours = DataManager::GlobalCfgs(GlobalConfig::ShopCoinTime).Ints();
    const int least = pack->ResourceNum.count;
    if (hours.empty()) return least;
    const int level = std::clamp(pack->ShopLv, 1, int(hours.size()));
    return std::max(AFKTool::GetGoldByTimes(hours[std::size_t(level - 1)]), least);
}

int DiamondShop::GetAmount(const ShopResourceCfg& pack) {
    return IsGold(pack) ? GetGoldShopNum(&pack) : pack.ResourceNum.count;
}

bool DiamondShop::HasExtra(const ShopResourceCfg& pack) {
    if (pack.ExtraType == int(PackExtra::Always)) return true;
    return pack.ExtraType == int(PackExtra::FirstTime) && FirstPays().IsFirstPay(pack.ID);
}

eng::Task<bool> DiamondShop::Pay(const ShopResourceCfg& pack) {
    return PayTool::Ins().Pay(pack.Price.empty() ? 0 : pack.Price[0], std::to_string(pack.ID));
}

bool DiamondShop::BuyForItem(const ShopResourceCfg& pack) {
    if (pack.Price.size() < 2 || !Goods::CanGive(ContentOf(pack))) return false;
    if (!SimTools::SpendOrExplain(pack.Price[0], pack.Price[1], Reason::ShopBuyItemDiamond)) return false;
    GiveAndShow(pack);
    return true;
}

bool DiamondShop::IsFreeNow() { return Player().FreeGoldTimes < GameConfig::Ads::FreeGoldTimes; }
int DiamondShop::GetFilmsLeft() { return std::max(GameConfig::Ads::AdGoldTimes - Player().AdGoldTimes, 0); }

eng::Task<> DiamondShop::TakeForFree(const ShopResourceCfg& pack) {
    if (IsFreeNow()) {
        Player().FreeGoldTimes += 1;
        co_return GiveAndShow(pack);
    }
    if (!GetFilmsLeft()) co_return SimTools::Refuse("ad_no_times");
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_gold_receive"});
    co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(LanguageManager::Ins().GetString("AD_WATCH_Common"),
                                                            [&pack] {
                                                                Player().AdGoldTimes += 1;
                                                                GiveAndShow(pack);
                                                            });
}

// "12" is a pack, "511;603" the chapter gift 603.
static std::optional<PayTool::Show> Deliver(const PayTool::Order& order, const OrderExtData& ext) {
    if (const int gift = GiftPackTool::PackOf(ext.Ext)) return GiftPackTool::Deliver(gift, Reason::ShopChapterReward);
    auto show = DeliverPack(eng::parseInt(ext.Ext));
    if (show && order.IsLate) *show = {};  // it is simply there
    return show;
}

void RegisterDiamondShop() {
    PayTool::Ins().OnPaid(PurchaseType::Shop, Deliver);
    PayTool::Ins().OnPaid(PurchaseType::ChapterAchievement, [](const PayTool::Order&, const OrderExtData& ext) {
        return GiftPackTool::Deliver(GiftPackTool::PackOf(ext.Ext), Reason::ChapterReward);
    });
}

}
