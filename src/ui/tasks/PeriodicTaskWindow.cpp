#include "ui/tasks/PeriodicTaskWindow.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Baskets.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/tasks/TaskWays.h"

#include <fmt/format.h>

namespace ZavUroz {
using List = TaskManager::List;
using MainGame::LanguageManager, MainGame::SoundManager, TaskDefine::State, TaskDefine::TaskBoxState;

WINDOW(PeriodicTask, "TaskPeriodicWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Max, {.waitsForOpen = true})

namespace {

const Tessel::Listed entry{CityEntry{.System = PlayerSystemUnlock::TaskDay, .Side = ECityListType::Right, .Open = [] {
                                         Tessel::UIManager::Ins().ShowWindow<PeriodicTaskPresenter>();
                                     }}};

bool IsWeekOpen() {
    return MainGame::PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::TaskWeek, nullptr, true);
}

std::int64_t SecondsLeft(List list) {
    const auto& time = TimeManager::Ins();
    const int daysAfterThis = list == List::WeeklyTask ? 6 - (time.GetCurDaysUtc8() + 3) % 7 : 0;
    return time.GetSeconds2NextDay() + daysAfterThis * 86400;
}

}

void PeriodicTaskPresenter::OnCreated() {
    OnTap(*view->daily, [this] { SwitchTag(List::DailyTask); });
    OnTap(*view->weekly, [this] { SwitchTag(List::WeeklyTask); });
    OnTap(*view->close, [this] { Close(); });
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { SwitchTag(list_); });
}

void PeriodicTaskPresenter::OnOpened() {
    view->weekly->visible = IsWeekOpen();
    SwitchTag(IsWeekOpen() && TaskManager::Ins().HasRewards(List::WeeklyTask) ? List::WeeklyTask : List::DailyTask);
    view->rows->show(0);
    view->tasks.start(CountDown());
}

void PeriodicTaskPresenter::SwitchTag(List list) {
    list_ = list;
    isSliding_ = false;
    const bool isWeek = list == List::WeeklyTask;
    view->content->set("tab", isWeek);
    view->act->set("title/title",
                   LanguageManager::Ins().GetTaskString(isWeek ? "Task_Complex_2002" : "Task_Complex_2001"));
    const int item = isWeek ? ItemId::WeeklyActivity : ItemId::DailyActivity;
    view->act->set("loader_active", RewardTools::GetRewardShowById(item).Icon);
    RefreshPoints(false);
    RefreshTasks();
}

eng::Task<> PeriodicTaskPresenter::CountDown() {
    while (true) {
        const auto left = MainGame::CommonTools::GetRemainFormatTime(SecondsLeft(list_));
        view->act->set("clock/text_timer", eng::fill(LanguageManager::Ins().GetString("Task_Wait"), left));
        co_await eng::delay(200, eng::Clock::Real);
    }
}

void PeriodicTaskPresenter::RefreshRedDot() {
    const auto& tasks = TaskManager::Ins();
    view->daily->get("red_dot").visible = tasks.HasRewards(List::DailyTask);
    view->weekly->get("red_dot").visible = tasks.HasRewards(List::WeeklyTask);
}

// ---- Points and baskets ----

void PeriodicTaskPresenter::RefreshPoints(bool isGrowing) {
    const auto boxes = TaskManager::Ins().GetBoxes(list_);
    const int points = TaskManager::Ins().GetPoints(list_),
              most = boxes.empty() ? 1 : std::max(boxes.back().Activity, 1);
    view->act->set("score/text_activity", points);
    view->points->to(std::min(points * 100.0 / most, 100.0), isGrowing ? 0.5f : 0);
    view->knobs->setItems(boxes, [most, points](eng::ui::Component& knob, const TaskBoxShow& box) {
        FillKnob(knob, box.Activity, points >= box.Activity, float(box.Activity) / float(most));
    });
    view->boxes->setItems(boxes, [this, most](eng::ui::Component& basket, const TaskBoxShow& box, int place) {
        FillBasket(basket, box.State, float(box.Activity) / float(most));
        OnTap(basket.get("n0"), [this, place, &basket] { OnBoxClick(place, basket); });
    });
    RefreshRedDot();
}

void PeriodicTaskPresenter::OnBoxClick(int place, eng::ui::Node& basket) {
    auto& tasks = TaskManager::Ins();
    const auto state = tasks.GetBoxes(list_)[std::size_t(place)].State;
    if (state != TaskBoxState::Available)
        return ShowGifts(*view, *view->gifts, basket, tasks.GetBoxDrop(list_, place), state == TaskBoxState::Opened);
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    tasks.ReceiveBoxes(list_);
    RefreshPoints(false);
}

// ---- Tasks ----

void PeriodicTaskPresenter::RefreshTasks() {
    tasks_ = TaskManager::Ins().GetTasks(list_);
    view->rows->setItems(tasks_, [this](eng::ui::Component& row, const TaskItem& task, int place) {
        const auto& config = *Tessel::TableManager::Ins().Find<TaskCfg>(task.TaskId);
        const auto& kind = KindOf(config);
        constexpr int closed = 3;
        const int done = task.Progress[0], wanted = std::max(task.Progress[1], 1);
        row.set({{"state", task.IsUnlock || task.State != State::Skip ? int(task.State) - 1 : closed},
                 {"all", kind.Type == TaskDefine::TaskType::AllPeriodTask},
                 {"way", HasWay(kind)},
                 {"card/text_des", task.Title},
                 {"card/bar", done * 100.0 / wanted},
                 {"card/bar/title", fmt::format("{}/{}", AmountText(config, done), AmountText(config, wanted))}});
        if (!task.RewardList.empty()) {
            const auto& reward = task.RewardList[0];
            auto& cell = row.get<eng::ui::Component>("card/reward");
            FillReward(cell, RewardTools::GetRewardShowById(reward.Id, reward.Num));
            ExplainOnTap(cell, reward.Id);
        }
        const auto follow = [this, &kind] {
            if (Follow(kind)) Close();
        };
        OnTap(row.get("card/btn_go"), follow);
        OnTap(row.get("card/btn_lock"), follow);
        OnTap(row.get("card/btn_get"), [this, id = task.TaskId, place] { OnClaim(id, place); });
    });
}

void PeriodicTaskPresenter::OnClaim(int task, int place) {
    if (isSliding_ || !TaskManager::Ins().ReceiveTask(list_, task)) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    RefreshPoints(true);
    view->tasks.start(SlideDown(task, place));
}

// The row leaves to the side, those below it close up, and it comes back among the others that are done.
eng::Task<> PeriodicTaskPresenter::SlideDown(int task, int place) {
    isSliding_ = true;
    auto& leaving = view->rows->item(place)->transition("leave");
    leaving.play();
    co_await leaving.finished();
    RefreshTasks();
    const int now = int(std::ranges::find(tasks_, task, &TaskItem::TaskId) - tasks_.begin());
    for (int i = place; i < now; i++) view->rows->item(i)->transition("rise").play();
    if (now < int(tasks_.size())) view->rows->item(now)->transition("arrive").play();
    isSliding_ = false;
}

}
