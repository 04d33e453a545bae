#include "meta/player/PlayerManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/ISSDK.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/events.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/shop/Define.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/ShopTables.h"

using namespace ZavUroz;

namespace MainGame {
namespace {

int CountOf(const ItemCounts& counts, int item) {
    const int* count = counts.find(item);
    return count ? *count : 0;
}

void Count(int& sum, int more) { sum = eng::clampInt(double(sum) + more); }

}

PlayerManager::PlayerManager() : BaseManager(4), PlayerData(Tessel::LocalDataManager::Ins().GetData<PlayerDB>()) {}

void PlayerManager::Init() {
    const std::string& lastVersion = Tessel::LocalDataManager::Ins().GetSavedAppVer();
    if (PlayerData.IsOldUser == -1 && !lastVersion.empty()) PlayerData.IsOldUser = lastVersion == "3.1";
    TimeManager::Ins().OnNewDay(NewDayStep::Player, [this](bool) {
        PlayerData.LoginDays += 1;
        PlayerData.ShowAnnouncement = 1;
    });
    TimeManager::Ins().OnNewDay(NewDayStep::Gifts, [this](bool) { RenewDailyGifts(); });
    Tessel::SDK::Ads::ISSDK::Ins().Watched.add([this] {
        PlayerData.WatchAdvertisementTimes += 1;
        eng::ins<eng::Events>().send(EventConfig::OnWatchAdvertisement);
    });
}

int PlayerManager::GetEXP() const { return SimDataManager::Ins().GetResItemNum(ItemId::Exp); }
int PlayerManager::GetTickLimit() const { return GameConfig::Level::TicketLimit; }

int PlayerManager::GetAcquiredItemsNum(int item) const { return CountOf(PlayerData.GetItmesNum, item); }
int PlayerManager::GetCostItemsNum(int item) const { return CountOf(PlayerData.CostItemsNum, item); }
void PlayerManager::UpdateGetItmesNum(int item, int more) { Count(PlayerData.GetItmesNum.Edit()[item], more); }
void PlayerManager::UpdateCostItmesNum(int item, int more) { Count(PlayerData.CostItemsNum.Edit()[item], more); }

int PlayerManager::GetGiftTimes(int gift) const { return CountOf(PlayerData.GiftTimes, gift); }
int PlayerManager::GetExchangeTimes(int exchange) const { return CountOf(PlayerData.ExchangeTimes, exchange); }

void PlayerManager::RenewDailyGifts() {
    constexpr int daily = 2;
    for (const auto& gift : Tessel::TableManager::Ins().Rows<ShopGiftPackCfg>())
        if (gift.LimitType == daily && GetGiftTimes(gift.ID)) PlayerData.GiftTimes.Edit()[gift.ID] = 0;
}

void PlayerManager::CountRecharge(int cents) {
    Count(PlayerData.RechageAmount.Edit(), cents);
    Count(PlayerData.DailyRechage.Edit()[int(TimeManager::Ins().GetCurSeconds() / 86400)], cents);
}

bool PlayerManager::CheckGuideComplete(int step) const {
    return std::ranges::count(*PlayerData.ConditionGuideIds, step) > 0;
}

bool PlayerManager::CheckUnlockCondition(int type, int parameter, SystemUnlockStruct& why) const {
    why = {.Type = SystemUnlockCondition(type), .UnlockLv = 0, .NameKey = {}, .SystemName = {}};
    switch (why.Type) {
    case SystemUnlockCondition::Default: return true;
    case SystemUnlockCondition::PassLv:
        why.UnlockLv = parameter;
        return parameter < SimDataManager::Ins().LevelDB.CurrentLevel;
    case SystemUnlockCondition::PlayerLv: why.UnlockLv = parameter; return PlayerData.Lv >= parameter;
    default: return false;
    }
}

bool PlayerManager::CheckSystemUnlock(PlayerSystemUnlock system, SystemUnlockStruct* why) {
    SystemUnlockStruct unused;
    if (!why) why = &unused;
    *why = {};
    const auto* row = Tessel::TableManager::Ins().Row<SystemUnlockCfg>(system);
    if (!row) return false;
    bool isOpen =
        CheckUnlockCondition(row->Type1, row->Pram1, *why) && CheckUnlockCondition(row->Type2, row->Pram2, *why);
    why->SystemName = row->SystemName;
    if (!isOpen || PlayerData.SystemUnlockFlag->has(int(system))) return isOpen;

    PlayerData.SystemUnlockFlag.Edit()[int(system)] = true;
    Tessel::SDK::Analytics::TASDK::Ins().Track(ta::SystemUnlock{.system_name = row->SystemUnlock});
    return true;
}

bool PlayerManager::CheckSystemCanShow(PlayerSystemUnlock system) {
    if (CheckSystemUnlock(system)) return true;
    const auto* row = Tessel::TableManager::Ins().Find<SystemUnlockCfg>(system);
    SystemUnlockStruct unused;
    return row && row->ShowLockType != 0 && CheckUnlockCondition(row->ShowLockType, row->ShowLockPram, unused);
}

std::string PlayerManager::GetSystemUnlockIcon(PlayerSystemUnlock system) const {
    const auto* row = Tessel::TableManager::Ins().Row<SystemUnlockCfg>(system);
    return row ? row->Icon : "";
}

}
