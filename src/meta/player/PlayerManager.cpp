#include "meta/player/PlayerManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/ISSDK.h"
#include "data/ServerDataManager.h"
#include "data/TableManager.h"
#include "engine/events.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Numbers.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/shop/Define.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ShopTables.h"

#include <numeric>

using namespace ZavUroz;

namespace MainGame {
namespace {

constexpr int voucher = 103301, vouchersADay = 5;  // for the card without videos
constexpr int diamondCard = 101;                   // MonthlyCardCfg: what it is good for stands there

const MonthlyCardCfg* DiamondCard(const PlayerDB& player) {
    return IsMonthCardValid(player.MonthCardDeadline) ? TableManager::Ins().Find<MonthlyCardCfg>(diamondCard) : nullptr;
}

}

// Until the server has told the time, it is at least as late as it was last: a clock that is put back renews no card.
bool IsMonthCardValid(std::int64_t deadline) {
    const int last = TimeManager::Ins().IsSet() ? 0 : PlayerManager::Ins().PlayerData.OfflineTime;
    return deadline && deadline >= std::max<std::int64_t>(CommonTools::GetUtcTimeStamp(), last);
}

PlayerManager::PlayerManager() : PlayerData(LocalDataManager::Ins().GetData<PlayerDB>()) {}

void PlayerManager::Init() {
    TimeManager::Ins().WhenSet([this] {
        if (PlayerData.RegistTime->empty())
            PlayerData.RegistTime = CommonTools::Date2TimeList(CommonTools::GetUtcTimeStamp());
    });
    const std::string& lastVersion = LocalDataManager::Ins().GetSavedAppVer();
    if (PlayerData.IsOldUser == -1 && !lastVersion.empty()) PlayerData.IsOldUser = lastVersion == "3.1";
    TimeManager::Ins().OnNewDay(NewDayStep::Player, [this](bool) {
        ForgetFuture();
        PlayerData.LoginDays += 1;
        PlayerData.ShowAnnouncement = 1;
        for (auto* today :
             {&PlayerData.BuyTicketWithDiamondTimes, &PlayerData.AdDimondTimes, &PlayerData.FreeDimondTimes,
              &PlayerData.FreeGoldTimes, &PlayerData.AdGoldTimes, &PlayerData.AdTicketTimes})
            *today = 0;
    });
    TimeManager::Ins().OnNewDay(NewDayStep::Gifts, [this](bool) { RenewDailyGifts(); });
    gained_ = eng::ins<eng::Events>().on(EventConfig::OnTaskGetItem, [this] { UpdateAvatorUnlockState(); });
    HeroSystemData::Ins().Added.add([this] { UpdateAvatorUnlockState(); });
    SDK::Ads::ISSDK::Ins().Watched.add([this] {
        PlayerData.WatchAdvertisementTimes += 1;
        eng::ins<eng::Events>().send(EventConfig::OnWatchAdvertisement);
    });
}

void PlayerManager::EnterScene(BaseScene*) {
    UpdateAvatorUnlockState();
    TimeManager::Ins().WhenSet([this] { UseVouchers(); });
}

// What began while the server's clock was ahead begins now, and the diamonds of a card come daily again.
void PlayerManager::ForgetFuture() {
    using namespace CommonTools;
    const std::int64_t now = GetUtcTimeStamp();
    const auto isAhead = [](const Date& date) { return !date.empty() && IsAhead(TimeList2Date(date)); };
    for (auto* date : {&PlayerData.RegistTime, &PlayerData.SevenUnlockTime, &PlayerData.FirstRechargePopTime})
        if (isAhead(*date)) *date = Date2TimeList(now);
    for (auto& [purchase, date] : PlayerData.NewFirstRechargeBuyTime.Edit())
        if (isAhead(date)) date = Date2TimeList(now);
    if (IsAhead(PlayerData.LastMonthCardReceiveTime)) PlayerData.LastMonthCardReceiveTime = now;
}

// They are taken from somebody with an endless card, too.
void PlayerManager::UseVouchers() {
    auto& ledger = SimDataManager::Ins();
    const int count = ledger.GetResItemNum(voucher);
    if (count < 1) return;
    MonthCardTool::UpdateMonthCardDeadline(MonthCardType::AD, std::int64_t{count} * 86400 / vouchersADay, false);
    ledger.Spend(voucher, count, Reason::MonthCard);
}

int PlayerManager::GetEXP() const { return SimDataManager::Ins().GetResItemNum(ItemId::Exp); }

int PlayerManager::GetTickLimit() const {
    const auto* card = DiamondCard(PlayerData);
    return GameConfig::Level::TicketLimit + (card ? card->GainParagram3 : 0);
}

float PlayerManager::GetAFKAdd() const {
    const auto* card = DiamondCard(PlayerData);
    return card ? float(card->GainParagram1) / GameConfig::PERCENT_W : 0;
}

std::int64_t PlayerManager::GetRegistTimestamp() const {
    return PlayerData.RegistTime->empty() ? CommonTools::GetUtcTimeStamp()
                                          : CommonTools::TimeList2Date(PlayerData.RegistTime);
}

bool PlayerManager::CheckGuideComplete(int step) const {
    return std::ranges::count(*PlayerData.ConditionGuideIds, step) > 0;
}

// The cloud gets what it does not have yet: the next start, on whatever device, goes on from there. What it could not
// get stays here, and the next start sends it first.
eng::Task<> PlayerManager::ChangeAccount(bool isDeleted) {
    auto& cloud = ServerDataManager::Ins();
    auto& saves = LocalDataManager::Ins();
    const bool isSaved = co_await cloud.SaveNow() && saves.IsSaved() && cloud.IsSaved();  // also what is newer
    if (isDeleted || isSaved) saves.CleanLocalData();
    GameFacade::Ins().ExitApp(1002);
}

int PlayerManager::Times(Prop<Counts>& counts, int key) {
    if (const int* count = counts->find(key)) return *count;
    return counts.Edit()[key] = 0;
}

int PlayerManager::TimesOrAll(Prop<Counts>& counts, int key) {
    if (key) return Times(counts, key);
    return std::accumulate(counts->begin(), counts->end(), 0,
                           [](int sum, const auto& entry) { return sum + entry.value; });
}

void PlayerManager::Count(Prop<Counts>& counts, int key, int more) {
    int& sum = counts.Edit()[key];
    sum = eng::clampInt(double(sum) + more);
}

void PlayerManager::UpdateHeroComposeTimes(const ItemCounts& made) {
    for (const auto& [hero, count] : made)
        if (const auto* row = TableManager::Ins().Row<HeroCfg>(hero))
            Count(PlayerData.HeroComposeTimes, row->Quality, count);
}

void PlayerManager::UpdateFruitComposeTimes(const ItemCounts& made) {
    for (const auto& [fruit, count] : made)
        if (const auto* row = TableManager::Ins().Row<DivineTreeFruitCfg>(fruit))
            Count(PlayerData.FruitComposeTimes, row->Quality, count);
}

void PlayerManager::RenewDailyGifts() {
    constexpr int daily = 2, shelfOfTheDay = 2;  // that one renews itself: see DailyPacks
    for (const auto& gift : TableManager::Ins().Rows<ShopGiftPackCfg>())
        if (gift.LimitType == daily && gift.Part != shelfOfTheDay && GetGiftTimes(gift.ID))
            PlayerData.GiftTimes.Edit()[gift.ID] = 0;
}

void PlayerManager::CountRecharge(int cents) {
    PlayerData.RechageAmount = eng::clampInt(double(*PlayerData.RechageAmount) + cents);
    Count(PlayerData.DailyRechage, int(TimeManager::Ins().GetCurSeconds() / 86400), cents);
}

// Until the server has told the time, the phone's clock has to do: he may end the game before that.
void PlayerManager::SetSevenUnlockTime(bool isNow) {
    const auto note = [this, isNow] {
        const std::int64_t now = std::max<std::int64_t>(CommonTools::GetUtcTimeStamp(), PlayerData.OfflineTime);
        PlayerData.SevenUnlockTime = isNow ? CommonTools::Date2TimeList(now) : *PlayerData.RegistTime;
    };
    if (!TimeManager::Ins().IsSet()) note();
    TimeManager::Ins().WhenSet(note);
}

std::int64_t PlayerManager::GetSevenTime() {
    const bool isSet = TimeManager::Ins().IsSet();
    const auto& since = PlayerData.SevenUnlockTime;
    // Where they open just now, it is noted while we ask; only older saves lack it after that.
    if (isSet && since->empty() && CheckSystemUnlock(PlayerSystemUnlock::Task7Day, nullptr, true) && since->empty())
        SetSevenUnlockTime(false);
    if (since->empty()) return 0;
    if (isSet && CommonTools::TimeList2Date(since) > CommonTools::GetUtcTimeStamp())
        SetSevenUnlockTime(true);  // the phone's clock was ahead
    const std::int64_t now = isSet ? CommonTools::GetUtcTimeStamp() : *PlayerData.OfflineTime;  // at least so late
    return std::max<std::int64_t>(now - CommonTools::TimeList2Date(since), 0);
}

bool PlayerManager::CanReceiveAnnouncementReward() {
    const std::string version = CommonTools::GetMajorMinor();
    auto& first = PlayerData.NewPlayerVersion;
    const std::string& rewarded = PlayerData.AnnouncementRewardVersion;
    if (first->empty() && rewarded.empty()) first = version;
    return *first != version && IsNewVer(rewarded, version);
}

bool PlayerManager::CanReceiveVersionPreviewReward() const {
    return IsNewVer(*PlayerData.VersionPreviewRewardVersion, CommonTools::GetMajorMinor());
}

}
