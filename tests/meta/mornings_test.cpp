#include "CityGame.h"
#include "meta/activities/CheckIns.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/shop/DailyPacks.h"
#include "meta/tasks/SevenDays.h"

#include <fmt/format.h>

using namespace ZavUroz;
using namespace MainGame::CommonTools;

namespace {

struct Mornings : CityGame {
    static constexpr std::int64_t day = 86400;

    // The game is started again. The phone may tell another time than the server.
    void Wake(std::int64_t time, std::int64_t phone = 0) {
        app->step(0.02f);
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(phone ? phone : time);
        EXPECT_FALSE(CheckIns::CanCheckIn(CheckIns::daily)) << "nobody has told the time yet";
        TimeManager::Ins().SetSeconds(time);
        app->step(0.02f);
    }
};

}

TEST_F(Mornings, FortyDaysPayOncePerDayWhateverHappens) {
    int taken = 0, gold = Ledger().GetResItemNum(ItemId::Gold);
    for (int i = 0; i < 40; i++) {
        SCOPED_TRACE(fmt::format("day {}", i + 1));
        const auto now = morning + i * day;
        i % 3 ? TimeManager::Ins().SetSeconds(now) : Wake(now, i % 2 ? now + day : now - day);
        if (i == 11) continue;  // he is away
        const auto days = CheckIns::GetDays(CheckIns::daily);
        ASSERT_EQ(days.size(), 7u);
        EXPECT_EQ(days[std::size_t(taken % 7)].State, CheckInState::CanCheckIn) << "a missed day costs nothing";
        EXPECT_TRUE(CheckIns::CheckIn(CheckIns::daily));
        EXPECT_FALSE(CheckIns::CheckIn(CheckIns::daily));
        // From the second week on its first day brings 400 gold, and the sixth day of the first one brings 1000.
        if (taken == 5) gold += 1000;
        if (taken >= 7 && taken % 7 == 0) gold += 400;
        taken++;
        EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), gold);
        if (i % 8) continue;
        Wake(now + day / 3);
        EXPECT_FALSE(CheckIns::CheckIn(CheckIns::daily)) << "also after a restart";
    }
    EXPECT_EQ(taken, 39);
}

TEST_F(Mornings, MidnightComesWhileTheFullCardIsOpen) {
    for (int i = 0; i < 7; i++) {
        TimeManager::Ins().SetSeconds(morning + i * day);
        EXPECT_TRUE(CheckIns::CheckIn(CheckIns::daily));
    }
    EXPECT_EQ(CheckIns::GetDays(CheckIns::daily)[6].State, CheckInState::CheckIn);
    TimeManager::Ins().SetSeconds(NextDay(morning + 6 * day) - 1);
    EXPECT_FALSE(CheckIns::CheckIn(CheckIns::daily));
    TimeManager::Ins().SetSeconds(NextDay(morning + 6 * day));
    EXPECT_TRUE(CheckIns::CheckIn(CheckIns::daily));
    const auto days = CheckIns::GetDays(CheckIns::daily);
    EXPECT_EQ(days[0].State, CheckInState::CheckIn);
    EXPECT_EQ(days[1].State, CheckInState::NotCheckIn);
}

TEST_F(Mornings, ACardHasSevenDaysHoweverManyItsTableHas) {
    std::string table = "ID^GroupID^Loop^DayTime^DayReward\n^^^^\n";
    for (int i = 1; i <= 9; i++) table += fmt::format("{}^1^1^{}^86011\n", i, i);
    folder.Write("data/hotfix/CheckInDay.csv", table);
    Start(morning);
    for (int i = 0; i < 15; i++) {
        TimeManager::Ins().SetSeconds(morning + i * day);
        EXPECT_TRUE(CheckIns::CheckIn(CheckIns::daily)) << i;
    }
}

TEST_F(Mornings, ByTheCalendarAMissedDayIsGoneAndTheNextCardBeginsWhenHeLooks) {
    folder.Write("data/hotfix/CheckInComplex.csv", "ID^CheckInType^GroupID^DayType^RefreshTime\n^^^^\n1^1^1^1^99\n");
    Start(morning);
    for (const int i : {0, 2}) {
        TimeManager::Ins().SetSeconds(morning + i * day);
        EXPECT_TRUE(CheckIns::CheckIn(CheckIns::daily));
    }
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning + 30 * day);
    CheckIns::GetDays(CheckIns::daily);  // the phone is wrong, and nobody has told the time yet
    TimeManager::Ins().SetSeconds(morning + 2 * day);
    std::string states;
    for (const auto& each : CheckIns::GetDays(CheckIns::daily)) states += "-x+"[int(each.State)];
    EXPECT_EQ(states, "x-x----");
    TimeManager::Ins().SetSeconds(morning + 7 * day);
    EXPECT_FALSE(CheckIns::CanCheckIn(CheckIns::daily)) << "nobody calls him";
    EXPECT_EQ(CheckIns::GetDays(CheckIns::daily)[0].State, CheckInState::CanCheckIn);
    EXPECT_TRUE(CheckIns::CanCheckIn(CheckIns::daily));
}

TEST_F(Mornings, PacksAreRenewedOnTimeAndNeverBetween) {
    TimeManager::Ins().SetSeconds(morning);
    const auto takeAll = [] {
        for (const auto shelf : DailyPacks::shelves)
            for (const auto& pack : DailyPacks::Ins().GetPacks(shelf))
                MainGame::PlayerManager::Ins().PlayerData.GiftTimes.Edit()[pack.Id] = pack.Config->LimitNum;
    };
    const auto hasPacks = [](DailyGiftPackType shelf) {
        return std::ranges::any_of(DailyPacks::Ins().GetPacks(shelf), &GiftStruct::ResidueNum);
    };
    std::string renewed;
    takeAll();
    for (int i = 0; i < 40; i++) {  // until 10 January
        const auto evening = NextDay(morning + i * day) - 1;
        i % 5 ? TimeManager::Ins().SetSeconds(evening) : Wake(evening, evening + day);
        for (const auto shelf : DailyPacks::shelves) EXPECT_FALSE(hasPacks(shelf)) << i;
        TimeManager::Ins().SetSeconds(NextDay(morning + i * day));
        EXPECT_TRUE(hasPacks(DailyGiftPackType::DailyGiftPack));
        const bool isWeek = hasPacks(DailyGiftPackType::WeeklyGiftPack),
                   isMonth = hasPacks(DailyGiftPackType::MonthlyGiftPack);
        renewed += isMonth ? 'm' : isWeek ? 'w' : '.';
        takeAll();
    }
    EXPECT_EQ(renewed, "......w......w......w......w..m...w.....");
}

TEST_F(Mornings, WhoHasComeFarFindsOtherPacksAndPresents) {
    auto& packs = DailyPacks::Ins();
    const auto seen = [&packs] {
        std::vector<int> loops;
        for (const auto shelf : DailyPacks::shelves) loops.push_back(packs.GetPacks(shelf).at(0).Config->Loop);
        loops.push_back(packs.GetStages().at(0).Reward);
        return loops;
    };
    TimeManager::Ins().SetSeconds(morning);
    const auto first = seen();
    Ledger().LevelDB.CurrentLevel = 9;
    EXPECT_EQ(seen(), first) << "until they are renewed";
    TimeManager::Ins().SetSeconds(NextDay(morning));
    EXPECT_EQ(seen(), (std::vector{2, 1, 1, first[3]}));
    TimeManager::Ins().SetSeconds(NextMonth(morning));
    EXPECT_EQ(seen(), (std::vector{2, 2, 2, 85011}));
}

TEST_F(Mornings, PacksForNothingOrAFilmCallHim) {
    TimeManager::Ins().SetSeconds(morning);
    auto& packs = DailyPacks::Ins();
    auto& taken = MainGame::PlayerManager::Ins().PlayerData.GiftTimes.Edit();
    for (const auto shelf : DailyPacks::shelves) {
        EXPECT_TRUE(packs.ShouldShowMainRedDot());
        const auto pack = packs.GetPacks(shelf)[0];
        taken[pack.Id] = pack.Config->LimitNum - 1;
        EXPECT_TRUE(packs.HasFreeNow(shelf)) << "for a film";
        taken[pack.Id]++;
        EXPECT_FALSE(packs.HasFreeNow(shelf));
    }
    EXPECT_FALSE(packs.ShouldShowMainRedDot());
}

TEST_F(Mornings, AnOfferOfTheFirstDaysCallsHimUntilItIsTakenOrSeen) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Loop^Stall^Price^LimitNum^Reward\n^^^^^^\n"
                                                 "101^101^1^1^0;0^1^80101\n102^102^1^1^100002;0^1^80102\n"
                                                 "103^103^1^1^100002;5^1^80103\n104^104^1^1^1;1401^1^80104\n");
    Start(morning);
    const auto calls = [] {
        std::string days;
        for (int day = 0; day < 4; day++) days += SevenDays::HasGift(day) ? '!' : '.';
        return days;
    };
    EXPECT_EQ(calls(), "!!.!") << "a film, no diamonds, diamonds, money";
    for (int day = 0; day < 4; day++) SevenDays::SeeGift(day);
    EXPECT_EQ(calls(), "!!..");
    for (const int pack : {101, 102}) MainGame::PlayerManager::Ins().PlayerData.GiftTimes.Edit()[pack] = 1;
    EXPECT_EQ(calls(), "....");
}

TEST_F(Mornings, TheFirstPackOfTheDayIsGivenAwayWhateverItCosts) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Loop^Stall^Price^LimitNum^Reward\n^^^^^^\n"
                                                 "201^2^1^1^1;901^3^80201\n202^2^1^2^1;901^1^80202\n"
                                                 "301^3^1^1^^1^80301\n");
    Start(morning);
    TimeManager::Ins().SetSeconds(morning);
    const auto priceOf = [](int place) {
        const auto packs = DailyPacks::Ins().GetPacks(DailyGiftPackType::DailyGiftPack);
        return GiftPackTool::PriceOf(*packs.at(std::size_t(place)).Config).Kind;
    };
    EXPECT_EQ(priceOf(0), GiftPackTool::PackPrice::Free);
    EXPECT_EQ(priceOf(1), GiftPackTool::PackPrice::Money);
    MainGame::PlayerManager::Ins().PlayerData.GiftTimes.Edit()[201]++;
    EXPECT_EQ(priceOf(0), GiftPackTool::PackPrice::Money);
    EXPECT_FALSE(DailyPacks::Ins().HasFreeNow(DailyGiftPackType::DailyGiftPack));
    EXPECT_TRUE(DailyPacks::Ins().HasFreeNow(DailyGiftPackType::WeeklyGiftPack)) << "a price is missing";
}

TEST_F(Mornings, DaysWithAPurchaseBringPresentsOnceInTheirOrder) {
    auto& packs = DailyPacks::Ins();
    const auto buy = [&](int days) {
        for (int i = 0; i < days; i++) {
            TimeManager::Ins().SetSeconds(TimeManager::Ins().GetCurSeconds() + day + 1);  // midnight is still yesterday
            for (int pack : {202, 203}) EXPECT_TRUE(packs.Deliver(pack)) << "two of one day count once";
        }
    };
    TimeManager::Ins().SetSeconds(morning);
    EXPECT_FALSE(packs.TakeStage());
    buy(4);
    EXPECT_EQ(packs.GetDays(), 4);
    EXPECT_EQ(std::ranges::count(packs.GetStages(), DailyPacks::Stage::Ready, &DailyPacks::Stage::State), 2);
    EXPECT_TRUE(packs.TakeStage());
    EXPECT_TRUE(packs.TakeStage());
    EXPECT_FALSE(packs.TakeStage()) << "the third one asks for five days";
    EXPECT_FALSE(packs.Deliver(999)) << "a pack that is not there waits, and does not count";
    TimeManager::Ins().SetSeconds(NextMonth(morning));
    EXPECT_EQ(packs.GetDays(), 0);
    buy(1);
    EXPECT_TRUE(packs.TakeStage()) << "each month anew";
    buy(2);
    const auto left = RewardTools::GetAllRewardShowListByDrop(packs.GetStages().at(1).Reward).at(0);
    const int held = Ledger().GetResItemNum(left.Id);
    for (int times = 0; times < 2; times++) {
        TimeManager::Ins().SetSeconds(NextMonth(NextMonth(morning)));
        EXPECT_EQ(packs.GetDays(), 0);
        EXPECT_EQ(Ledger().GetResItemNum(left.Id), held + left.Number) << "what he has not taken comes by itself";
    }
}

// Its packs and presents are missing in the tables when a month begins, and there on the next day.
TEST_F(Mornings, AMonthBeginsWithItsTables) {
    constexpr auto month = DailyGiftPackType::MonthlyGiftPack;
    folder.Write("data/hotfix/RechargeAccumulated.csv", "ID\n\n");
    Wake(morning);
    const int pack = DailyPacks::Ins().GetPacks(month).at(1).Id;
    EXPECT_TRUE(DailyPacks::Ins().Deliver(pack));
    std::filesystem::remove(folder.path + "/data/hotfix/RechargeAccumulated.csv");
    Wake(morning);
    EXPECT_EQ(DailyPacks::Ins().GetDays(), 1) << "bought before the presents were there";
    const auto left = RewardTools::GetAllRewardShowListByDrop(DailyPacks::Ins().GetStages().at(0).Reward).at(0);
    const int held = Ledger().GetResItemNum(left.Id);
    const char* const tables[]{"ShopGiftPack", "RechargeAccumulated"};
    for (const auto* table : tables) folder.Write(fmt::format("data/hotfix/{}.csv", table), "ID\n\n");
    Wake(NextMonth(morning));
    EXPECT_TRUE(DailyPacks::Ins().GetPacks(month).empty());
    EXPECT_TRUE(DailyPacks::Ins().GetStages().empty());

    for (const auto* table : tables) std::filesystem::remove(fmt::format("{}/data/hotfix/{}.csv", folder.path, table));
    Wake(NextMonth(morning) + day);
    for (const auto& offer : DailyPacks::Ins().GetPacks(month)) EXPECT_GT(offer.ResidueNum, 0) << offer.Id;
    EXPECT_EQ(DailyPacks::Ins().GetDays(), 0);
    EXPECT_EQ(Ledger().GetResItemNum(left.Id), held + left.Number);
}

TEST(Times, TheNextDayWeekAndMonthBeginAtMidnightInTheEast) {
    const auto at = [](eng::Date date) { return eng::toUnix(date) - 8 * 3600; };
    const struct {
        eng::Date now, day, week, month;
    } cases[]{{{2025, 12, 1, 0, 0, 0}, {2025, 12, 2}, {2025, 12, 8}, {2026, 1, 1}},      // a Monday
              {{2025, 12, 7, 23, 59, 59}, {2025, 12, 8}, {2025, 12, 15}, {2026, 1, 1}},  // a Sunday
              {{2026, 1, 31, 12, 0, 0}, {2026, 2, 1}, {2026, 2, 2}, {2026, 2, 1}}};
    for (const auto& one : cases) {
        EXPECT_EQ(NextDay(at(one.now)), at(one.day));
        EXPECT_EQ(NextWeek(at(one.now)), at(one.week));
        EXPECT_EQ(NextMonth(at(one.now)), at(one.month));
    }
}
