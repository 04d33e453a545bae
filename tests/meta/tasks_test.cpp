#include "CityGame.h"
#include "meta/common/Displays.h"
#include "meta/guide/Define.h"
#include "meta/hero/Define.h"
#include "meta/modes/Define.h"
#include "meta/shop/Define.h"
#include "meta/tasks/SevenDays.h"
#include "meta/tasks/TaskManager.h"

#include <fmt/format.h>

using namespace ZavUroz;
using List = TaskManager::List;

struct TasksTest : CityGame {
    static constexpr const char* head = "ID^TipsLanguage^MissionType^Paragram^RefreshType^Reward\n\n";

    TasksTest() {
        folder.Write("data/hotfix/Drop.csv", "ID^Type^FixDrop\n\n1^2^100002;7\n2^2^100005;20\n3^2^100001;50\n");
    }
    // Tasks 1, 2, 3 … of the day, each [kind; parameters; since when], and one box at 20 points
    void Play(const std::string& tasks, const std::string& ids, std::int64_t utc = morning) {
        folder.Write("data/hotfix/Task.csv", head + tasks);
        folder.Write("data/hotfix/TaskComplex.csv",
                     "ID^TaskType^SubTaskID^ActivenesLv^ActivenesReward\n\n1^1^" + ids + "^1;20|2;40^1;3\n");
        Start(utc);
        Tasks().Init();
    }
    static TaskManager& Tasks() { return TaskManager::Ins(); }
    static const NewTaskStruct& Task(int id) { return *Tasks().Find(List::DailyTask, id); }
    static int Progress(int id) { return Task(id).Progress; }
    void NewDay(int day) {
        TimeManager::Ins().SetSeconds(morning + day * 86400);
        app->step();
        app->step();
    }
};

// One line for each sort of counting: what happens, and what a task of that kind makes of it.
TEST_F(TasksTest, CountWhatTheyAskForUpToTheirTarget) {
    static eng::Events* events;
    const struct {
        const char* what;
        const char* task;  // kind ^ parameters
        std::function<void()> happens;
        int progress;
    } cases[] = {
        {"a level", "3^2",
         [] {
             events->send(EventConfig::OnTaskLevelFinish, {2, 5, 1});
         },
         1},
        {"an earlier level", "3^3",
         [] {
             events->send(EventConfig::OnTaskLevelFinish, {2, 5, 1});
         },
         0},
        {"a wave of a lost level", "4^2;4",
         [] {
             events->send(EventConfig::OnTaskLevelFinish, {2, 5, 0});
         },
         1},
        {"waves of the level that he is in", "4^1;3",
         [] {
             Ledger().LevelDB.MaxLayer = 3;
             events->send(EventConfig::OnKillMonster, {1});
         },
         1},
        {"a hero of the family", "5^2;10",
         [] {
             events->send(EventConfig::OnHeroUpgrade, {2, 12, 1});
         },
         10},
        {"a hero of another family", "5^1;10",
         [] {
             events->send(EventConfig::OnHeroUpgrade, {2, 12, 1});
         },
         0},
        {"trainings", "21^9;0",
         [] {
             events->send(EventConfig::OnHeroUpgrade, {2, 12, 3});
         },
         3},
        {"items", "6^100002;9", [] { Ledger().Add(ItemId::Diamond, 4, {}); }, 4},
        {"other items", "6^100003;9", [] { Ledger().Add(ItemId::Diamond, 4, {}); }, 0},
        {"gold spent", "14^90", [] { Ledger().Spend(ItemId::Gold, 50, ""); }, 50},
        {"gold gained", "14^90", [] { Ledger().Add(ItemId::Gold, 50, {}); }, 0},
        {"great boxes", "12^20;201",
         [] {
             events->send(EventConfig::OnOpenTreasureBox, {101, 10});
         },
         10},
        {"small boxes", "12^20;201",
         [] {
             events->send(EventConfig::OnOpenTreasureBox, {1, 10});
         },
         0},
        {"pests", "16^150", [] { events->send(EventConfig::OnKillMonster, {999}); }, 150},
        {"money", "36^3000", [] { events->send(EventConfig::OnRecharge, {648}); }, 648},
        {"days with money", "38^0;3", [] { events->send(EventConfig::OnRecharge, {648}); }, 1},
        {"days with less than no money", "38^-1;3", [] { events->send(EventConfig::OnRecharge, {648}); }, 0},
        {"battles", "8^3", [] { events->send(EventConfig::OnTaskChallenge); }, 1},
        {"nothing known", "999^3", [] { events->send(EventConfig::OnTaskChallenge); }, 0},
    };
    std::string tasks, ids;
    int id = 0;
    for (const auto& each : cases) {
        tasks += fmt::format("{}^^{}^2^1\n", ++id, each.task);
        ids += (id > 1 ? ";" : "") + std::to_string(id);
    }
    Play(tasks, ids);
    events = &eng::ins<eng::Events>();
    for (id = 0; const auto& each : cases) {
        for (auto& [other, task] : Tasks().Data.DailyTasks.Edit()) task.Progress = task.IsCompleted = 0;
        each.happens();
        EXPECT_EQ(Progress(++id), each.progress) << each.what;
    }
}

TEST_F(TasksTest, HaveWordsForAllThatATableMayAskFor) {
    Start(morning);
    const std::pair<int, std::vector<int>> asked[] = {{5, {1, 9}},  {5, {4, 9}},    {7, {1, 9}},  {7, {2, 9}},
                                                      {12, {9, 1}}, {12, {9, 201}}, {44, {9, 6}}, {38, {0, 9}}};
    for (const auto& [kind, parameters] : asked) {
        const auto title = TitleOf({.TipsLanguage = "Task_Family", .MissionType = kind, .Paragram = parameters});
        EXPECT_TRUE(title.find('9') != title.npos && title.find("Error") == title.npos) << title;
    }
}

TEST_F(TasksTest, OfTodayBeginWithWhatWasDoneTodayAndOthersWithAll) {
    const std::string tasks = "1^^16^150^1^1\n2^^16^150^3^1\n3^^16^150^2^1\n4^^17^1^2^1\n5^^3^6^1^1\n6^^50^5^3^1\n"
                              "7^^21^9^1^1\n";
    const auto beat = [](int pests) {  // as a battle does: one by one, and all together at its end
        PlayerManager::Ins().PlayerData.KillMonsterNum += pests;
        eng::ins<eng::Events>().send(EventConfig::OnKillMonster, {pests});
    };
    Play(tasks, "1;4");
    NewDay(0);
    beat(40);
    eng::ins<eng::Events>().send(EventConfig::OnPlantHarvest);
    NewDay(1);
    beat(30);
    eng::ins<eng::Events>().send(EventConfig::OnPlantHarvest);
    Ledger().LevelDB.CurrentLevel = 6;  // the last one stays the current one when it is won
    Ledger().LevelDB.MaxLayer = 99;
    for (const int family : {1, 2}) PlayerManager::Ins().PlayerData.HeroUpgradeTimes.Edit()[family] = 3;
    Tessel::LocalDataManager::Ins().CheckSave();

    Play(tasks, "1;2;3;4;5;6;7", morning + 86400);  // a new version has more tasks
    EXPECT_EQ(Progress(1), 70);
    EXPECT_EQ(Progress(2), 30);
    EXPECT_EQ(Progress(3), 0);
    EXPECT_EQ(Task(4).IsCompleted, 1);
    EXPECT_EQ(Task(5).IsCompleted, 1);
    EXPECT_EQ(Progress(6), 1);
    EXPECT_EQ(Progress(7), 6) << "of all families";
}

TEST_F(TasksTest, AndBoxesPayOnceAndBeginAnewEachDay) {
    Play("1^^8^1^3^2\n2^^37^1^3^1\n3^^17^1^2^1\n", "1;2;3");
    NewDay(0);
    auto& tasks = Tasks();
    EXPECT_EQ(Progress(2), 1);  // he is here: one of the two others is done
    EXPECT_FALSE(tasks.ReceiveTask(List::DailyTask, 1));
    EXPECT_FALSE(tasks.ReceiveBoxes(List::DailyTask));
    eng::ins<eng::Events>().send(EventConfig::OnTaskChallenge);
    EXPECT_EQ(Task(2).IsCompleted, 1);

    EXPECT_TRUE(tasks.ReceiveTask(List::DailyTask, 1));
    EXPECT_FALSE(tasks.ReceiveTask(List::DailyTask, 1));
    EXPECT_EQ(tasks.GetPoints(List::DailyTask), 20);
    const int diamonds = Ledger().GetResItemNum(ItemId::Diamond), gold = Ledger().GetResItemNum(ItemId::Gold);
    EXPECT_TRUE(tasks.ReceiveBoxes(List::DailyTask));
    EXPECT_FALSE(tasks.ReceiveBoxes(List::DailyTask));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), diamonds + 7);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), gold);  // the second box is still closed

    NewDay(1);
    EXPECT_EQ(tasks.GetPoints(List::DailyTask), 0);
    EXPECT_EQ(Task(1).IsReceive + Task(1).IsCompleted, 0);
    EXPECT_EQ(tasks.GetBoxes(List::DailyTask)[0].State, TaskDefine::TaskBoxState::Deficiency);
}

TEST_F(TasksTest, OfAChapterLeadToTheNextOne) {
    folder.Write("data/hotfix/TaskMain.csv", "ID^SubtaskID^Reward\n\n1^1;2^1\n2^3^1\n");
    Play("1^^8^1^1^3\n2^^8^2^1^3\n3^^8^2^1^3\n", "");
    auto& tasks = Tasks();
    std::string stories;  // that could be told
    const auto heard = Tessel::EventController::Ins().on(StoryTriggerEvent::StoryTrigger, [&](const auto& what) {
        stories += fmt::format("{}:{} ", int(what.Type), what.Id);
    });
    const auto fight = [] { eng::ins<eng::Events>().send(EventConfig::OnTaskChallenge); };
    using State = TaskManager::ChapterState;
    fight();
    EXPECT_EQ(tasks.GetChapterState(), State::Open);
    fight();
    EXPECT_EQ(tasks.GetChapterState(), State::Completed);
    EXPECT_FALSE(tasks.ChapterComplete());
    const int diamonds = Ledger().GetResItemNum(ItemId::Diamond);
    EXPECT_TRUE(tasks.ReceiveTask(List::MainTask, 1) && tasks.ReceiveTask(List::MainTask, 2));
    EXPECT_TRUE(tasks.ChapterComplete());
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), diamonds + 7);
    EXPECT_FALSE(tasks.ChapterComplete());
    EXPECT_EQ(stories, "3:1 2:2 ");
    EXPECT_EQ(tasks.GetTasks(List::MainTask).size(), 1u);
    fight();
    fight();
    EXPECT_TRUE(tasks.ReceiveTask(List::MainTask, 3) && tasks.ChapterComplete());
    EXPECT_EQ(tasks.GetChapterState(), State::None);
}

TEST_F(TasksTest, OfAChapterStandAsANewerTableHasThem) {
    for (const char* tasks : {"1;2", "3;2;1"}) {
        folder.Write("data/hotfix/TaskMain.csv", std::string("ID^SubtaskID^Reward\n\n1^") + tasks + "^1\n");
        Play("1^^8^1^1^3\n2^^8^1^1^3\n3^^8^1^1^3\n", "");
        Tessel::LocalDataManager::Ins().CheckSave();
    }
    std::vector<int> order;
    for (const auto& task : Tasks().GetTasks(List::MainTask)) order.push_back(task.TaskId);
    EXPECT_EQ(order, (std::vector{3, 2, 1}));
}

TEST_F(TasksTest, AreDoneWhereANewerTableAsksForLess) {
    const struct {
        const char* asked;  // kind ^ how often; two have a slip
        int battles, isDone;
    } tables[] = {{"8^3", 2, 0}, {"8^", 0, 0}, {"^3", 0, 0}, {"8^2", 0, 1}};
    for (const auto& [asked, battles, isDone] : tables) {
        folder.Write("data/hotfix/TaskMain.csv", "ID^SubtaskID^Reward\n\n1^1^1\n");
        Play(fmt::format("1^^{}^1^3\n", asked), "");
        for (int i = 0; i < battles; i++) eng::ins<eng::Events>().send(EventConfig::OnTaskChallenge);
        EXPECT_EQ(Tasks().Find(List::MainTask, 1)->IsCompleted, isDone) << asked;
        Tessel::LocalDataManager::Ins().CheckSave();
    }
}

TEST_F(TasksTest, ATableWithASlipNeitherPaysNorTakesAnything) {
    const std::string chapters = "ID^SubtaskID^Reward\n\n";
    folder.Write("data/hotfix/TaskMain.csv", chapters + "1^1;2^1\n2^3^1\n");
    Play("1^^8^1^1^3\n2^^8^1^1^3\n3^^8^2^1^3\n", "");
    eng::ins<eng::Events>().send(EventConfig::OnTaskChallenge);
    EXPECT_TRUE(Tasks().ReceiveTask(List::MainTask, 1));
    for (const char* slip : {"1^^1\n2^3^1\n", "1^1;x^1\n2^3^1\n", "1^1;77^1\n2^3^1\n", "1^1;2^1\n2^3^1\n"}) {
        Tessel::LocalDataManager::Ins().CheckSave();
        folder.Write("data/hotfix/TaskMain.csv", chapters + slip);
        Start(morning);
        auto& tasks = Tasks();
        tasks.Init();
        EXPECT_FALSE(tasks.ChapterComplete()) << slip;
        EXPECT_FALSE(tasks.ReceiveTask(List::MainTask, 1)) << slip;
        ASSERT_TRUE(tasks.Find(List::MainTask, 2)) << slip;
        EXPECT_EQ(tasks.Find(List::MainTask, 2)->IsCompleted, 1) << slip;
    }
    Tasks().Data.MainTasks = {};
    EXPECT_FALSE(Tasks().ChapterComplete());

    TimeManager::Ins().SetSeconds(morning);
    MainGame::PlayerManager::Ins().SetSevenUnlockTime(true);
    eng::ins<eng::Events>().send(EventConfig::SystemUnlockFirst, {"Task7Day"});
    EXPECT_TRUE(Tasks().Data.SevenDayTasks->empty());
    Tessel::LocalDataManager::Ins().CheckSave();
    folder.Write("data/hotfix/TaskComplex.csv", "ID^TaskType^SubTaskID\n\n1^3^1|2\n");
    Start(morning);
    Tasks().Init();
    EXPECT_EQ(Tasks().Data.SevenDayTasks->size(), 2u) << "those of the first seven days come with their table";
}

TEST_F(TasksTest, PayLaterWhereATableHasLostTheirRewards) {
    folder.Write("data/hotfix/Drop.csv", "ID^Type^FixDrop\n\n1^2^\n");
    Play("1^^8^1^1^2\n", "1");
    eng::ins<eng::Events>().send(EventConfig::OnTaskChallenge);
    Ledger().Add(ItemId::DailyActivity, 20, {.reason = "test"});
    EXPECT_FALSE(Tasks().ReceiveTask(List::DailyTask, 1));
    EXPECT_FALSE(Tasks().ReceiveBoxes(List::DailyTask));
    Tessel::LocalDataManager::Ins().CheckSave();
    folder.Write("data/hotfix/Drop.csv", "ID^Type^FixDrop\n\n1^2^100002;7\n2^2^100005;20\n");
    Start(morning);
    EXPECT_TRUE(Tasks().ReceiveBoxes(List::DailyTask));
    EXPECT_TRUE(Tasks().ReceiveTask(List::DailyTask, 1));
}

TEST_F(TasksTest, OfTheFirstSevenDaysBeginTogetherAndCallDayByDay) {
    Play("1^^8^1^2^3\n2^^8^2^2^3\n3^^8^2^2^3\n", "");
    folder.Write("data/hotfix/TaskComplex.csv",
                 "ID^TaskType^SubTaskID^ActivenesLv^ActivenesReward\n\n1^3^1|2;3;1^1;20^1\n");
    Start(morning);
    auto& tasks = Tasks();
    tasks.Init();
    const auto fight = [] { eng::ins<eng::Events>().send(EventConfig::OnTaskChallenge); };
    TimeManager::Ins().SetSeconds(morning);
    MainGame::PlayerManager::Ins().SetSevenUnlockTime(true);
    eng::ins<eng::Events>().send(EventConfig::SystemUnlockFirst, {"Task7Day"});
    EXPECT_EQ(tasks.GetTasks(List::SevenDayTask, 2).size(), 3u) << "one is from the first day, too";
    fight();
    EXPECT_TRUE(tasks.HasRewards(List::SevenDayTask) && tasks.ReceiveTask(List::SevenDayTask, 1));
    fight();
    EXPECT_FALSE(tasks.HasRewards(List::SevenDayTask));  // those of tomorrow
    app->sleep(86400);
    EXPECT_TRUE(tasks.HasRewards(List::SevenDayTask));
    EXPECT_TRUE(tasks.ReceiveTask(List::SevenDayTask, 2));
    app->sleep(6 * 86400);
    tasks.Data.SevenDayTasks.Edit().find(3)->IsCompleted = 0;
    tasks.Data.SevenDayTasks.Edit().find(3)->Progress = 0;
    fight();
    EXPECT_EQ(tasks.Find(List::SevenDayTask, 3)->Progress, 0);  // it is over

    auto& ledger = SimDataManager::Ins();
    EXPECT_FALSE(SevenDays::HasLeft());
    ledger.Add(ItemId::SevenDayActivity, 20, {.reason = "test"});
    tasks.Data.SevenDayTasks.Edit().find(3)->IsCompleted = 1;
    const int diamonds = ledger.GetResItemNum(ItemId::Diamond), gold = ledger.GetResItemNum(ItemId::Gold);
    std::string shown;
    Displays::Ins().Rewards = [&shown](const std::vector<RewardShow>& rewards, const auto&, const auto&) {
        for (const auto& reward : rewards) shown += fmt::format("{} ", reward.Number);
    };
    EXPECT_TRUE(SevenDays::HasLeft());
    for (int times = 0; times < 2; times++) SevenDays::TakeLeft();
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Diamond), diamonds + 7) << "a basket that he has not opened is his, once";
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), gold + 50) << "and so is what a task pays";
    app->step();
    EXPECT_EQ(shown, "50 7 ");
    EXPECT_FALSE(SevenDays::HasLeft());

    app->step(61);
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning);
    EXPECT_EQ(SevenDays::GetSecondsLeft(), 0) << "without a network they don't come back";
}
