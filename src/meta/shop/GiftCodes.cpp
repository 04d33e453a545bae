#include "meta/shop/GiftCodes.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/Goods.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz::GiftCodes {
namespace {

// Good until that day begins.
bool IsOver(const GiftCodeCfg& row) {
    if (row.Time.size() < 3) return false;
    return TimeManager::Ins().GetCurSeconds() > eng::toUnix({row.Time[0], row.Time[1], row.Time[2]});
}

}

bool Redeem(std::string_view code) {
    const GiftCodeCfg* found = nullptr;
    for (const auto& row : TableManager::Ins().Rows<GiftCodeCfg>())
        if (!code.empty() && row.Code == code) found = &row;
    auto& used = PlayerManager::Ins().PlayerData.GetCodeIds;
    if (found && std::ranges::find(*used, found->ID) != used->end())
        return SimTools::Refuse("settingname_08_04"), false;
    if (!found || IsOver(*found) || !Goods::CanGiveDrop(found->Reward))
        return SimTools::Refuse("settingname_08_05"), false;

    used.Edit().push_back(found->ID);
    const ItemCounts gift = RewardTools::RollDrop(found->Reward).items;
    RewardTools::ReceiveCommonItemDict(gift, Reason::GiftCodeReceive);
    Displays::Ins().AfterSave([shows = RewardTools::CommonItemDict2RewardShowList(gift)] {
        if (const auto& rewards = Displays::Ins().Rewards)
            rewards(shows, {}, LanguageManager::Ins().GetString("reward_tips"));
        SimTools::ShowStringTipHud("settingname_08_03");
    });
    TASDK::Ins().Track(ta::GiftCode{found->ID});
    return true;
}

}
