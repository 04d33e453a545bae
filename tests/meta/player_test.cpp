#include "CityGame.h"
#include "engine/events.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Times.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/TicketClock.h"
#include "meta/people/MailManager.h"
#include "meta/player/Define.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/LimitedOffers.h"
#include "meta/tables/ItemTables.h"

#include <nlohmann/json.hpp>

using namespace ZavUroz;
using MainGame::PlayerManager;

namespace {

struct Player : CityGame {
    // The same player, from what another version of the game has saved.
    PlayerManager& Restore(const char* profile) {
        app.reset();
        std::filesystem::remove_all(folder.path + "/data");
        app.emplace(eng::Setup{.data = folder.path + "/data", .scene = "", .utc = morning});
        EXPECT_TRUE(eng::make<Tessel::LocalDataManager>().SyncToDB({{"data", {{"PlayerDB", profile}}}}));
        return PlayerManager::Ins();
    }
};

}

TEST_F(Player, GetsTicketsBackWithTime) {
    constexpr std::int64_t minute = 60;
    auto& since = Ledger().LevelDB.Timing;
    auto& clock = TicketClock::Ins();
    const auto held = [] { return Ledger().GetResItemNum(ItemId::Ticket); };
    auto now = morning;
    const auto pass = [&](std::int64_t seconds) {
        TimeManager::Ins().SetSeconds(now += seconds);
        clock.Update(0);
    };
    EnterCity();
    pass(0);
    EXPECT_EQ(held(), 30);
    EXPECT_EQ(clock.SecondsToNext(), 0);

    struct {
        int spent;
        std::int64_t seconds;
        int held, next;
        const char* what;
    } steps[] = {{0, 50 * minute, 30, 0, "a full stock does not grow"},
                 {2, 0, 28, 1200, "the first one that is missing starts the clock"},
                 {0, 19 * minute, 28, 60, "not yet"},
                 {1, 0, 27, 60, "the next one spent does not start it again"},
                 {0, 2 * minute, 28, 1140, "the rest of a period counts for the next one"},
                 {0, -5 * 60 * minute, 28, 1200, "a clock put back takes nothing"},
                 {0, 500 * minute, 30, 0, "never more than the limit"}};
    for (const auto& step : steps) {
        SCOPED_TRACE(step.what);
        if (step.spent) Ledger().Spend(ItemId::Ticket, step.spent, "test");
        pass(step.seconds);
        EXPECT_EQ(held(), step.held);
        EXPECT_EQ(clock.SecondsToNext(), step.next);
    }

    Ledger().Add(ItemId::Ticket, 25, {});
    Ledger().Spend(ItemId::Ticket, 5, "test");
    pass(500 * minute);
    EXPECT_EQ(held(), 50) << "what was won beyond the limit stays";
    EXPECT_GT(since, 0);
}

// The game was left open overnight, in the middle of a battle.
TEST_F(Player, GetsTicketsThatRanOverByMailWhenHeComesHome) {
    struct Battle : Tessel::BaseScene {
        Battle() : BaseScene("Battle", "") {}
    };
    auto& clock = TicketClock::Ins();
    const auto& mails = Tessel::LocalDataManager::Ins().GetData<MailData>().Mails;
    const auto arrive = [&](std::int64_t now) {
        app->stepUntil([] { return !Tessel::SceneManager::Ins().IsSwitchScene(); });
        clock.EnterScene(Tessel::SceneManager::Ins().CurScene());
        TimeManager::Ins().SetSeconds(now);
        clock.Update(0);
        return Ledger().GetResItemNum(ItemId::Ticket);
    };
    LoadCity();
    EXPECT_EQ(arrive(morning), 30);
    Ledger().Spend(ItemId::Ticket, 5, "test");
    Tessel::SceneManager::Ins().LoadScene<Battle>();
    EXPECT_EQ(arrive(morning + 10 * 3600), 25);
    EXPECT_TRUE(mails->empty());
    for (int i = 0; i < 2; i++) {  // once, however often he goes out and in
        LoadCity();
        EXPECT_EQ(arrive(morning + 10 * 3600), 30);
        ASSERT_EQ(mails->size(), 1u);
        EXPECT_EQ(mails->front().items.at(0).item_num, 25);
    }
}

TEST_F(Player, KeepsHisPurchasesFromOlderVersions) {
    folder.Write("data/hotfix/FirstRecharge.csv", "ID^Reward\n^\n1^1;2;3\n");
    {
        const auto& bought =
            Restore(R"({"Ver":2,"Lv":7,"Lv_":3,"IsFirstRecharge":true,"FirstRechargeTime":[2025,1,2,3,4,5],)"
                    R"("FirstRechargeReceive":[1],"MonthCardDeadline":5000000000,"SpeedIndex":9})")
                .PlayerData;
        EXPECT_EQ(bought.Lv, 7);
        EXPECT_NE(bought.ToJSON().find(R"("Lv_":7)"), std::string::npos);
        EXPECT_EQ(*bought.NewFirstRechargeBuyIds, std::vector{1});
        EXPECT_EQ(bought.NewFirstRechargeBuyTime->find(1)->at(0), 2025);
        EXPECT_EQ(bought.NewFirstRechargeReceive->find(1)->front(), 1);
        EXPECT_EQ(bought.AdMonthCardDeadline, 5'000'000'000);
        EXPECT_EQ(bought.GetCurShowSpeed(), 2) << "a speed that does not exist";
    }
    EXPECT_TRUE(Restore(R"({"Ver":3,"IsFirstRecharge":true})").PlayerData.NewFirstRechargeBuyIds->empty());
}

TEST_F(Player, IsToldOfNewPartsOfTheGameOnce) {
    folder.Write("data/hotfix/SystemUnlock.csv", "ID^SystemUnlock^Type1^Pram1^IsPopView\n^^^^\n"
                                                 "9^Mail^0^0^1\n11^Bag^3^5^0\n12^Compost^0^0^0\n");
    eng::ins<CommonConfig>().isGreeted = true;
    auto& player = PlayerManager::Ins();
    std::string told;
    const auto sub = eng::ins<eng::Events>().on(EventConfig::SystemUnlockFirst,
                                                [&](const SystemFirstUnlock& part) { told += part.Name + " "; });
    EXPECT_TRUE(player.CheckSystemUnlock(PlayerSystemUnlock::Mail));
    EXPECT_FALSE(player.CheckSystemUnlock(PlayerSystemUnlock::Mail, nullptr, true)) << "its notice comes first";
    EXPECT_EQ(Badge(PlayerSystemUnlock::Mail), BtnState::Lock);
    EXPECT_EQ(FuncPushManager::Ins().GetFuncUnlockData(), std::vector{PlayerSystemUnlock::Mail});
    FuncPushManager::Ins().SaveData(PlayerSystemUnlock::Mail);
    EXPECT_TRUE(FuncPushManager::Ins().GetFuncUnlockData().empty());
    EXPECT_NE(Badge(PlayerSystemUnlock::Mail), BtnState::Lock);

    EXPECT_FALSE(player.CheckSystemUnlock(PlayerSystemUnlock::Bag, nullptr, true));
    player.PlayerData.Lv = 5;
    for (int i = 0; i < 2; i++) EXPECT_TRUE(player.CheckSystemUnlock(PlayerSystemUnlock::Bag, nullptr, true));
    EXPECT_EQ(told, "Mail Bag ");
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 1u) << "of the row that names nothing";
}

// He has needed nine days to reach their level.
TEST_F(Player, HasSevenDaysFromTheMomentAtWhichTheyOpen) {
    for (const bool hasNetwork : {true, false}) {
        app.reset();
        std::filesystem::remove_all(folder.path + "/data");
        folder.Write("data/hotfix/SystemUnlock.csv", "ID^SystemUnlock^Type1^Pram1^IsPopView\n^^^^\n1^Task7Day^3^5^0\n");
        Start(morning);
        auto& player = PlayerManager::Ins();
        player.PlayerData.RegistTime = MainGame::CommonTools::Date2TimeList(morning - 9 * 86400);
        player.PlayerData.Lv = 5;
        if (hasNetwork)
            TimeManager::Ins().SetSeconds(morning);
        else
            player.CheckSystemUnlock(PlayerSystemUnlock::Task7Day, nullptr, true);
        EXPECT_EQ(player.GetSevenTime(), 0) << "whoever asks first";
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning + 3600);
        TimeManager::Ins().SetSeconds(morning + 3600);
        EXPECT_EQ(PlayerManager::Ins().GetSevenTime(), 3600);
    }
}

// Without a network, a phone's clock that is a year ahead would hold him on the first day for that long.
TEST_F(Player, HasSevenDaysAlsoWhereThePhonesClockWasAhead) {
    folder.Write("data/hotfix/SystemUnlock.csv", "ID^SystemUnlock^Type1^Pram1^IsPopView\n^^^^\n1^Task7Day^3^5^0\n");
    Start(morning + 365 * 86400);
    PlayerManager::Ins().PlayerData.Lv = 5;
    PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Task7Day, nullptr, true);
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning);
    for (const int day : {0, 1}) {
        TimeManager::Ins().SetSeconds(morning + day * 86400);
        EXPECT_EQ(PlayerManager::Ins().GetSevenTime(), day * 86400);
    }
}

TEST_F(Player, WinsFacesAndKeepsHisName) {
    folder.Write("data/hotfix/PlayerIcon.csv", "ID^Type^Icon^LockWay^WayParameter\n^^^^\n"
                                               "5^1^star^2^3\n6^1^leaf^0^0\n7^2^ring^0^0\n8^1^coin^3^100001\n"
                                               "9^1^lemon^1^505001\n10^1^pip^1^511001\n");
    auto& player = PlayerManager::Ins();
    Tessel::GameFacade::Ins().UID = "1234567890";
    EXPECT_EQ(player.GetPlayerName(), "Player567890");
    EXPECT_EQ(player.GetPlayerAvatar()->Icon, "leaf");
    EXPECT_EQ(player.GetPlayerAvatarFrame()->Icon, "ring");
    player.UpdateAvatorUnlockState();
    EXPECT_FALSE(player.PlayerData.UnlockAvatarList->has(5));
    EXPECT_TRUE(player.IsNewUnlockAvatar(8));
    EXPECT_FALSE(player.IsNewUnlockAvatar(6)) << "nobody had to win it";
    Ledger().LevelDB.CurrentLevel = 4;
    player.UpdateAvatorUnlockState();
    EXPECT_TRUE(player.IsNewUnlockAvatar(5));
    constexpr int lemon = 505001, laterFormOfPip = 511002;
    for (const int hero : {lemon, laterFormOfPip}) HeroSystemData::Ins().CreateHero(HeroCid{hero});
    EXPECT_TRUE(player.IsNewUnlockAvatar(9));
    EXPECT_FALSE(player.IsNewUnlockAvatar(10)) << "it belongs to the form that its row names";
}

TEST_F(Player, SeesOneTreasureAfterAnother) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^UnlockConditonType^ConditonPara^Duration\n^^^^\n"
                                                 "1^2^1^0^60\n2^7^1^1^60\n3^7^1^1^60\n4^7^1^9^60\n");
    auto& player = PlayerManager::Ins().PlayerData;
    const auto opened = [](std::int64_t minutesAgo) {
        return MainGame::CommonTools::Date2TimeList(morning - minutesAgo * 60);
    };
    EXPECT_EQ(BossTreasureShow().Id, -1);
    Ledger().LevelDB.CurrentLevel = 2;
    EXPECT_EQ(BossTreasureShow().Id, 2);
    EXPECT_TRUE(BossTreasureShow().CanPop);
    player.BossTreasurePopDic.Edit()[2] = opened(30);
    EXPECT_EQ(BossTreasureShow().Id, 2);
    EXPECT_NEAR(BossTreasureShow().RemainTime, 1800, 2);
    player.BuyBossTreasureIds.Edit().push_back(2);
    EXPECT_EQ(BossTreasureShow().Id, 3);
    player.BossTreasurePopDic.Edit()[3] = opened(61);
    EXPECT_EQ(BossTreasureShow().Id, -1);

    EXPECT_TRUE(CheckPotatoGiftShow());
    player.PotatoGiftPopTime = opened(73 * 60);
    EXPECT_FALSE(CheckPotatoGiftShow());
}

TEST_F(Player, TradesVouchersForDaysWithoutVideos) {
    auto& player = PlayerManager::Ins();
    auto& end = player.PlayerData.AdMonthCardDeadline;
    constexpr int voucher = 103301, sevenVouchers = 120'960;  // seconds
    TimeManager::Ins().SetSeconds(morning);
    for (auto [before, after] :
         {std::pair{std::int64_t{0}, morning + sevenVouchers},
          std::pair{morning + 1000, morning + 1000 + sevenVouchers}, std::pair{MainGame::forEver, MainGame::forEver}}) {
        end = before;
        Ledger().Add(voucher, 7, {});
        player.EnterScene(nullptr);
        EXPECT_NEAR(double(*end), double(after), 2);
        EXPECT_EQ(Ledger().GetResItemNum(voucher), 0);
    }
}
