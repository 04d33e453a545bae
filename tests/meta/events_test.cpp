#include "data/LocalDataManager.h"
#include "data/LocalServer.h"
#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/activities/ActivityTaskManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/activities/RankedBoss.h"
#include "meta/Begin.h"
#include "meta/common/Displays.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/ArenaManager.h"
#include "meta/modes/PvPManager.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/people/MailManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

using namespace ZavUroz;

// A player, a calendar of his own, and the server that knows how late it is. It is the afternoon of 15 January 2027.
struct EventsGame : ServedGame {
    static constexpr const char* head = "ID^ActiveType^EndDeleteItem^GroupPara^Time^NeedLevel^Duration^RoundID\n\n";

    void Open(const std::string& calendar) {
        folder.Write("data/hotfix/ActiveCenter.csv", head + calendar);
        BeginRules<TaskManager, OperationActivityManager, ActivityTaskManager, MailManager, ActiveDevilManager>();
    }
    void ComeHome() {
        struct City : Tessel::BaseScene {
            City() : BaseScene("City", "") {}
        };
        Tessel::SceneManager::Ins().LoadScene<City>();
        for (int i = 0; i < 20; i++) app.step(.1f);
    }
    void Sleep(int days) {
        server.game.order("clock", {{"seconds", std::to_string(days * 86400)}});
        TimeManager::Ins().SetSeconds(server.game.world.now());
        app.step(.1f);
    }
    static OperationActivityManager& Events() { return OperationActivityManager::Ins(); }
    static ActiveDevilManager& Night() { return ActiveDevilManager::Ins(); }
    static int Running(EActivityType type) {
        const auto* round = Events().GetRound(type);
        return round ? round->ID : 0;
    }
};

// One sign for each day of two months: the round that runs. He is away from the 21st to the 30th day.
TEST_F(EventsGame, RoundsFollowEachOtherByTheClock) {
    Open("1^1005^100001^^202701170000^0^10^1\n"  // the 3rd to the 12th day
         "2^1005^^^202701270000^0^12^1\n"        // the next begins as it ends
         "3^1005^^^202702140000^0^20^1\n"        // begins on the 31st day
         "4^1005^^^202703060000^99^9^1\n");      // nobody has that level
    std::string days;
    for (int day = 1; day <= 60; day++) {
        if (day < 21 || day > 30) {
            ComeHome();
            const int round = Running(EActivityType::ActiveDevil);
            days += char('0' + round);
            if (!round) EXPECT_TRUE(Events().Shows().empty());
            if (round) EXPECT_EQ(Night().Data.ActiveCenterId, round);
            Night().Data.GroupLevel = round;  // what the next round must not find
        } else {
            days += ' ';
        }
        if (day == 5) SimDataManager::Ins().Add(100001, 50, {"Test"});
        if (day == 13) EXPECT_EQ(SimDataManager::Ins().GetResItemNum(100001), 0);  // it went with its round
        Sleep(1);
    }
    EXPECT_EQ(days, "00"
                    "1111111111"
                    "22222222"
                    "          "
                    "33333333333333333333"
                    "0000000000");
}

TEST_F(EventsGame, TellWhenTheyComeAgain) {
    Open("1^1001^^^202612010000^0^10^1\n"  // long over
         "2^1005^^^202612010000^0^10^1\n"  // so is this, but there are two more
         "3^1005^^^202703010000^0^10^1\n"
         "4^1005^^^202701200000^0^10^1\n"
         "5^1007^^^^0^10^1\n");  // one day
    EXPECT_EQ(Events().GetDaysToNext(EActivityType::DragonTreasure), std::nullopt);
    EXPECT_EQ(Events().GetDaysToNext(EActivityType::ActiveDevil), 5);
    EXPECT_EQ(Events().GetDaysToNext(EActivityType::ActiveFindTreasure), 0);
}

// Until the server has told the time, the device may be wrong by days: by its clock this round has not begun.
TEST_F(EventsGame, AWrongClockEndsNothing) {
    Open("1^1005^^^202701250000^0^10^1\n");
    server.gone = true;
    Events().Data.ActivityDatas.Edit()[1005] = {1, 0};
    Night().Data.MaxPoint = 500;
    ComeHome();
    EXPECT_EQ(Night().Data.MaxPoint, 500);
    EXPECT_TRUE(Events().Shows().empty());
    TimeManager::Ins().SetSeconds(1'800'000'000 + 12 * 86400);  // it is told while he is there
    EXPECT_EQ(Events().Shows().size(), 1u);
    EXPECT_EQ(Night().Data.MaxPoint, 500);
    EXPECT_EQ(Events().GetActivityEndTime(EActivityType::ActiveDevil), 1'799'942'400 + 20 * 86400);
}

TEST_F(EventsGame, ARoundWithoutItsRowEndsAndTheNextBegins) {
    Open("7^1005^^^202701150000^0^10^1\n");
    Events().Data.ActivityDatas.Edit()[1005] = {5, 1'900'000'000};
    Night().Data.MaxPoint = 500;
    ComeHome();
    EXPECT_EQ(Running(EActivityType::ActiveDevil), 7);
    EXPECT_EQ(Night().Data.MaxPoint, 0);
}

TEST_F(EventsGame, ARoundThatLosesItsStartGoesOnAndTheLogSaysSo) {
    Open("7^1005^^^^0^10^1\n");
    Events().Data.ActivityDatas.Edit()[1005] = {7, 1'900'000'000};
    ComeHome();
    EXPECT_EQ(Running(EActivityType::ActiveDevil), 7);
    EXPECT_FALSE(eng::logged(eng::Level::Error).empty());
}

TEST_F(EventsGame, ARoundThatLosesItsKindGoesOnWithoutAButton) {
    Open("1^1005^^8;2;fair;Fair;ActiveSum^202701150000^0^10^1\n"
         "2^100x^^8;1;fair;Fair;ActiveSum^202701150000^0^20^1\n"
         "3^1004^^^202703010000^0^10^1\n");
    Events().Data.ActivityDatas.Edit()[1004] = {2, 1'900'000'000};
    ComeHome();
    EXPECT_TRUE(Events().IsActivityOpen(EActivityType::ActiveTask));
    ASSERT_EQ(Events().Shows().size(), 1u);
    EXPECT_EQ(Events().Shows()[0].ActivityTypes, std::vector{EActivityType::ActiveDevil});
}

TEST_F(EventsGame, ASlipInOneStartStopsNoOtherRound) {
    Open("1^1001^^^soon^0^10^1\n"
         "2^1007^^^202602300000^0^999^1\n"  // there is no such day
         "3^1005^^^202701150000^0^10^1\n");
    ComeHome();
    ASSERT_EQ(Events().Shows().size(), 1u);
    EXPECT_EQ(Running(EActivityType::ActiveDevil), 3);
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 2u);
}

TEST_F(EventsGame, EventsOfAGroupShareAButton) {
    Open("1^1005^^8;2;fair;Fair;ActiveSum^202701150000^0^10^1\n"
         "2^1004^^8;1;fair;Fair;ActiveSum^202701150000^0^20^1\n"
         "3^1006^^^202701150000^0^10^1\n");
    ComeHome();
    ASSERT_EQ(Events().Shows().size(), 2u);
    const auto& fair = Events().Shows()[0];
    EXPECT_EQ(fair.ActivityTypes, (std::vector{EActivityType::ActiveTask, EActivityType::ActiveDevil}));
    EXPECT_EQ(Events().GetEndTime(fair), Events().GetActivityEndTime(EActivityType::ActiveTask));
    EXPECT_EQ(Events().Shows()[1].GroupId, 3);
}

TEST_F(EventsGame, AFightCallsAsLongAsATryIsLeft) {
    Open("1^1005^^^202701150000^0^10^1\n");
    ComeHome();
    MainGame::PlayerManager::Ins().PlayerData.Lv = 20;
    SimDataManager::Ins().Add(100002, 1000, {"Test"});
    const struct {
        const char* name;
        DayTries& tries;
        BtnState (*dot)();
        bool isSold{true};
    } modes[]{
        {"arena", ArenaManager::Ins().Data.Tries, [] { return Badge(PlayerSystemUnlock::Arena); }, false},
        {"duel", PvPManager::Ins().Data.Tries, [] { return Badge(PlayerSystemUnlock::PVP); }},
        {"team boss", TeamUpManager::Ins().Data.Tries, [] { return Badge(PlayerSystemUnlock::TeamUp); }},
        {"imps", Night().Data.Tries, [] { return Events().GetBtnState(EActivityType::ActiveDevil); }},
    };
    for (const int day : {1, 2}) {
        for (const auto& [name, tries, dot, isSold] : modes) {
            SCOPED_TRACE(fmt::format("{}, day {}", name, day));
            tries.Renew();
            while (tries.Left() > 0) {
                EXPECT_EQ(dot(), BtnState::ShowRedPonit);
                tries.Use();
            }
            EXPECT_EQ(dot(), BtnState::HideRedPoint);
            EXPECT_EQ(tries.Buy("Test"), isSold);
            EXPECT_EQ(dot(), isSold ? BtnState::ShowRedPonit : BtnState::HideRedPoint);
        }
        Sleep(1);
    }
}

// ---- Ranks ----

// Points count once although their answer was lost, more than 32 bits of them, and the rank is paid once although the
// first request for it failed.
TEST_F(EventsGame, ARankIsPaidOnceWhateverIsLost) {
    Open("1^1005^^^202701150000^0^2^1\n2^1005^^^202701170000^0^9^1\n");
    ComeHome();
    const auto lose = [this](std::string request) {
        server.spoil = [this, request](const std::string& path, server::Answer& answer) {
            if (!path.ends_with(request)) return;
            answer = {.status = 500};
            server.spoil = {};
        };
    };
    lose("/dkRank/upd");
    Night().EndBattle(3'000'000'000);  // he has no group yet
    for (int i = 0; i < 60; i++) app.step(.1f);
    EXPECT_EQ(Night().Data.TotalPoint, 3'000'000'000);
    EXPECT_EQ(Night().Data.MaxPoint, 3'000'000'000);

    auto& mails = Tessel::LocalDataManager::Ins().GetData<MailData>().Mails;
    Sleep(2);
    lose("/dkRank/list");
    ComeHome();
    EXPECT_EQ(Night().Data.TotalPoint, 0);
    EXPECT_EQ(Running(EActivityType::ActiveDevil), 2);
    EXPECT_TRUE(mails->empty());
    ComeHome();
    ComeHome();
    ASSERT_EQ(mails->size(), 1u);
    EXPECT_FALSE(mails->front().items.empty());
    EXPECT_TRUE(Night().Data.Claims->empty());
}

TEST_F(EventsGame, ARankWaitsForTablesThatPayIt) {
    Open("1^1005^^^202701150000^0^2^1\n");
    ComeHome();
    Night().EndBattle(1000);
    for (int i = 0; i < 60; i++) app.step(.1f);
    Sleep(2);
    const auto& mails = Tessel::LocalDataManager::Ins().GetData<MailData>().Mails;
    const auto comeHome = [this] {
        eng::drop<DataManager>();  // the tables are read anew
        eng::drop<Tessel::TableManager>();
        ComeHome();
    };
    for (const char* table : {"ActiveRank", "Email"}) {
        const std::string file = fmt::format("data/hotfix/{}.csv", table);
        folder.Write(file, "ID\n\n");
        comeHome();
        EXPECT_TRUE(mails->empty()) << table;
        std::filesystem::remove(folder.path + '/' + file);
    }
    comeHome();
    EXPECT_EQ(mails->size(), 1u);
}

// ---- Tasks of a season ----

struct SeasonGame : EventsGame {
    SeasonGame() {
        folder.Write("data/hotfix/Drop.csv", "ID^Type^FixDrop\n\n1^2^100002;7|104002;10\n");
        folder.Write("data/hotfix/ActiveTask.csv",
                     "ID^TaskGroupID^MissionType^Paragram^RefreshType^TaskShowCondition^ConditionParameter^"
                     "TaskRefresh^Reward\n\n"
                     "1^9^47^2^2^0^0^1^1\n"    // two nights, every day
                     "2^9^47^1^2^0^0^3^1\n"    // one, every three days
                     "3^9^49^100^2^0^0^0^1\n"  // so many points in all
                     "4^9^49^300^2^1^3^0^1\n"  // and then more
                     "5^8^47^1^2^0^0^0^1\n");  // of another season
        Open("1^1004^^^202701150000^0^30^9\n2^1004^^^202702140000^0^30^9\n");
        ComeHome();
    }
    static ActivityTaskManager& Tasks() { return ActivityTaskManager::Ins(); }
    static std::string List() {  // id:progress, and + for what can be claimed
        std::string list;
        for (const auto& task : Tasks().GetTaskData())
            list += fmt::format("{}:{}{} ", task.TaskId, task.Progress[0],
                                task.State == TaskDefine::State::Completed ? "+" : "");
        return list;
    }
    static void Fight(int points) {
        auto& events = eng::ins<eng::Events>();
        events.send(EventConfig::OnDevilsChallenge);
        events.send(EventConfig::OnDevilsSettle, {points});
    }
};

TEST_F(SeasonGame, OneTaskFollowsAnotherAndEachIsPaidOnce) {
    EXPECT_EQ(List(), "1:0 2:0 3:0 ");
    Fight(120);
    EXPECT_EQ(List(), "2:1+ 3:100+ 1:1 ");
    EXPECT_EQ(Events().GetBtnState(EActivityType::ActiveTask), BtnState::ShowRedPonit);
    EXPECT_FALSE(Tasks().ReceiveTask(1));
    EXPECT_TRUE(Tasks().CheckNextTask(3));
    const int before = SimDataManager::Ins().GetResItemNum(100002);
    EXPECT_TRUE(Tasks().ReceiveTask(3));
    EXPECT_FALSE(Tasks().ReceiveTask(3));
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(100002), before + 7);
    EXPECT_EQ(List(), "2:1+ 1:1 4:120 ");
}

TEST_F(SeasonGame, LeavesExperienceToTheWindowThatCountsIt) {
    std::vector<int> flown;
    Displays::Ins().Fly = [&](const AnimStruct& flight) { flown.push_back(flight.Id); };
    Fight(120);
    EXPECT_TRUE(Tasks().ReceiveTask(3, {{500, 900, 0}}));
    app.step(.1f);
    EXPECT_EQ(flown, std::vector{ItemId::Diamond});
}

// Also in the season that comes after a longer one.
TEST_F(SeasonGame, SmallTasksBeginAnewOnTheirDays) {
    for (const int beforeThat : {0, 30}) {
        SCOPED_TRACE(beforeThat);
        if (beforeThat) {
            Sleep(27);
            ComeHome();
            EXPECT_EQ(Running(EActivityType::ActiveTask), 2);
        }
        Fight(10);
        Sleep(1);
        EXPECT_EQ(List(), "2:1+ 1:0 3:10 ");
        Sleep(2);
        EXPECT_EQ(List(), "1:0 2:0 3:10 ");
    }
}

TEST_F(SeasonGame, ATaskThatAnUpdateBringsBeginsOnTheNextDay) {
    Fight(120);
    std::ofstream(folder.path + "/data/hotfix/ActiveTask.csv", std::ios::app) << "6^9^49^500^2^0^0^0^1\n";
    eng::drop<DataManager>();
    eng::drop<Tessel::TableManager>();
    Sleep(1);
    EXPECT_EQ(List(), "2:1+ 3:100+ 1:0 6:0 ");
    Fight(30);
    EXPECT_EQ(List(), "2:1+ 3:100+ 1:1 6:30 ");
}
