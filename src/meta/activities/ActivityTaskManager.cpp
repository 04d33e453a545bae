#include "meta/activities/ActivityTaskManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/shop/Goods.h"

#include <algorithm>
#include <set>

namespace ZavUroz {
using TaskDefine::TaskType;

namespace {

const Listed rules{Activity{.Type = EActivityType::ActiveTask,
                            .Begin = [](const ActiveCenterCfg& round) { ActivityTaskManager::Ins().Begin(round); },
                            .End = [] { ActivityTaskManager::Ins().End(); },
                            .HasNews = [] { return ActivityTaskManager::Ins().HasRewards(); }}};

// None: the table lacks it now. The task waits for it as long as its season lasts.
const ActiveTaskCfg* RowOf(int task) { return TableManager::Ins().Find<ActiveTaskCfg>(task); }

// What it asks for is the same as in all other lists.
TaskCfg AsTask(const ActiveTaskCfg& row) {
    return {.ID = row.ID,
            .TipsLanguage = row.TipsLanguage,
            .MissionType = row.MissionType,
            .Paragram = row.Paragram,
            .RefreshType = row.RefreshType,
            .Reward = row.Reward};
}

ActivityTask Create(const ActiveTaskCfg& row) {
    return {.ID = row.ID, .Progress = TaskManager::Ins().CreateTask(AsTask(row)).Progress};
}

std::vector<ActiveTaskCfg> TasksOf(const ActiveCenterCfg& round) {
    std::vector<ActiveTaskCfg> tasks;
    std::ranges::copy_if(TableManager::Ins().Rows<ActiveTaskCfg>(), std::back_inserter(tasks),
                         [&](const auto& task) { return task.TaskGroupID == round.RoundID; });
    return tasks;
}

int BeforeOf(int task) {  // 0: it needs no other one
    const auto* row = RowOf(task);
    return row && row->TaskShowCondition == 1 ? row->ConditionParameter : 0;
}

}

ActivityTaskManager::ActivityTaskManager() : Data(LocalDataManager::Ins().GetData<ActiveTaskData>()) {}

void ActivityTaskManager::Init() {
    subs_.push_back(TaskManager::Ins().Advanced.on([this](TaskType type, const TaskManager::Progress& progress) {
        if (type != TaskType::PlayerLV) Advance(type, progress);  // the level is asked for once, when a round begins
    }));
    auto& events = eng::ins<eng::Events>();
    subs_.push_back(events.on(EventConfig::OnDevilsChallenge, [this] {
        Advance(TaskType::DevilsTimes, [](const TaskAim&, int progress) { return progress + 1; });
    }));
    subs_.push_back(events.on(EventConfig::OnDevilsSettle, [this](const OnDevilsDamage& now) {
        Advance(TaskType::DevilsDamageOnce, [&](const TaskAim&, int) { return now.Damage; });
        Advance(TaskType::DevilsTotal,
                [&](const TaskAim&, int progress) { return eng::clampInt(double(progress) + now.Damage); });
    }));
    TimeManager::Ins().OnNewDay(NewDayStep::ActivityTasks, [this](bool) { ResetPeriodicTask(); });
}

// ---- Rounds ----

void ActivityTaskManager::Begin(const ActiveCenterCfg& round) {
    Data.ActiveCenterId = round.ID;
    Data.PreResetDay = OperationActivityManager::Ins().GetDayInActivity(EActivityType::ActiveTask);
    eng::OrderedMap<int, ActivityTask> tasks;
    for (const auto& row : TasksOf(round)) tasks[row.ID] = Create(row);
    Data.Tasks = std::move(tasks);
}

void ActivityTaskManager::End() { Data.Tasks = {}; }

void ActivityTaskManager::ResetPeriodicTask() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::ActiveTask);
    if (!round) return;
    const int today = OperationActivityManager::Ins().GetDayInActivity(EActivityType::ActiveTask);
    const auto tasks = TasksOf(*round);
    if (tasks.empty()) return;  // their table has a slip: it is done with the next day
    for (const auto& row : tasks)
        if (row.TaskRefresh > 0 && Data.PreResetDay / row.TaskRefresh < today / row.TaskRefresh)
            Data.Tasks.Edit().erase(row.ID);
    for (const auto& row : tasks)  // also what an update has brought into the running season
        if (!Data.Tasks->has(row.ID)) Data.Tasks.Edit()[row.ID] = Create(row);
    Data.PreResetDay = today;
    eng::ins<eng::Events>().send(EventConfig::OnTaskRedPointEvent);
}

// ---- Progress ----

void ActivityTaskManager::Advance(TaskType type, const TaskManager::Progress& progress) {
    bool isRaised = false;
    for (const auto& [id, task] : *Data.Tasks) {
        const auto* row = RowOf(id);
        if (!row || row->MissionType != int(type)) continue;
        const auto asked = AsTask(*row);
        const int target = TaskManager::Ins().TargetOf(asked);
        const int now = std::min(progress(TaskAim(asked), task.Progress), target);
        if (now <= task.Progress) continue;
        Data.Tasks.Edit().find(id)->Progress = now;
        isRaised = true;
    }
    if (isRaised) eng::ins<eng::Events>().send(EventConfig::OnTaskRedPointEvent);
}

ActivityTaskManager::State ActivityTaskManager::StateOf(const ActivityTask& task) const {
    if (task.IsReceive) return State::Receive;
    const auto* row = RowOf(task.ID);
    return row && task.Progress >= TaskManager::Ins().TargetOf(AsTask(*row)) ? State::Completed : State::Skip;
}

// ---- The list ----

std::vector<TaskItem> ActivityTaskManager::GetTaskData() const {
    std::set<int> replaced;  // by one that comes after it
    std::vector<std::pair<int, TaskItem>> ranked;
    for (const auto& [id, task] : *Data.Tasks) {
        const auto* row = RowOf(id);
        const int before = BeforeOf(id);
        const auto* needed = Data.Tasks->find(before);
        if (!row || (row->TaskShowCondition == 1 && (!needed || !needed->IsReceive))) continue;
        for (int old = before; old > 0 && replaced.insert(old).second;) old = BeforeOf(old);
        auto item = TaskManager::Ins().ItemOf(AsTask(*row), task.Progress, StateOf(task));
        const int rank = !item.IsUnlock ? 2 : item.State == State::Completed ? 0 : item.State == State::Skip ? 1 : 3;
        ranked.emplace_back(rank, std::move(item));
    }
    std::ranges::stable_sort(
        ranked, {}, [](const auto& each) { return std::pair(each.first, each.first ? each.second.TaskId : 0); });
    std::vector<TaskItem> items;
    for (auto& [rank, item] : ranked)
        if (!replaced.contains(item.TaskId)) items.push_back(std::move(item));
    return items;
}

TaskCfg ActivityTaskManager::GetTask(int task) {
    const auto* row = RowOf(task);
    return row ? AsTask(*row) : TaskCfg{};
}

bool ActivityTaskManager::HasRewards() const {
    return std::ranges::any_of(*Data.Tasks,
                               [this](const auto& task) { return StateOf(task.value) == State::Completed; });
}

bool ActivityTaskManager::CheckNextTask(int task) const {
    const auto* row = RowOf(task);
    return row && std::ranges::any_of(TableManager::Ins().Rows<ActiveTaskCfg>(), [row](const auto& next) {
               return next.TaskGroupID == row->TaskGroupID && BeforeOf(next.ID) == row->ID;
           });
}

bool ActivityTaskManager::ReceiveTask(int id, const std::vector<eng::Vec3>& from) {
    const auto* task = Data.Tasks->find(id);
    if (!task || StateOf(*task) != State::Completed) return false;
    const int drop = TaskManager::Ins().RewardOf(AsTask(*RowOf(id)));
    if (!Goods::CanGiveDrop(drop)) return false;  // it waits for its table
    Data.Tasks.Edit().find(id)->IsReceive = 1;
    std::size_t i = 0;
    for (const auto& [item, count] : RewardTools::RollDrop(drop).items)
        SimDataManager::Ins().Add(item, count,
                                  {.reason = Reason::ActivityTaskReceive,
                                   .fly = !from.empty() && item != ItemId::ActivityExp,
                                   .from = from.empty() ? eng::Vec3() : from[std::min(i++, from.size() - 1)],
                                   .spring = !from.empty()});
    TASDK::Ins().Track(ta::ActiveTaskComplete{.active_task_id = id, .active_task_group = Data.ActiveCenterId});
    eng::ins<eng::Events>().send(EventConfig::OnTaskRedPointEvent);
    return true;
}

}
