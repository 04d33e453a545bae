#include "CityGame.h"
#include "engine/events.h"
#include "meta/model/EventConfig.h"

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
