#include "meta/shop/LimitedOffers.h"

#include "data/TableManager.h"
#include "meta/common/Times.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz {
namespace {

constexpr int highestFirstPurchase = 3;  // FirstRechargeCfg: it holds the same gift
constexpr int bossTreasures = 7;         // ShopGiftPackCfg.Part
constexpr int afterLevel = 1;            // ShopGiftPackCfg.UnlockConditonType

MainGame::PlayerDB& Player() { return MainGame::PlayerManager::Ins().PlayerData; }

}

bool CheckPotatoGiftShow() {
    const auto& player = Player();
    if (player.IsPotatoGiftBuy == 1 || std::ranges::count(*player.NewFirstRechargeBuyIds, highestFirstPurchase))
        return false;
    if (player.PotatoGiftPopTime->empty()) return true;
    const auto since =
        MainGame::CommonTools::GetUtcTimeStamp() - MainGame::CommonTools::TimeList2Date(player.PotatoGiftPopTime);
    return since <= MainGame::DataManager::GlobalCfgs(GlobalConfig::PotatoGift).Int() * 3600;
}

BossTreasure BossTreasureShow() {
    const auto& player = Player();
    const auto& packs = Tessel::TableManager::Ins().Rows<ShopGiftPackCfg>();
    for (const auto& [id, openedAt] : *player.BossTreasurePopDic) {
        const auto* pack = Tessel::TableManager::Ins().Find<ShopGiftPackCfg>(id);
        if (!pack || std::ranges::count(*player.BuyBossTreasureIds, id)) continue;
        const auto left = MainGame::CommonTools::TimeList2Date(openedAt) + pack->Duration * 60 -
                          MainGame::CommonTools::GetUtcTimeStamp();
        if (left > 0) return {id, int(left), false};
    }
    for (const auto& pack : packs)
        if (pack.Part == bossTreasures && pack.UnlockConditonType == afterLevel &&
            pack.ConditonPara < SimDataManager::Ins().LevelDB.CurrentLevel && !player.BossTreasurePopDic->has(pack.ID))
            return {pack.ID, 0, true};
    return {};
}

}
