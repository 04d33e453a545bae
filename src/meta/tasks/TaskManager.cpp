#include "meta/tasks/TaskManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/play/play.h"
#include "framework/GameFacade.h"
#include "meta/activities/Carnival.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/guide/Define.h"
#include "meta/hero/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Define.h"
#include "meta/shop/Goods.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tasks/SevenDays.h"

#include <algorithm>
#include <ranges>

namespace ZavUroz {
using TaskDefine::State, TaskDefine::TaskBoxState, TaskDefine::TaskType;

namespace {

const TaskCfg* RowOf(int task) { return TableManager::Ins().Row<TaskCfg>(task); }

const TaskComplexCfg* GroupOf(TaskManager::List list) {
    const auto& rows = TableManager::Ins().Rows<TaskComplexCfg>();
    const auto found = std::ranges::find(rows, int(list), &TaskComplexCfg::TaskType);
    return found == rows.end() ? nullptr : &*found;
}

std::vector<int> TasksOf(const TaskComplexCfg* group) {  // of all its days
    std::vector<int> all;
    if (group)
        for (const auto& day : group->SubTaskID) all.insert(all.end(), day.begin(), day.end());
    return all;
}

// A table with a slip takes no task away: with the next one, what was claimed could be claimed again.
bool IsWhole(const std::vector<int>& tasks) {
    return !tasks.empty() && std::ranges::all_of(tasks, [](int id) { return RowOf(id); });
}

// Whether an event has this task on one of these days, from 1 on.
bool IsOfDays(TaskManager::List list, int task, int first, int last) {
    const auto* group = GroupOf(list);
    const auto has = [task](const auto& day) { return std::ranges::count(day, task) > 0; };
    return group && std::ranges::any_of(group->SubTaskID | std::views::take(last) | std::views::drop(first - 1), has);
}

State StateOf(const NewTaskStruct& task) {
    return task.IsReceive == 1 ? State::Receive : task.IsCompleted == 1 ? State::Completed : State::Skip;
}

ShowRewardStruct Gift(const ItemCounts& rewards) {
    ShowRewardStruct gift;
    gift.RewardDic = rewards;
    gift.IsAddRwd = true;
    return gift;
}

void MakeFly(ShowRewardStruct& gift, std::vector<eng::Vec3> from) {
    gift.Type = ShowRewardType::FlyAnim;
    gift.IsFly = gift.IsUpSpring = true;
    if (!from.empty()) from.resize(gift.RewardDic.size(), from.back());
    gift.PosList = std::move(from);
}

int DayOfSeven() { return SevenDays::GetToday() + 1; }

void ReportSevenDayTask(int task, int points) {
    TASDK::Ins().Track(ta::Task7DayFinish{task, DayOfSeven()});
    TASDK::Ins().Track(ta::Task7DayActivity{points, DayOfSeven()});
}

void ReportSevenDayBox(int box, int drop) {
    ta::Task7DayBox report{box + 1, DayOfSeven(), {}};
    for (const auto& reward : RewardTools::GetAllRewardShowListByDrop(drop))
        report.task7day_reward.push_back({reward.Id, reward.Number});
    TASDK::Ins().Track(report);
}

template <TaskManager::List List> bool HasRewards() { return TaskManager::Ins().HasRewards(List); }
const Listed ofTheDay{RedDot{PlayerSystemUnlock::TaskDay, HasRewards<TaskManager::List::DailyTask>}};
const Listed ofTheWeek{RedDot{PlayerSystemUnlock::TaskDay, [] {
                                  const bool isOpen = PlayerManager::Ins().CheckSystemUnlock(
                                      PlayerSystemUnlock::TaskWeek, nullptr, true);
                                  return isOpen && HasRewards<TaskManager::List::WeeklyTask>();
                              }}};
const Listed ofSevenDays{RedDot{PlayerSystemUnlock::Task7Day, HasRewards<TaskManager::List::SevenDayTask>}};
const Listed ofTheCarnival{RedDot{PlayerSystemUnlock::ServerLaunchCarnival, HasRewards<TaskManager::List::Carnival>}};

}

// Where a list is saved, and what counts towards its boxes.
struct TaskManager::Shelf {
    List list;
    Prop<Tasks> MainTaskData::*tasks;
    Prop<std::vector<bool>> MainTaskData::*boxes{};
    int points{};
};
const TaskManager::Shelf TaskManager::shelves[] = {
    {List::MainTask, &MainTaskData::MainTasks},
    {List::DailyTask, &MainTaskData::DailyTasks, &MainTaskData::DailyReward, ItemId::DailyActivity},
    {List::WeeklyTask, &MainTaskData::WeeklyTasks, &MainTaskData::WeeklyReward, ItemId::WeeklyActivity},
    {List::RichTempleTask, &MainTaskData::RichTempleTasks},
    {List::SevenDayTask, &MainTaskData::SevenDayTasks, &MainTaskData::SevenDayReward, ItemId::SevenDayActivity},
    {List::SevenDayWelfare, &MainTaskData::SevenDayWelfareTasks},
    {List::Carnival, &MainTaskData::CarnivalTasks},
};
const TaskManager::Shelf* TaskManager::ShelfOf(List list) {
    const auto* found = std::ranges::find(shelves, list, &Shelf::list);
    return found == std::end(shelves) ? nullptr : found;
}

TaskManager::TaskManager() : Data(LocalDataManager::Ins().GetData<MainTaskData>()) {}

void TaskManager::Init() {
    Fit();
    Listen();
    TimeManager::Ins().OnNewDay(NewDayStep::Tasks, [this](bool isNewWeek) {
        LocalDataManager::Ins().GetData<IntradayData>().ResetData();
        eng::ins<eng::Events>().send(EventConfig::OnLogin);
        BeginPeriod(List::DailyTask);
        if (isNewWeek) BeginPeriod(List::WeeklyTask);
    });
    // What tasks of this kind ask for was done so often.
    eng::ins<eng::Play>().action("task KIND NUMBER", [this](const eng::Play::Words& words) {
        Count(TaskType(std::stoi(words.at(0))), std::stoi(words.at(1)));
    });
}

// ---- Progress ----

void TaskManager::Listen() {
    using namespace EventConfig;
    const auto on = [this](const auto& event, auto handler) {
        subs_.push_back(eng::ins<eng::Events>().on(event, std::move(handler)));
    };
    on(EventConfig::OnTaskLevelFinish, [this](const ZavUroz::OnTaskLevelFinish& now) {
        Advance(TaskType::Level, [&](const TaskAim& aim, int) { return now.IsWin == 1 && now.LevelID >= aim.first; });
        Advance(TaskType::LevelLayer, [&](const TaskAim& aim, int) {
            return (now.IsWin == 1 && now.LevelID >= aim.first) || (now.LevelID == aim.first && now.Layer > aim.second);
        });
    });
    on(EventConfig::OnHeroUpgrade, [this](const ZavUroz::OnHeroUpgrade& now) {
        Advance(TaskType::HeroUpgrade, [&](const TaskAim& aim, int progress) {
            return !aim.first || aim.first == now.CampType ? now.Lv : progress;
        });
        Count(TaskType::HeroUpgradeTimes, now.Times, now.CampType);
        for (const auto kind : {TaskType::HeroTotalLV, TaskType::CumulativeHeroLevel, TaskType::HeroLVCount})
            Renew(kind);
    });
    on(OnTaskGetItem, [this](const OnTaskItemsChanged& now) {
        for (const auto& item : now.resList) Count(TaskType::GetItems, item.Num, item.Id);
    });
    on(OnResCost, [this](const OnTaskItemsChanged& now) {
        for (const auto& item : now.resList) {
            if (item.Id == ItemId::Gold) Count(TaskType::GoldCost, item.Num);
            if (item.Id == ItemId::Diamond) Count(TaskType::DiamondCost, item.Num);
            if (item.Id == ItemId::Ticket) Count(TaskType::ConsumeTicket, item.Num);
        }
    });
    on(EventConfig::OnKillMonster, [this](const ZavUroz::OnKillMonster& now) {
        Count(TaskType::KillMonster, now.Num);
        Renew(TaskType::LevelLayer);  // the battle has ended, and its waves count also when it was lost
    });
    on(OnPlantHarvest, [] { PlayerManager::Ins().PlayerData.PlantHarvestTimes += 1; });
    on(OnBeeAllocate, [] { PlayerManager::Ins().PlayerData.BeeAllocateTimes += 1; });
    on(EventConfig::OnOpenTreasureBox,
       [this](const ZavUroz::OnOpenTreasureBox& now) { Count(TaskType::OpenTreasureBox, now.OpenTimes, now.BoxType); });
    on(EventConfig::OnPastWarsWin, [this](const ZavUroz::OnPastWarsWin& now) {
        Advance(TaskType::PastWars,
                [&](const TaskAim& aim, int) { return aim.first == now.Chpater && aim.second == now.Level; });
    });
    on(EventConfig::OnRecharge, [this](const ZavUroz::OnRecharge& now) {
        Count(TaskType::Recharge, now.Amount);
        const int since = int((TimeManager::Ins().GetCurSeconds() - PlayerManager::Ins().GetSevenTime()) / 86400);
        Advance(TaskType::CumulativeRechargeDays,
                [&](const TaskAim& aim, int) { return GetCumulativeRechargeDays(aim.first, since, now.Amount); });
    });
    on(EventConfig::OnFruitCompose, [this](const ZavUroz::OnFruitCompose& now) {
        for (const auto& [fruit, count] : now.Result)
            if (const auto* row = TableManager::Ins().Row<DivineTreeFruitCfg>(fruit))
                Count(TaskType::FruitCompose, count, row->Quality);
    });
    on(EventConfig::OnHeroCompose, [this](const ZavUroz::OnHeroCompose& now) {
        for (const auto& [hero, count] : now.Result)
            if (const auto* row = TableManager::Ins().Row<HeroCfg>(hero))
                Count(TaskType::HeroCompose, count, row->Quality);
        Renew(TaskType::BattleHero);
    });
    on(SystemUnlockFirst, [this](const SystemFirstUnlock& now) { OnFuncUnlock(now.Name); });

    const std::pair<eng::Event<>, TaskType> once[] = {{OnTaskChallenge, TaskType::Challenge},
                                                      {OnBuyShopGoods, TaskType::BuyShopGoods},
                                                      {OnLogin, TaskType::Login},
                                                      {OnWatchAdvertisement, TaskType::WatchAdvertisement},
                                                      {OnDailyChallenge, TaskType::DailyChallenge},
                                                      {OnPatrol, TaskType::Patrol},
                                                      {OnPlantHarvest, TaskType::HarvestPlant},
                                                      {OnBeeAllocate, TaskType::AllocateBee}};
    for (const auto& [event, kind] : once) on(event, [this, kind = kind] { Count(kind, 1); });
    const std::pair<eng::Event<>, TaskType> anew[] = {
        {OnPowerUpgrade, TaskType::PowerUpgrade}, {OnProsperityUpgrade, TaskType::PlayerLV},
        {OnFruitChange, TaskType::FruitAttach},   {OnFruitChange, TaskType::ActivateTree},
        {OnHeroChange, TaskType::HeroTotalLV},    {OnHeroChange, TaskType::BattleHero}};
    for (const auto& [event, kind] : anew) on(event, [this, kind = kind] { Renew(kind); });
}

// The one way on: progress never falls, ends at the target, and a task that is done stays so.
void TaskManager::Advance(TaskType type, const Progress& progress) {
    bool isRaised = false, isFinished = false;
    for (const auto& shelf : shelves) {
        const auto& tasks = Data.*shelf.tasks;
        const bool isOfSevenDays = shelf.list == List::SevenDayTask || shelf.list == List::SevenDayWelfare;
        if (tasks->empty() || (isOfSevenDays && !SevenDays::GetSecondsLeft())) continue;
        for (const auto& [id, task] : *tasks) {
            if (task.IsCompleted == 1) continue;
            const auto* row = TableManager::Ins().Find<TaskCfg>(id);
            if (!row || row->MissionType != int(type)) continue;
            const int target = TargetOf(*row), now = std::min<int>(progress(TaskAim(*row), task.Progress), target);
            if (now <= task.Progress) continue;
            auto& changed = *(Data.*shelf.tasks).Edit().find(id);
            changed.Progress = now;
            changed.IsCompleted = now >= target;
            isRaised = true;
            isFinished = isFinished || now >= target;
        }
    }
    if (isFinished) CountFinished();
    Advanced(type, progress);
    if (isRaised) eng::ins<eng::Events>().send(EventConfig::OnTaskRedPointEvent);
}

void TaskManager::Count(TaskType type, int more, int what) {
    if (more < 1) return;
    Advance(type, [&](const TaskAim& aim, int progress) {
        const auto counts = KindOf(type).Counts;
        return !counts || counts(aim, what) ? eng::clampInt(double(progress) + more) : progress;
    });
}

void TaskManager::Renew(TaskType type) {
    Advance(type, [done = KindOf(type).Done](const TaskAim& aim, int) { return done(aim); });
}

// The target moves when a part of the game opens, so this one may also fall back until it is claimed.
void TaskManager::CountFinished() {
    for (const auto& shelf : shelves)
        for (const auto& [id, task] : *(Data.*shelf.tasks)) {
            const auto* row = TableManager::Ins().Find<TaskCfg>(id);
            if (!row || row->MissionType != int(TaskType::AllPeriodTask) || task.IsReceive == 1) continue;
            const auto counted = CreateTask(*row);
            if (counted.Progress == task.Progress && counted.IsCompleted == task.IsCompleted) continue;
            (Data.*shelf.tasks).Edit()[id] = counted;
        }
}

int TaskManager::TargetOf(const TaskCfg& task) const {
    const TaskAim aim(task);
    if (task.MissionType != int(TaskType::AllPeriodTask)) {
        const auto target = KindOf(task).Target;
        return target ? aim.*target : 1;
    }
    const auto ids = TasksOf(GroupOf(aim.first == 1 ? List::DailyTask : List::WeeklyTask));
    return int(std::ranges::count_if(ids, [](int id) {
        const auto* other = TableManager::Ins().Find<TaskCfg>(id);
        return other && other->MissionType != int(TaskType::AllPeriodTask) && IsOpen(KindOf(*other));
    }));
}

NewTaskStruct TaskManager::CreateTask(const TaskCfg& task) const {
    int done = 0;
    const TaskAim aim(task);
    const auto& kind = KindOf(task);
    if (task.MissionType == int(TaskType::AllPeriodTask)) {
        for (const auto& [id, other] : *(aim.first == 1 ? Data.DailyTasks : Data.WeeklyTasks))
            done += id != task.ID && other.IsCompleted == 1;
    } else if (task.RefreshType == int(TaskDefine::TaskInitType::Start)) {
        done = kind.Type == TaskType::Login;  // today is the first day
    } else if (kind.Done) {
        done = kind.Done(aim);
    }
    const int target = TargetOf(task);
    return {.TaskID = task.ID, .IsCompleted = done >= target, .Progress = std::min(done, target)};
}

// ---- Lists ----

// Tasks that are new there begin; those that the list no longer has go. They stand in its order. A newer table may ask
// for less than he has done.
void TaskManager::Fill(List list, const std::vector<int>& ids, bool isNew) {
    auto& saved = Data.*ShelfOf(list)->tasks;
    Tasks tasks;
    for (const int id : ids) {
        const auto* row = RowOf(id);
        if (const auto* known = isNew ? nullptr : saved->find(id)) {
            auto& task = tasks[id] = *known;
            const int target = row && KindOf(*row).Target ? TargetOf(*row) : 0;  // a slip in the table asks for nothing
            if (!target || task.Progress < target) continue;
            task.Progress = target;
            task.IsCompleted = 1;
        } else if (row) {
            tasks[id] = CreateTask(*row);
        }
    }
    saved = std::move(tasks);
    CountFinished();
    eng::ins<eng::Events>().send(EventConfig::OnTaskRedPointEvent);
}

void TaskManager::Fit() {
    if (const auto* chapter = GetChapter(); chapter && !Data.MainTasks->empty()) {
        if (IsWhole(chapter->SubtaskID)) Fill(List::MainTask, chapter->SubtaskID, false);
    } else if (chapter || !Data.Chapter)
        BeginChapter(std::max<int>(Data.Chapter, 1));
    for (const auto list : {List::DailyTask, List::WeeklyTask}) {  // what is no longer there may still be claimed
        auto ids = TasksOf(GroupOf(list));
        for (const auto& [id, task] : *(Data.*ShelfOf(list)->tasks)) ids.push_back(id);
        Fill(list, ids, false);
    }
    for (const auto list : {List::SevenDayTask, List::SevenDayWelfare, List::Carnival}) {
        const auto ids = TasksOf(GroupOf(list));
        const bool isRunning = list == List::SevenDayTask &&
                               !PlayerManager::Ins().PlayerData.SevenUnlockTime->empty() && SevenDays::GetSecondsLeft();
        const bool hasBegun = isRunning || !(Data.*ShelfOf(list)->tasks)->empty();  // their table may have had a slip
        if (hasBegun && IsWhole(ids)) Fill(list, ids, false);
    }
}

void TaskManager::BeginPeriod(List list) {
    const auto& shelf = *ShelfOf(list);
    Fill(list, TasksOf(GroupOf(list)), true);
    (Data.*shelf.boxes).Edit().clear();
    if (const int points = GetPoints(list))
        SimDataManager::Ins().Spend(shelf.points, points,
                                    list == List::DailyTask ? Reason::TaskDailyActivityReset
                                                            : Reason::TaskWeeklyActivityReset);
}

// Tasks that belong to a part of the game begin with it.
void TaskManager::OnFuncUnlock(const std::string& system) {
    if (system == eng::nameOf(PlayerSystemUnlock::Task7Day))
        Fill(List::SevenDayTask, TasksOf(GroupOf(List::SevenDayTask)), false);
    if (system == eng::nameOf(PlayerSystemUnlock::ServerLaunchCarnival)) BeginCarnival();
    CountFinished();
}

void TaskManager::BeginCarnival() { Fill(List::Carnival, TasksOf(GroupOf(List::Carnival)), true); }

const NewTaskStruct* TaskManager::Find(List list, int task) const {
    const auto* shelf = ShelfOf(list);
    return shelf ? (Data.*shelf->tasks)->find(task) : nullptr;
}

TaskItem TaskManager::ItemOf(const TaskCfg& row, int progress, State state) const {
    TaskItem item{.TaskId = row.ID,
                  .IsUnlock = IsOpen(KindOf(row)),
                  .Title = TitleOf(row),
                  .Progress = {progress, TargetOf(row)},
                  .State = state,
                  .RewardList = {}};
    for (const auto& reward : RewardTools::GetAllRewardShowListByDrop(RewardOf(row)))
        item.RewardList.push_back({reward.Id, reward.Number, reward.Quality, reward.Icon});
    return item;
}

std::vector<TaskItem> TaskManager::GetTasks(List list, int day) const {
    std::vector<std::pair<int, TaskItem>> ranked;
    const bool isPeriodic = list == List::DailyTask || list == List::WeeklyTask;
    for (const auto& [id, task] : *(Data.*ShelfOf(list)->tasks)) {
        const auto* row = day && !IsOfDays(list, id, day, day) ? nullptr : RowOf(id);
        if (!row) continue;
        auto item = ItemOf(*row, task.Progress, StateOf(task));
        const int rank = isPeriodic && row->MissionType == int(TaskType::AllPeriodTask) ? 0
                         : !item.IsUnlock                                               ? 3
                         : item.State == State::Completed                               ? 1
                         : item.State == State::Skip                                    ? 2
                                                                                        : 4;
        ranked.emplace_back(rank, std::move(item));
    }
    std::ranges::stable_sort(ranked, {}, &std::pair<int, TaskItem>::first);
    std::vector<TaskItem> items;
    for (auto& [rank, item] : ranked) items.push_back(std::move(item));
    return items;
}

// ---- Rewards ----

// Holders of the endless card get more for the task that asks for all others.
int TaskManager::RewardOf(const TaskCfg& task) const {
    if (task.MissionType != int(TaskType::AllPeriodTask) ||
        PlayerManager::Ins().PlayerData.MonthCardDeadline != forEver)
        return task.Reward;
    const int more = DataManager::GlobalCfgs(GlobalConfig::AllDailyTaskReward).Int();
    return more ? more : task.Reward;
}

bool TaskManager::ReceiveTask(List list, int id, std::vector<eng::Vec3> from) {
    const auto* task = Find(list, id);
    const auto* row = task && StateOf(*task) == State::Completed ? RowOf(id) : nullptr;
    if (!row || !Goods::CanGiveDrop(RewardOf(*row))) return false;  // it comes with better tables
    (Data.*ShelfOf(list)->tasks).Edit().find(id)->IsReceive = 1;
    auto reward = Gift(RewardTools::RollDrop(RewardOf(*row)).items);
    const bool popsUp =
        list == List::SevenDayWelfare || list == List::Carnival || (list == List::MainTask && from.empty());
    if (!popsUp) MakeFly(reward, std::move(from));
    const int lanterns = SimDataManager::Ins().GetResItemNum(ItemId::CarnivalItems);
    SimTools::ShowReward(reward, list == List::MainTask && popsUp ? Reason::TaskMain : Reason::TaskRewardReceive);
    Carnival::ReportLanterns(lanterns, "task");
    TASDK::Ins().Track(ta::CompleteTask{.task_id = id});
    if (list == List::MainTask) TASDK::Ins().Track(ta::CompleteTaskMain{.task_main_id = id});
    if (list == List::Carnival)
        TASDK::Ins().Track(ta::CarnivalTaskFinish{id, int(Carnival::GetEnd() - TimeManager::Ins().GetCurSeconds())});
    if (list == List::SevenDayTask) ReportSevenDayTask(id, GetPoints(list));
    auto& events = eng::ins<eng::Events>();
    events.send(EventConfig::OnTaskRedPointEvent);
    events.send(EventConfig::OnTaskDataChanged, {list});
    return true;
}

int TaskManager::GetPoints(List list) const { return SimDataManager::Ins().GetResItemNum(ShelfOf(list)->points); }

std::vector<TaskBoxShow> TaskManager::GetBoxes(List list) const {
    std::vector<TaskBoxShow> boxes;
    const auto* group = GroupOf(list);
    const auto* shelf = ShelfOf(list);
    if (!group || !shelf->boxes) return boxes;
    const auto& opened = *(Data.*shelf->boxes);
    const int points = GetPoints(list);
    for (std::size_t i = 0; i < std::min(group->ActivenesLv.size(), group->ActivenesReward.size()); i++) {
        const auto& level = group->ActivenesLv[i];
        const int needed = level.size() > 1 ? level[1] : 0;
        const bool isShown = i < group->ActivenesRewardIcon.size() && group->ActivenesRewardIcon[i] == 1;
        const auto inside =
            isShown ? RewardTools::GetAllRewardShowListByDrop(group->ActivenesReward[i]) : std::vector<RewardShow>();
        boxes.push_back({.Activity = needed,
                         .State = i < opened.size() && opened[i] ? TaskBoxState::Opened
                                  : points >= needed             ? TaskBoxState::Available
                                                                 : TaskBoxState::Deficiency,
                         .Up = i % 2 == 0,
                         .ItemId = inside.empty() ? 0 : inside[0].Id,
                         .Num = inside.empty() || list != List::SevenDayTask ? 0 : inside[0].Number});
    }
    return boxes;
}

int TaskManager::GetBoxDrop(List list, int box) const { return GroupOf(list)->ActivenesReward[std::size_t(box)]; }

bool TaskManager::ReceiveBoxes(List list, std::optional<eng::Vec3> from, std::optional<int> only) {
    const auto boxes = GetBoxes(list);
    ItemCounts rewards;
    for (std::size_t i = 0; i < boxes.size(); i++) {
        if (boxes[i].State != TaskBoxState::Available || (only && *only != int(i))) continue;
        if (!Goods::CanGiveDrop(GetBoxDrop(list, int(i)))) continue;
        auto& opened = (Data.*ShelfOf(list)->boxes).Edit();
        if (opened.size() < boxes.size()) opened.resize(boxes.size());
        opened[i] = true;
        RewardTools::MergeIntDic(rewards, RewardTools::RollDrop(GetBoxDrop(list, int(i))).items);
        if (list == List::SevenDayTask)
            ReportSevenDayBox(int(i), GetBoxDrop(list, int(i)));
        else
            TASDK::Ins().Track(ta::CompleteActivityReward{.activ_stage = int(i) + 1,
                                                          .activ_type = list == List::DailyTask ? "day" : "week"});
    }
    if (rewards.empty()) return false;
    auto gift = Gift(rewards);
    if (from) MakeFly(gift, {*from});
    SimTools::ShowReward(gift, Reason::TaskRewardReceive, true);
    eng::ins<eng::Events>().send(EventConfig::OnTaskRedPointEvent);
    return true;
}

bool TaskManager::HasRewards(List list) const {
    const bool isOfSevenDays = list == List::SevenDayTask || list == List::SevenDayWelfare;
    const int today = isOfSevenDays ? DayOfSeven() : 0;
    const auto isReady = [&](const auto& task) {
        return StateOf(task.value) == State::Completed && (!today || IsOfDays(list, task.key, 1, today));
    };
    const auto& tasks = *(Data.*ShelfOf(list)->tasks);
    return std::any_of(tasks.begin(), tasks.end(), isReady) ||
           std::ranges::count(GetBoxes(list), TaskBoxState::Available, &TaskBoxShow::State) > 0;
}

// ---- Chapters ----

const TaskMainCfg* TaskManager::GetChapter() const { return TableManager::Ins().Find<TaskMainCfg>(*Data.Chapter); }

TaskManager::ChapterState TaskManager::GetChapterState() const {
    if (!GetChapter()) return ChapterState::None;
    if (Data.MainTasks->empty()) return ChapterState::Open;  // they come with a better table
    const auto areAll = [this](int NewTaskStruct::*flag) {
        const auto& tasks = *Data.MainTasks;
        return std::all_of(tasks.begin(), tasks.end(), [flag](const auto& task) { return task.value.*flag == 1; });
    };
    return areAll(&NewTaskStruct::IsReceive)     ? ChapterState::Received
           : areAll(&NewTaskStruct::IsCompleted) ? ChapterState::Completed
                                                 : ChapterState::Open;
}

void TaskManager::BeginChapter(int chapter) {
    Data.Chapter = chapter;
    const auto* row = GetChapter();
    Fill(List::MainTask, row && IsWhole(row->SubtaskID) ? row->SubtaskID : std::vector<int>(), true);
    if (!row) return eng::log(eng::Level::Log, "最后一章！ (the last page of tasks is done)");
    EventController::Ins().send(StoryTriggerEvent::StoryTrigger, {StoryTriggerType::TASKSTEPBEGIN, chapter});
}

bool TaskManager::ChapterComplete() {
    const auto* chapter = GetChapter();
    if (!chapter || GetChapterState() != ChapterState::Received || !Goods::CanGiveDrop(chapter->Reward)) return false;
    EventController::Ins().send(StoryTriggerEvent::StoryTrigger, {StoryTriggerType::TASKSTEPEND, chapter->ID});
    BeginChapter(chapter->ID + 1);
    SimTools::ShowReward(Gift(RewardTools::RollDrop(chapter->Reward).items), Reason::TaskMain);
    TASDK::Ins().Track(ta::CompleteTaskChapter{.task_chapter_id = chapter->ID});
    return true;
}

}
