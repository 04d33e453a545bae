#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// One of today's goods.
struct DailyShopItem {
    int ShopDayId{};  // ShopDayCfg
    int Table{};      // RewardType
    int TableId{};    // reward
    int Discount{};   // tenths of the price
    int Purchased{};  // times today
};
FIELDS(DailyShopItem, ShopDayId, Table, TableId, Discount, Purchased)

// What the shop has on offer today, and how the treasure boxes stand. All maps go by TreasureBoxType.
class ShopData : public DataBlock {
public:
    ShopData() : DataBlock("Shop_DB") {}
    Prop<int> DayOfYear{this, "DayOfYear", -1};  // kept for older versions
    Prop<std::vector<DailyShopItem>> DailyShopGoods{this, "DailyShopGoods"};
    Prop<eng::OrderedMap<int, std::string>> AdBoxTiming{this, "AdBoxTiming"};  // the next film, from then on
    Prop<eng::OrderedMap<int, int>> BoxTimes{this, "BoxTimes"};                // openings left today
    // Openings since the last hit, for each row of ShopBoxCfg.BoxRewardLast
    Prop<eng::OrderedMap<int, std::vector<int>>> BoxMultiLeast{this, "BoxMultiLeast"};
};

// Packs whose first purchase has brought its bonus: ids of ShopResourceCfg.
class FirstPayData : public DataBlock {
public:
    FirstPayData() : DataBlock("FirstPay_DB") {}
    Prop<std::vector<std::string>> IdList{this, "IdList"};

    bool IsFirstPay(int pack) const { return std::ranges::find(*IdList, std::to_string(pack)) == IdList->end(); }
    void PutId(int pack) { IdList.Edit().push_back(std::to_string(pack)); }
};

}
