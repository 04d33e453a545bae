#include "meta/player/Patrol.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/player/AFKTool.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"

namespace ZavUroz::Patrol {
namespace {

enum class Kind { Film, Tickets, Barrel };                   // patrol_type
constexpr int filmsADay = 1, patrolFilm = 7, onPatrols = 2;  // ad_type_id, tili_comsume_way

LevelData& Today() { return SimDataManager::Ins().LevelDB; }
int TicketCost() { return DataManager::GlobalCfgs(GlobalConfig::PatroCostAndReward).Int(); }

void Go(Kind kind) {
    const auto& level = AFKTool::LastPassed();
    ShowRewardStruct finds;
    finds.RewardDic = AFKTool::Earn(level.PatrolReward, 1);
    finds.IsAddRwd = true;
    auto got = SimTools::ShowReward(finds, Reason::PatrolReward);
    std::ranges::sort(got, {}, [](const RewardShow& show) { return std::pair(show.Quality, show.Id); });
    TASDK::Ins().Track(ta::LevelPatrol{
        .patrol_type = int(kind), .patrol_level = level.ID, .patrol_reward = AFKTool::ReportOf<ta::PatrolReward>(got)});
    if (kind != Kind::Barrel)
        TASDK::Ins().Track(ta::TiliConsume{.tili_consume_num = TicketCost(), .tili_comsume_way = onPatrols});
    PlayerManager::Ins().PlayerData.PatrolTimes += 1;
    eng::ins<eng::Events>().send(EventConfig::OnPatrol);
}

}

IdAndCount GetPrice() {
    const auto setting = DataManager::GlobalCfgs(GlobalConfig::PatrolTicketConsumption);
    const IdAndCount barrel{setting.Int(0), setting.Int(1)};
    const bool hasBarrel = barrel.id && SimDataManager::Ins().GetResItemNum(barrel.id) >= barrel.count;
    return hasBarrel ? barrel : IdAndCount{ItemId::Ticket, TicketCost()};
}

bool IsFilmLeft() { return Today().AFKAdTimes < filmsADay; }
bool IsLimited() { return !MonthCardTool::IsMonthCardValid(MonthCardType::Diamond); }
int GetTimesADay() { return DataManager::GlobalCfgs(GlobalConfig::PatroFreeTimes).Int(); }
int GetTimesLeft() { return std::max(GetTimesADay() - Today().PatrolTimes, 0); }

Finds GetFinds() {
    Finds finds;
    const auto* drop = TableManager::Ins().Row<DropCfg>(AFKTool::LastPassed().PatrolReward);
    if (!drop) return finds;
    for (auto& show : RewardTools::GetAllRewardShowListByDrop(drop->ID)) {
        const bool isSure = std::ranges::count(drop->FixDrop, show.Id, &IdAndCount::id) > 0;
        show.Number = isSure ? AFKTool::WithBonus(show.Number) : 0;
        (isSure ? finds.sure : finds.lucky).push_back(show);
    }
    return finds;
}

// Without its table a patrol waits.
static bool HasFinds() {
    const auto finds = GetFinds();
    return !finds.sure.empty() || !finds.lucky.empty();
}

Answer Pay() {
    if (!HasFinds()) return Answer::NoMoreToday;
    const auto price = GetPrice();
    const bool isTickets = price.id == ItemId::Ticket;
    if (SimTools::SubResCheck(price.id, price.count)) return Answer::TooFewTickets;
    if (isTickets && IsLimited() && GetTimesLeft() == 0) {
        SimTools::ShowStringTipHud("Tips_num_error_1");
        return Answer::NoMoreToday;
    }
    SimDataManager::Ins().Spend(price.id, price.count, isTickets ? Reason::PatrolConsumeTicket : Reason::PatrolConsume);
    if (isTickets) Today().PatrolTimes += 1;
    Go(isTickets ? Kind::Tickets : Kind::Barrel);
    return Answer::Gone;
}

eng::Task<bool> Watch() {
    if (!IsFilmLeft() || !HasFinds()) {
        SimTools::Refuse("ad_no_times");
        co_return false;
    }
    co_return co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("AD_WATCH_Idle"), [] {
            Today().AFKAdTimes += 1;
            Go(Kind::Film);
            TASDK::Ins().Track(ta::AdPlaySuccess{.ad_type_id = patrolFilm});
        });
}

}
