#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tasks/TaskManager.h"

namespace ZavUroz {

struct ActivityTask {
    int ID{};  // ActiveTaskCfg
    int Progress{};
    int IsReceive{};  // its reward was claimed
};
FIELDS(ActivityTask, ID, Progress, IsReceive)

class ActiveTaskData : public DataBlock {
public:
    ActiveTaskData() : DataBlock("ActiveTask_DB") {}

    Prop<int> ActiveCenterId{this, "ActiveCenterId"};  // the round that began last
    Prop<int> PreResetDay{this, "PreResetDay"};        // its day when tasks were last renewed
    Prop<eng::OrderedMap<int, ActivityTask>> Tasks{this, "ActivityTask"};
};

// The tasks of a season. Small ones begin anew every day or every few days, large ones last as long as the season; some
// come after another one has been claimed. They go on by what TaskManager counts.
class ActivityTaskManager : public BaseManager<ActivityTaskManager> {
public:
    ActivityTaskManager();
    void Init() override;

    ActiveTaskData& Data;
    void Begin(const ActiveCenterCfg& round);
    void End();

    // As the window lists them: what can be claimed, what is on its way, what is closed, what is done. Of tasks that
    // follow each other only the current one.
    std::vector<TaskItem> GetTaskData() const;
    static TaskCfg GetTask(int task);  // as all lists of tasks know them
    bool HasRewards() const;
    // Pays a finished task, once. Each reward flies from its place, but season experience: the window counts it.
    bool ReceiveTask(int task, const std::vector<eng::Vec3>& from = {});
    bool CheckNextTask(int task) const;  // another one follows it

private:
    using State = TaskDefine::State;
    void ResetPeriodicTask();
    void Advance(TaskDefine::TaskType, const TaskManager::Progress&);
    State StateOf(const ActivityTask&) const;

    std::vector<eng::Sub> subs_;
};

}
