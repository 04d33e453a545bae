#pragma once

#include "framework/Window.h"
#include "meta/tasks/TaskManager.h"

namespace ZavUroz {

// A window's list of tasks, made of TaskPeriodicWin/Row: what is done is claimed there and slides down, what is not
// leads to where it is done.
//
//   TaskRows tasks{this, "ActMain/list_task"};
class TaskRows : public Tessel::ChildBase {
public:
    TaskRows(Tessel::BaseView* view, const char* path) : ChildBase(view, path), view_(*view) {}
    void Bind(eng::ui::Component& content) override { rows_ = &content.get<eng::ui::List>(Path); }

    void Show(TaskManager::List, int day = 0);  // of an event, from 1 on; 0: all
    std::function<void()> Claimed, Left;        // a task was paid; the player goes where one is done

private:
    void Refresh();
    void Claim(int task, int place);
    eng::Task<> Slide(int task, int place);

    Tessel::BaseView& view_;
    eng::ui::List* rows_{};
    TaskManager::List list_{};
    int day_{};
    std::vector<TaskItem> tasks_;
    bool isSliding_{};
};

}
