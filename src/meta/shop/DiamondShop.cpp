#include "meta/shop/DiamondShop.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/Displays.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ShopTables.h"

namespace MainGame {
namespace {

enum ExtraType { Always = 2 };  // ShopResourceCfg.ExtraType

ZavUroz::IntRows ContentOf(const ZavUroz::ShopResourceCfg& pack) {
    ZavUroz::IntRows content{pack.ResourceNum};
    if (pack.ExtraType == Always) content.push_back(pack.ExtraReward);
    return content;
}

}

void RegisterDiamondShop() {
    using Main::Utility::Tool::PayTool, Main::Utility::Tool::OrderExtData;
    PayTool::Ins().OnPaid(ZavUroz::PurchaseType::Shop,
                          [](const PayTool::Order&, const OrderExtData& ext) -> std::optional<PayTool::Show> {
                              const auto* pack =
                                  Tessel::TableManager::Ins().Row<ZavUroz::ShopResourceCfg>(eng::parseInt(ext.Ext));
                              if (!pack || !ZavUroz::Goods::CanGive(ContentOf(*pack))) return std::nullopt;
                              ZavUroz::ItemCounts content;
                              for (const auto& reward : ContentOf(*pack)) content[reward[0]] += reward[1];
                              for (const auto& [item, count] : content)
                                  ZavUroz::SimDataManager::Ins().Add(item, count, {"ShopPayDiamondGet"});
                              return [shows = ZavUroz::RewardTools::CommonItemDict2RewardShowList(content)] {
                                  if (auto& rewards = ZavUroz::Displays::Ins().Rewards) rewards(shows, {}, "");
                              };
                          });
}

}
