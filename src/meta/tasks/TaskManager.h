#pragma once

#include "framework/BaseManager.h"
#include "meta/tasks/TaskData.h"
#include "meta/tasks/TaskKinds.h"

namespace ZavUroz {

// The player's tasks: chapters that follow each other, lists of the day and of the week, and those of events. What a
// task counts stands in TaskKinds.cpp; it goes on by itself with all that the player does. Each reward is claimed once.
class TaskManager : public BaseManager<TaskManager> {
public:
    using List = TaskDefine::SubTaskType;

    TaskManager();
    void Init() override;

    MainTaskData& Data;
    const NewTaskStruct* Find(List, int task) const;

    // As the windows list them: what can be claimed, what is on its way, what is closed, what is done. Events have
    // tasks for each of their days, from 1 on; 0: all.
    std::vector<TaskItem> GetTasks(List, int day = 0) const;
    // Pays a finished task, once. Each reward flies from its place; without places a window shows those of a chapter
    // and of the carnival, and all others are simply there.
    bool ReceiveTask(List, int task, std::vector<eng::Vec3> from = {});

    // For other lists of tasks, which keep their own progress: what was done, and how a task stands after it.
    using Progress = std::function<int(const TaskAim&, int progress)>;
    eng::Signal<TaskDefine::TaskType, const Progress&> Advanced;
    NewTaskStruct CreateTask(const TaskCfg&) const;
    int TargetOf(const TaskCfg&) const;
    int RewardOf(const TaskCfg&) const;  // DropCfg
    TaskItem ItemOf(const TaskCfg&, int progress, TaskDefine::State) const;

    // The boxes of a list open with its points.
    int GetPoints(List) const;
    std::vector<TaskBoxShow> GetBoxes(List) const;
    int GetBoxDrop(List, int box) const;
    // All that are reached, or that one alone. What was in them flies from that place; without one a window shows it.
    bool ReceiveBoxes(List, std::optional<eng::Vec3> from = {}, std::optional<int> only = {});
    void BeginCarnival();         // its tasks are new
    bool HasRewards(List) const;  // tasks or boxes; of events, of the days that have begun

    // Chapters
    const TaskMainCfg* GetChapter() const;  // null: all are done
    enum class ChapterState { None, Received, Completed, Open };
    ChapterState GetChapterState() const;
    bool ChapterComplete();  // pays the chapter, once all its tasks are claimed, and begins the next one

private:
    struct Shelf;
    static const Shelf shelves[];
    static const Shelf* ShelfOf(List);

    void Listen();
    void Advance(TaskDefine::TaskType, const Progress&);
    void Count(TaskDefine::TaskType, int more, int what = 0);
    void Renew(TaskDefine::TaskType);
    void CountFinished();  // for tasks that ask for all others of their list

    void Fill(List, const std::vector<int>& ids, bool isNew);
    void Fit();  // the lists to the tables of this version
    void BeginChapter(int chapter);
    void BeginPeriod(List);
    void OnFuncUnlock(const std::string& system);

    std::vector<eng::Sub> subs_;
};

}
