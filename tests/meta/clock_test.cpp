#include "CityGame.h"
#include "data/LocalServer.h"
#include "data/Prompts.h"
#include "data/ServerDataManager.h"
#include "engine/device/device.h"
#include "meta/common/GameConfig.h"

using namespace ZavUroz;

struct ClockTest : CityGame {
    std::string resets;

    void Listen() {
        auto& clock = TimeManager::Ins();
        clock.OnNewDay(NewDayStep::TeamUp, [this](bool) { resets += "team "; });
        clock.OnNewDay(NewDayStep::Shop, [](bool) { throw std::runtime_error("the shop is closed"); });
        clock.OnNewDay(NewDayStep::Tasks, [this](bool isNewWeek) { resets += isNewWeek ? "week " : "day "; });
    }
};

TEST_F(ClockTest, EveryMidnightResetsOnceAlsoAfterASleepAndARestart) {
    auto& clock = TimeManager::Ins();
    Listen();
    app->step();
    EXPECT_EQ(resets, "");  // nobody knows yet which day it is
    clock.SetSeconds(morning);
    app->step();
    app->step();
    EXPECT_EQ(std::exchange(resets, {}), "week team ");

    EXPECT_EQ(clock.GetSeconds2NextDay(), 16 * 3600);
    app->sleep(16 * 3600 - 1);
    app->step(0.5f);
    EXPECT_EQ(resets, "");
    app->step(1);
    EXPECT_EQ(std::exchange(resets, {}), "day team ");
    clock.SetSeconds(morning + 16 * 3600 - 1);  // the server is a second behind
    app->step();
    app->step(2);
    EXPECT_EQ(resets, "");
    EXPECT_EQ(MainGame::PlayerManager::Ins().PlayerData.LoginDays, 2);
    Tessel::LocalDataManager::Ins().CheckSave();

    Start(morning + 7 * 86400);
    Listen();
    TimeManager::Ins().SetSeconds(morning + 7 * 86400);
    app->step();
    app->step();
    EXPECT_EQ(resets, "week team ");
    EXPECT_EQ(MainGame::PlayerManager::Ins().PlayerData.LoginDays, 3);
}

TEST_F(ClockTest, PacksOfTheDayCanBeTakenAgain) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^LimitType\n\n1^1\n2^2\n");
    Start(morning);
    auto& player = MainGame::PlayerManager::Ins();
    TimeManager::Ins().SetSeconds(morning);
    app->step();
    for (int gift : {1, 2}) player.PlayerData.GiftTimes.Edit()[gift] = 3;
    app->sleep(86400);
    app->step();
    EXPECT_EQ(player.GetGiftTimes(1), 3);
    EXPECT_EQ(player.GetGiftTimes(2), 0);
}

struct ServedClock : ServedGame {
    ServedClock() {
        Tessel::ServerDataManager::Ins().SetServerUrl("http://game", LocalServer::cipherKey);
        CityGame::Open();
    }
    static std::int64_t Ahead() { return TimeManager::Ins().GetCurSeconds() - eng::ins<eng::Time>().utc(); }
};

TEST_F(ServedClock, FollowsTheServerAndAsksAgainAsOftenAsThePlayerWants) {
    int prompts = 0;
    Tessel::Prompts::Ins().ShowNetworkPrompt = [&]() -> eng::Task<> {
        prompts++;
        server.gone = prompts < 2;
        co_return;
    };
    server.game.world.clockShift = 500;
    server.gone = true;
    CityGame::LoadCity();
    EXPECT_TRUE(app.stepUntil([] { return Ahead() > 0; }));
    EXPECT_EQ(prompts, 2);
    EXPECT_NEAR(Ahead(), 500, 1);

    server.game.world.clockShift = 900;  // the player has put his phone away, and its clock back
    app.changeFocus(false);
    app.sleep(3600);
    app.changeFocus(true);
    app.step();
    EXPECT_TRUE(app.stepUntil([] { return Ahead() > 800; }));
    EXPECT_EQ(eng::logged(eng::Level::Error), std::vector<std::string>{});
}

TEST_F(ServedClock, ATesterCanHaveTheDevicesClockAndNeedsNoServerForIt) {
    auto& clock = TimeManager::Ins();
    server.gone = true;
    eng::ins<eng::Prefs>().set("IsLocalTime", 1);
    clock.SetSeconds(eng::ins<eng::Time>().utc() + 5000);
    EXPECT_EQ(Ahead(), 5000);  // a player cannot
    eng::ins<CommonConfig>().GMOrderEnable = true;
    clock.GetServerSceonds();
    EXPECT_EQ(Ahead(), 5000);  // the clock is only set in the city
    CityGame::LoadCity();
    EXPECT_TRUE(app.stepUntil([] { return Ahead() == 0; }));
    clock.SetSeconds(eng::ins<eng::Time>().utc() + 5000);
    EXPECT_EQ(Ahead(), 0);
}
