#include "CityGame.h"
#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/device/sim_sdk.h"
#include "meta/common/Displays.h"
#include "meta/player/Patrol.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/MonthCardTool.h"

using namespace ZavUroz;
using eng::SimSdk;
using MainGame::PlayerManager;

namespace {

struct Films : CityGame {
    Films() {
        SignIn();
        MonthCardTool::Register();
    }
    void Wait(float seconds) {
        for (float past = 0; past < seconds; past += .1f) app->step(.1f);
    }
    int granted{};

    // A window that asks, and that the player may leave at once.
    void Ask(bool stays) {
        const auto ask = [](int& granted) -> eng::Task<> {
            co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog("", [&granted] { granted++; });
        };
        eng::Scope window;
        window.start(ask(granted));
        if (stays) Wait(40);
    }
};

}

TEST_F(Films, ARewardIsNeitherLostNorDoubled) {
    const struct {
        const char* name;
        SimSdk::Ad film;
        bool hasCard, stays;
        int granted;
    } cases[]{
        {"watched", SimSdk::Ad::Rewards, false, true, 1},
        {"watched, the window has gone", SimSdk::Ad::Rewards, false, false, 1},
        {"closed early", SimSdk::Ad::Closed, false, true, 0},
        {"never shown", SimSdk::Ad::Fails, false, true, 0},
        {"never answers", SimSdk::Ad::Silent, false, true, 0},
        {"with the card", SimSdk::Ad::Silent, true, false, 1},
    };
    for (const auto& one : cases) {
        granted = 0;
        eng::ins<SimSdk>().ad = one.film;
        PlayerManager::Ins().PlayerData.AdMonthCardDeadline = one.hasCard ? morning + 1000 : 0;
        Ask(one.stays);
        Wait(40);
        EXPECT_EQ(granted, one.granted) << one.name;
    }
}

// A phone may end the game behind a film, so what was earned is saved while that still shows. Nobody else gets one
// meanwhile, and a reward that is told twice pays once.
TEST_F(Films, OneFilmAtATimePaysWhenItsRewardIsTold) {
    auto& sdk = eng::ins<SimSdk>();
    sdk.ad = SimSdk::Ad::Silent;
    std::vector<bool> answers;
    const auto ask = [&] {
        app->tasks.start([](std::vector<bool>& answers) -> eng::Task<> {
            const auto grant = [] { Ledger().Add(ItemId::Gold, 70, {}); };
            answers.push_back(co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog("", grant));
        }(answers));
    };
    const auto tell = [&](const char* what) {
        const auto film = std::ranges::find(sdk.calls, "showRewardedVideo", &SimSdk::Call::method);
        ASSERT_NE(film, sdk.calls.end());
        std::get<eng::ForeignPtr>(film->arguments[1])->call(what, {});
        app->step();
    };
    const int before = Ledger().GetResItemNum(ItemId::Gold);
    ask();
    Wait(2);
    ask();
    EXPECT_EQ(answers, std::vector{false});  // the second one
    tell("onRewardedVideoAdOpened");
    tell("onRewardedVideoAdRewarded");
    tell("onRewardedVideoAdRewarded");
    ask();
    EXPECT_EQ(answers.size(), 2u);

    Start(morning);  // killed
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), before + 70);
}

// With the card it is paid at once, so a second tap may come before the button has gone.
TEST_F(Films, APatrolGoesForOneFilmADay) {
    for (const bool isFound : {true, false}) {
        if (!isFound) folder.Write("data/hotfix/Drop.csv", "ID^Type\n\n1^2\n");  // then the film waits, too
        Start(morning);
        MonthCardTool::Register();
        PlayerManager::Ins().PlayerData.AdMonthCardDeadline = morning + 1000;
        Ledger().LevelDB.ResetPatrolTimes();
        const int before = PlayerManager::Ins().PlayerData.PatrolTimes;
        for (int tap = 0; tap < 2; tap++) {
            app->tasks.start([]() -> eng::Task<> { co_await Patrol::Watch(); }());
            Wait(1);
        }
        EXPECT_EQ(PlayerManager::Ins().PlayerData.PatrolTimes, before + isFound);
        EXPECT_EQ(Patrol::IsFilmLeft(), !isFound);
    }
}

// The phone's own clock may be wrong, or put back on purpose.
TEST_F(Films, CardsRunByTheServersClockAlone) {
    constexpr std::int64_t day = 86400;
    const auto start = [this](std::int64_t phone) {
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(phone);
        MonthCardTool::Register();
    };
    TimeManager::Ins().SetSeconds(morning);
    MonthCardTool::AddMonthCard(MonthCardType::AD, MonthCardDurationType::Week);
    start(morning + 10 * day);
    TimeManager::Ins().SetSeconds(morning + 10 * day);
    Wait(61);
    start(morning + day);
    EXPECT_FALSE(MonthCardTool::IsMonthCardValid(MonthCardType::AD)) << "it has run out";

    start(morning + 365 * day);
    Ledger().Add(ItemId::VipWeekCard, 1, {});
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::VipWeekCard), 1) << "it waits for the time";
    TimeManager::Ins().SetSeconds(morning + 11 * day);  // with a network it is known before anybody takes cards
    MonthCardTool::Register();
    EnterCity();
    EXPECT_NEAR(PlayerManager::Ins().PlayerData.AdMonthCardDeadline, morning + 18 * day, 60);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::VipWeekCard), 0);
}

TEST_F(Films, OneMoreCardRunsLongerAndLeavesTheOtherAlone) {
    eng::writeFile(eng::dataPath("hotfix/MonthlyCard.csv"),
                   "ID^TitleKey^PriceId^Day^BuyReward^AD^DayReward^GainParagram1^GainParagram2^GainParagram3\n-\n"
                   "1^^^7^100002;60^^^^^5\n101^^^7^^^100002;30^^^5\n");
    TimeManager::Ins().SetSeconds(morning);
    auto& player = PlayerManager::Ins().PlayerData;
    Ledger().Spend(ItemId::Ticket, 30, "");
    const int diamonds = Ledger().GetResItemNum(ItemId::Diamond);
    constexpr std::int64_t week = 7 * 86400;

    MonthCardTool::AddMonthCard(MonthCardType::AD, MonthCardDurationType::Week);
    EXPECT_NEAR(player.AdMonthCardDeadline, morning + week, 60);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Ticket), 5);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), diamonds + 60);
    EXPECT_EQ(player.LastMonthCardReceiveTime, 0);
    MonthCardTool::AddMonthCard(MonthCardType::AD, MonthCardDurationType::Week);
    EXPECT_NEAR(player.AdMonthCardDeadline, morning + 2 * week, 60);

    MonthCardTool::AddMonthCard(MonthCardType::Diamond, MonthCardDurationType::Week);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), diamonds + 120 + 30);  // the first day at once
    player.LastMonthCardReceiveTime = morning - 3 * 86400;
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 3);
    MonthCardTool::AddMonthCard(MonthCardType::Diamond, MonthCardDurationType::Week);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), diamonds + 120 + 30 + 90);
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 0);  // paid, and not to be claimed again

    std::vector<int> shown;
    Displays::Ins().Rewards = [&shown](const std::vector<RewardShow>& rewards, const auto&, const auto&) {
        for (const auto& reward : rewards) shown.push_back(reward.Number);
    };
    Ledger().Add(ItemId::VipWeekCard, 2, {});  // a present: both cards, twice
    EXPECT_NEAR(player.AdMonthCardDeadline, morning + 4 * week, 60);
    EXPECT_NEAR(player.MonthCardDeadline, morning + 4 * week, 60);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::VipWeekCard), 0);
    Wait(1);
    EXPECT_EQ(shown, (std::vector{60, 60})) << "what each of them has brought";
}
