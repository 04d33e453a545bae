#pragma once

#include "framework/Window.h"
#include "meta/tasks/TaskManager.h"
#include "ui/common/BasketBar.h"

namespace ZavUroz {

// Where a list of tasks comes from, for those that stand elsewhere than in TaskManager.
struct TaskSource {
    std::function<std::vector<TaskItem>()> Tasks;
    std::function<TaskCfg(int task)> RowOf;
    std::function<bool(int task, std::vector<eng::Vec3> from)> Receive;  // from: the middle of each reward
    std::function<bool(int task)> HasNext{};  // another one comes in its place: the row stays where it is
    std::function<void(eng::ui::Component& card, int task)> Adorn{};  // what only this list shows
    bool IsKept{};     // what is claimed stays at the end, one below the other, until the list is shown anew
    bool IsPoints{};   // it gives points that are counted in this window, else all that it gives is shown
    bool IsLackRed{};  // what has been done is red as long as it is too little
    bool IsToRight{};  // claimed rows leave to the right
};

// A window's list of tasks, made of TaskPeriodicWin/Row: what is done is claimed there and slides down, what is not
// leads to where it is done.
//
//   TaskRows tasks{this, "ActMain/list_task"};
class TaskRows : public ChildBase {
public:
    TaskRows(BaseView* view, const char* path) : ChildBase(view, path), view_(*view) {}
    void Bind(eng::ui::Component& content) override {
        rows_ = &content.get<eng::ui::List>(Path);
        pressedAt_ = eng::ins<eng::Time>().realNow;  // nobody claims by a touch that was meant for the city
    }

    void Show(TaskManager::List, int day = 0);  // of an event, from 1 on; 0: all
    void Turn(TaskManager::List, int day);      // the same, but first the last page's rows leave
    void Show(TaskSource);
    void Refresh();
    void CountHere(int item, const eng::ui::Node&);  // what a task brings of it flies there
    std::function<void()> Claimed, Left;             // a task was paid; the player goes where one is done
    std::function<bool()> IsOver;                    // what is not done by now is too late

private:
    eng::Task<> Turning(TaskManager::List, int day);
    void Claim(int task, int place);
    eng::Task<> Slide(int task, int place);

    BaseView& view_;
    eng::ui::List* rows_{};
    TaskSource source_;
    std::vector<TaskItem> tasks_;
    std::vector<int> claimed_;  // stay at the end
    int counted_{};             // item
    const eng::ui::Node* counter_{};
    bool isSliding_{};
    double pressedAt_{-1};  // real time
};

BasketBar::Score ScoreOf(TaskManager::List);  // the points of its tasks, and the baskets that they open
// Takes all that are reached. What was in them flies from there, or pops up where RewardPopTableCfg names that window.
// `only`: that one alone, and it also pops up where the present itself stands in place of a basket.
void TakeBaskets(TaskManager::List, const std::string& package, eng::Vec3 from, std::optional<int> only = {});

}
