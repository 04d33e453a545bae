#include "CityGame.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/modes/Define.h"
#include "meta/player/AFKTool.h"
#include "meta/player/Patrol.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"

using namespace ZavUroz;
using MainGame::PlayerManager;

namespace {

constexpr int hour = 3600, rainBarrel = 100106;

struct Idle : CityGame {
    static LevelData& Campaign() { return Ledger().LevelDB; }
    static int Gold() { return Ledger().GetResItemNum(ItemId::Gold); }
    // What lies in the baskets; asking fills them.
    static int GoldInBaskets() {
        const auto found = AFKTool::GetAFkRewards();
        const auto gold = std::ranges::find(found, ItemId::Gold, &RewardShow::Id);
        return gold == found.end() ? 0 : gold->Number;
    }
};

}

TEST_F(Idle, ABasketFillsEachHourAndEightAreAll) {
    constexpr int basket = 40;  // gold, in the first level
    const struct {
        std::int64_t seconds;
        int baskets;
    } looks[]{{0, 0}, {hour - 1, 0}, {1, 1}, {95 * 60, 2}, {0, 2}, {3 * hour, 5}, {90 * hour, 8}, {hour, 8}};
    AFKTool::Begin();
    EXPECT_EQ(Campaign().AFKTimeStamp, 0) << "nobody has told the time yet";
    TimeManager::Ins().SetSeconds(morning);
    AFKTool::Begin();
    for (const auto& look : looks) {
        app->sleep(look.seconds);
        EXPECT_EQ(GoldInBaskets(), look.baskets * basket) << look.baskets;
    }
    EXPECT_TRUE(AFKTool::AFKReddot());

    const int before = Gold();
    AFKTool::CollectAFKRewards();
    AFKTool::CollectAFKRewards();  // there is nothing to take
    EXPECT_EQ(Gold(), before + 8 * basket);
    EXPECT_FALSE(AFKTool::AFKReddot());
    EXPECT_EQ(AFKTool::GetSeconds(), 0);
    Campaign().CurrentLevel = 3;  // the second one is passed
    app->sleep(hour);
    EXPECT_EQ(GoldInBaskets(), 50);
    AFKTool::CollectAFKRewards(true);  // two hours for a film, and the basket stays
    EXPECT_EQ(Gold(), before + 8 * basket + 2 * 50);
    EXPECT_EQ(GoldInBaskets(), 50);
}

TEST_F(Idle, TheTimeWaitsWhereATableHasLostWhatIsFound) {
    const auto comeBack = [this] {
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning);
        TimeManager::Ins().SetSeconds(morning + 3 * hour);
    };
    TimeManager::Ins().SetSeconds(morning);
    AFKTool::Begin();
    folder.Write("data/hotfix/Drop.csv", "ID^Type\n\n1^2\n");
    comeBack();
    EXPECT_EQ(GoldInBaskets(), 0);
    AFKTool::CollectAFKRewards();
    std::filesystem::remove(folder.path + "/data/hotfix/Drop.csv");
    comeBack();
    EXPECT_EQ(GoldInBaskets(), 3 * 40);
}

TEST_F(Idle, ADamagedCountIsNoneOrAll) {
    TimeManager::Ins().SetSeconds(morning);
    AFKTool::Begin();
    app->sleep(3 * hour);
    Campaign().AFKRewardTimes = -2'000'000'000;
    EXPECT_EQ(GoldInBaskets(), 3 * 40);
    Campaign().AFKRewardTimes = 2'000'000'000;
    EXPECT_EQ(AFKTool::GetSeconds(), 8 * hour);
}

TEST_F(Idle, AClockThatWasPutBackPaysNoTimeTwiceAndTakesNothing) {
    auto& clock = TimeManager::Ins();
    clock.SetSeconds(morning);
    AFKTool::Begin();
    clock.SetSeconds(morning + 3 * hour);
    EXPECT_EQ(GoldInBaskets(), 120);
    for (int passed : {1, 3, 4}) {
        clock.SetSeconds(morning + passed * hour);
        EXPECT_EQ(GoldInBaskets(), passed < 4 ? 120 : 160) << passed;
        EXPECT_TRUE(AFKTool::CanCollect());
    }
    clock.SetSeconds(morning - 1000 * hour);  // before they were begun
    EXPECT_EQ(GoldInBaskets(), 160);
    AFKTool::CollectAFKRewards();
    clock.SetSeconds(morning - 999 * hour);
    EXPECT_EQ(GoldInBaskets(), 40);
}

TEST_F(Idle, NothingGrowsWithoutAnInterval) {
    folder.Write(
        "data/hotfix/Global.csv",
        "ID^Key^Num\n^^\n1^AFKRewardInterval^0\n2^AFKAccumulatedLimit^28800\n3^AFKADTime^7200\n4^AFKReddotTime^1\n");
    Start(morning);
    AFKTool::Begin();
    app->sleep(100 * hour);
    EXPECT_EQ(GoldInBaskets(), 0);
    EXPECT_FALSE(AFKTool::CanCollect());
    EXPECT_EQ(AFKTool::GetGoldByTimes(2), 0);
}

TEST_F(Idle, TheDiamondCardAddsToAllOfIt) {
    const struct {
        int bonus, count, together;  // bonus of 10000
    } cases[]{{2500, 10, 12}, {2500, 14, 18}, {5000, 3, 4}, {5000, 5, 8}, {0, 7, 7}};
    for (const auto& one : cases) {
        folder.Write("data/hotfix/MonthlyCard.csv", "ID^GainParagram1\n^\n101^" + std::to_string(one.bonus) + "\n");
        Start(morning);
        PlayerManager::Ins().PlayerData.MonthCardDeadline = morning + hour;
        EXPECT_EQ(AFKTool::WithBonus(one.count), one.together) << one.bonus << " of " << one.count;
    }
}

TEST_F(Idle, PatrolsTakeABarrelFirstThenTicketsTwiceADay) {
    TimeManager::Ins().SetSeconds(morning);
    app->step();
    int told = 0;
    const auto sub = eng::ins<eng::Events>().on(EventConfig::OnPatrol, [&] { told++; });
    Ledger().Add(ItemId::Ticket, 100, {});
    const int tickets = Ledger().GetResItemNum(ItemId::Ticket), gold = Gold();
    ASSERT_EQ(Ledger().GetResItemNum(rainBarrel), 1);

    using Patrol::Answer;
    for (const auto answer : {Answer::Gone, Answer::Gone, Answer::Gone, Answer::NoMoreToday})
        EXPECT_EQ(Patrol::Pay(), answer);
    EXPECT_EQ(Ledger().GetResItemNum(rainBarrel), 0);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Ticket), tickets - 10);
    EXPECT_EQ(Gold(), gold + 3 * 160);
    EXPECT_EQ(told, 3);
    EXPECT_EQ(PlayerManager::Ins().PlayerData.PatrolTimes, 3);

    PlayerManager::Ins().PlayerData.MonthCardDeadline = morning + hour;  // as often as he likes
    EXPECT_EQ(Patrol::Pay(), Answer::Gone);
    PlayerManager::Ins().PlayerData.MonthCardDeadline = 0;
    EXPECT_EQ(Patrol::GetTimesLeft(), 0);
    Ledger().Spend(ItemId::Ticket, Ledger().GetResItemNum(ItemId::Ticket) - 4, "");
    EXPECT_EQ(Patrol::Pay(), Answer::TooFewTickets);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Ticket), 4);

    app->sleep(24 * hour);
    app->step();
    EXPECT_EQ(Patrol::GetTimesLeft(), 2);
}

TEST_F(Idle, APatrolCostsTicketsWhereATableHasLostTheBarrel) {
    folder.Write("data/hotfix/Global.csv", "ID^Key^Num\n^^\n1^PatroCostAndReward^5\n2^PatroFreeTimes^2\n");
    Start(morning);
    const int tickets = Ledger().GetResItemNum(ItemId::Ticket);
    EXPECT_EQ(Patrol::Pay(), Patrol::Answer::Gone);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Ticket), tickets - 5);
}

// Whoever fights is better off than whoever waits, in every level: five tickets bring more in a battle than on a
// patrol, and the battles of a day more than its baskets.
TEST_F(Idle, PlayingPaysMoreThanWaiting) {
    auto& tables = Tessel::TableManager::Ins();
    const auto goldOf = [&](int drop) {
        for (const auto& row : tables.Row<DropCfg>(drop)->FixDrop)
            if (row.id == ItemId::Gold) return row.count;
        return 0;
    };
    constexpr int ticketsOfABattle = 5;
    const int battlesADay = 24 * hour / GameConfig::Level::RefreshTime / ticketsOfABattle;
    const int basketsADay = 24 * hour / AFKTool::Interval();
    for (const auto& level : tables.Rows<XLevelCfg>()) {
        const int waves = int(std::ranges::count(tables.Rows<XWaveCfg>(), level.WaveId, &XWaveCfg::WaveID));
        const int battle = waves * goldOf(level.WaveReward);
        EXPECT_GT(battle, goldOf(level.PatrolReward)) << level.ID;
        EXPECT_GT(battle * battlesADay, 2 * basketsADay * goldOf(level.WaveReward)) << level.ID;
    }
}
