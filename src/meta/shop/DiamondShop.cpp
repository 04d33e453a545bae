#include "meta/shop/DiamondShop.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/Displays.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ShopTables.h"

namespace MainGame {
namespace {

enum ExtraType { Always = 2 };  // ShopResourceCfg.ExtraType

ZavUroz::ItemCounts ContentOf(const ZavUroz::ShopResourceCfg& pack) {
    ZavUroz::ItemCounts content;
    if (pack.ResourceNum.size() > 1) content[pack.ResourceNum[0]] += pack.ResourceNum[1];
    if (pack.ExtraType == Always && pack.ExtraReward.size() > 1) content[pack.ExtraReward[0]] += pack.ExtraReward[1];
    return content;
}

}

void RegisterDiamondShop() {
    using Main::Utility::Tool::PayTool, Main::Utility::Tool::OrderExtData;
    PayTool::Ins().OnPaid(ZavUroz::PurchaseType::Shop,
                          [](const PayTool::Order&, const OrderExtData& ext) -> std::optional<PayTool::Show> {
                              const auto* pack =
                                  Tessel::TableManager::Ins().Row<ZavUroz::ShopResourceCfg>(eng::parseInt(ext.Ext));
                              if (!pack) return std::nullopt;
                              const auto content = ContentOf(*pack);
                              for (const auto& [item, count] : content)
                                  ZavUroz::SimDataManager::Ins().Add(item, count, {"ShopPayDiamondGet"});
                              return [shows = ZavUroz::RewardTools::CommonItemDict2RewardShowList(content)] {
                                  if (auto& rewards = ZavUroz::Displays::Ins().Rewards) rewards(shows, {}, "");
                              };
                          });
}

}
