#include "meta/shop/ShopManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/Chance.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/Goods.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

namespace Daily = GameConfig::Ads;

auto& Player() { return PlayerManager::Ins().PlayerData; }

const Listed shop{RedDot{PlayerSystemUnlock::Shop, [] { return ShopManager::Ins().IsShowShopRedDot(); }}};

template <class Rows> const auto& DrawOne(const Rows& rows) {
    std::vector<int> weights;
    for (const auto& row : rows) {
        if constexpr (std::is_pointer_v<typename Rows::value_type>)
            weights.push_back(row->Probability);
        else
            weights.push_back(row.Probability);
    }
    return rows[std::size_t(CommonTools::WeightRandom(weights))];
}

std::vector<RewardShow> GiveAndShow(int id, int count, std::string_view reason) {
    ShowRewardStruct reward;
    reward.RewardDic[id] = count;
    reward.IsMerge = reward.IsAddRwd = true;
    return SimTools::ShowReward(reward, reason);
}

// A key is sold where its box stands, and a pear to those who have a tree.
bool IsOnSale(const ShopDayCfg& row) {
    if (RewardTools::GetRewardTypeById(row.ShopGoods) == RewardType::DivineTreeFruit)
        return PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::DivineTree);
    const auto& boxes = TableManager::Ins().Rows<ShopBoxCfg>();
    const auto box = std::ranges::find(boxes, row.ShopGoods, &ShopBoxCfg::OpenProp);
    return box == boxes.end() || std::ranges::count(ShopManager::GetBoxes(), TreasureBoxType(box->BoxType));
}

int CurrencyOf(const ShopDayCfg& row) { return row.CurrencyType == 1 ? ItemId::Gold : ItemId::Diamond; }

}

ShopManager::ShopManager() : data_(LocalDataManager::Ins().GetData<ShopData>()) {}

void ShopManager::Init() {
    RepairBoxes();
    if (data_.DailyShopGoods->empty()) BeginDay();
    TimeManager::Ins().OnNewDay(NewDayStep::Shop, [this](bool) { BeginDay(); });
}

void ShopManager::BeginDay() {
    std::vector<DailyShopItem> goods;
    for (const auto* row : GetShopTypes()) goods.push_back(CreateDailyShopGoods(*row));
    data_.DailyShopGoods = std::move(goods);
    for (const auto& box : TableManager::Ins().Rows<ShopBoxCfg>()) data_.BoxTimes.Edit()[box.BoxType] = box.BuyTimes;
    Changed();
}

std::vector<const ShopDayCfg*> ShopManager::GetShopTypes() {
    eng::OrderedMap<int, std::vector<const ShopDayCfg*>> places;
    for (const auto& row : TableManager::Ins().Rows<ShopDayCfg>()) {
        if (!IsOnSale(row)) continue;
        auto& rows = places[row.ShopID];
        if (!rows.empty() && row.ShopLv > rows[0]->ShopLv) rows.clear();
        if (rows.empty() || row.ShopLv == rows[0]->ShopLv) rows.push_back(&row);
    }
    std::vector<const ShopDayCfg*> drawn;
    for (const auto& [place, rows] : places) drawn.push_back(rows.size() == 1 ? rows[0] : DrawOne(rows));
    return drawn;
}

DailyShopItem ShopManager::CreateDailyShopGoods(const ShopDayCfg& row) {
    constexpr int fullPrice = 10;
    const auto& discounts = TableManager::Ins().Rows<ShopDiscountCfg>();
    int discount = row.Discount;
    if (!discount) discount = discounts.empty() ? fullPrice : DrawOne(discounts).DiscountNum;
    return {row.ID, int(RewardTools::GetRewardTypeById(row.ShopGoods)), row.ShopGoods, discount, 0};
}

void ShopManager::AddGoods(int shopDayId) {
    auto& tables = TableManager::Ins();
    const auto* row = tables.Row<ShopDayCfg>(shopDayId);
    const auto isThere = [&](const DailyShopItem& item) {
        const auto* other = tables.Find<ShopDayCfg>(item.ShopDayId);
        return other && other->ShopID == row->ShopID;
    };
    if (row && std::ranges::none_of(*data_.DailyShopGoods, isThere))
        data_.DailyShopGoods.Edit().push_back(CreateDailyShopGoods(*row));
}

std::optional<DailyShopShow> ShopManager::ShowOf(const DailyShopItem& item) {
    const auto* row = TableManager::Ins().Find<ShopDayCfg>(item.ShopDayId);
    if (!row) {
        eng::log(eng::Level::Error,
                 fmt::format("ShopDayId:商店物品 ID:{} 数据不存在 (goods without a row)", item.ShopDayId));
        return std::nullopt;
    }
    return DailyShopShow{RewardTools::GetRewardShowById(item.TableId, row->GoodsNum),
                         item.Discount,
                         row->CurrencyType,
                         row->Price,
                         row->ShopTimes - item.Purchased,
                         row->ShopTimes};
}

// The day may have changed while he was thinking.
bool ShopManager::BuyGoods(int index, const DailyShopItem& shown) {
    const auto& goods = *data_.DailyShopGoods;
    if (index < 0 || index >= std::ssize(goods)) return false;
    const DailyShopItem item = goods[std::size_t(index)];
    const auto* row = TableManager::Ins().Row<ShopDayCfg>(item.ShopDayId);
    const bool isSame = item.ShopDayId == shown.ShopDayId && item.Discount == shown.Discount;
    if (!row || !isSame || item.Purchased >= row->ShopTimes || row->CurrencyType == 0) return false;
    if (!Goods::CanGive({{item.TableId, row->GoodsNum}})) return false;
    if (!SimTools::SpendOrExplain(CurrencyOf(*row), Discounted(row->Price, item.Discount), Reason::ShopBuyItemConsume))
        return false;

    data_.DailyShopGoods.Edit()[std::size_t(index)].Purchased++;
    Player().BuyShopGoogdsTimes += 1;
    SoundManager::Ins().PlayEft(SoundNameDefine::ShopBuy);
    const auto got = GiveAndShow(item.TableId, row->GoodsNum, Reason::ShopBuyItemGet);
    TASDK::Ins().Track(ta::ShopDay{got.empty() ? item.TableId : got[0].Id, item.Discount});
    eng::ins<eng::Events>().send(EventConfig::OnBuyShopGoods);
    Changed();
    return true;
}

ShopManager::Gift ShopManager::GetDiamondGift() const {
    if (Player().FreeDimondTimes < Daily::FreeDimondTimes) return Gift::Free;
    return GetDiamondFilmsLeft() ? Gift::Film : Gift::Gone;
}

int ShopManager::GetDiamondFilmsLeft() const { return std::max(Daily::AdDiamondTimes - Player().AdDimondTimes, 0); }

eng::Task<> ShopManager::TakeDiamonds(DailyShopShow gift) {
    const auto give = [this, gift](Prop<int>& times, std::string_view reason) {
        times += 1;
        GiveAndShow(gift.RewardShow.Id, gift.RewardShow.Number, reason);
        RedDots::Ins().Renew();
        Changed();
    };
    if (GetDiamondGift() == Gift::Free) co_return give(Player().FreeDimondTimes, Reason::ShopFreeDiamond);
    if (GetDiamondGift() == Gift::Film)
        co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
            LanguageManager::Ins().GetString("AD_WATCH_Common"),
            [give] { give(Player().AdDimondTimes, Reason::ShopAdDiamond); });
}

bool ShopManager::HasBoxToOpen() const {
    return std::ranges::any_of(
        GetBoxes(), [this](TreasureBoxType box) { return GetADBoxSeconds(box) == 0 || GetBoxKeys(box) > 0; });
}

bool ShopManager::IsShowShopRedDot() const {
    return GetDiamondGift() != Gift::Gone || Player().FreeGoldTimes < Daily::FreeGoldTimes || HasBoxToOpen();
}

}
