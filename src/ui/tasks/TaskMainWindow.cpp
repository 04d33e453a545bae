#include "ui/tasks/TaskMainWindow.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/items/RewardTools.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Cells.h"
#include "ui/tasks/TaskWays.h"

#include <fmt/format.h>

namespace ZavUroz {
using List = TaskManager::List;
using TaskDefine::State;

WINDOW(TaskMain, "TaskMainWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = 1})

namespace {

std::string Text(std::string_view key) { return LanguageManager::Ins().GetTaskString(key); }

void Tell(const char* key) {
    if (Displays::Ins().ShowTip) Displays::Ins().ShowTip({.Content = Text(key), .Callback = {}, .LanguageId = key});
}

const TaskCfg* RowOf(const TaskItem& task) { return TableManager::Ins().Find<TaskCfg>(task.TaskId); }

void OpenChapter() { UIManager::Ins().ShowWindow<TaskMainPresenter>(); }

// The first of the page that can be claimed, else the first that is not done, also while it is locked. Null: all are
// claimed.
const TaskItem* NextOf(const TaskMainCfg& chapter, const std::vector<TaskItem>& tasks) {
    for (const auto state : {State::Completed, State::Skip})
        for (const int id : chapter.SubtaskID) {
            const auto task = std::ranges::find(tasks, id, &TaskItem::TaskId);
            if (task != tasks.end() && task->State == state) return &*task;
        }
    return nullptr;
}

}

void TaskMainPresenter::OnCreated() {
    view->tasks.Claimed = [this] { RefreshChapter(); };
    view->tasks.Left = [this] { Close(); };
    OnTap(*view->chapter, [this] { ClickChapterComplete(); });
}

void TaskMainPresenter::OnOpened() {
    view->tasks.Show(List::MainTask);
    RefreshChapter();
}

void TaskMainPresenter::RefreshChapter() {
    const auto* chapter = TaskManager::Ins().GetChapter();
    if (!chapter) return Close();
    const auto tasks = TaskManager::Ins().GetTasks(List::MainTask);
    const int done = int(std::ranges::count_if(tasks, [](const auto& task) { return task.State != State::Skip; }));
    const int all = std::max(int(tasks.size()), 1);
    view->panel->set({{"ready", done == all},
                      {"title/title", Text(chapter->SortLanguage)},
                      {"bar", done * 100 / all},
                      {"bar/title", fmt::format("{} {}/{}", Text("Task_Main_Task"), done, all)}});
    constexpr float room = 960;
    view->rewards->setItems(RewardTools::GetAllRewardShowListByDrop(chapter->Reward), FillGift);
    FitInto(room, *view->rewards);
}

void TaskMainPresenter::ClickChapterComplete() {
    using enum TaskManager::ChapterState;
    switch (TaskManager::Ins().GetChapterState()) {
    case Open: return Tell("Task_Unfinished");
    case Completed: return Tell("Task_Unreceived");
    case Received:
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        TaskManager::Ins().ChapterComplete();
        FuncPushManager::Ins().NeedToCheck = true;  // the next one introduces itself
        return Close();
    case None: return;
    }
}

// ---- In the city ----

void MainTaskBar::Bind(eng::ui::Component& content) {
    bar_ = &content.get<eng::ui::Component>(Path);
    bar_->get("com_hollow").click.set([](eng::ui::Touch& touch) {
        touch.stop();
        OpenChapter();
    });
    changed_ = RedDots::Ins().Changed.on([this] { Refresh(); });
    Refresh();
}

void MainTaskBar::Refresh() {
    const auto* chapter = TaskManager::Ins().GetChapter();
    const auto tasks = TaskManager::Ins().GetTasks(List::MainTask);
    bar_->visible = chapter && !tasks.empty();
    if (!bar_->visible) return;
    const TaskItem* next = NextOf(*chapter, tasks);
    const auto rewards = RewardTools::GetAllRewardShowListByDrop(chapter->Reward);
    RewardShow reward = rewards.empty() ? RewardShow() : rewards[0];
    if (next && !next->RewardList.empty())
        reward = RewardTools::GetRewardShowById(next->RewardList[0].Id, next->RewardList[0].Num);
    FillReward(bar_->get<eng::ui::Component>("com_hollow/reward"), reward);
    const auto count = [&](int i) { return AmountText(*RowOf(*next), next->Progress[std::size_t(i)]); };
    bar_->set({{"state", !next || next->State == State::Completed},
               {"title", next ? fmt::format("{} ({}/{})", next->Title, count(0), count(1)) : Text("Task_Over")}});
    if (next)
        bar_->click.set([this, task = *next] { Tap(task); });
    else
        bar_->click.set([] { OpenChapter(); });
}

void MainTaskBar::Tap(const TaskItem& task) {
    if (task.State == State::Completed) return void(TaskManager::Ins().ReceiveTask(List::MainTask, task.TaskId));
    Follow(KindOf(*RowOf(task)), task.TaskId);
}

}
