#include "ui/tasks/TaskRows.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/CommonTables.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"
#include "ui/common/RewardAnimWindow.h"
#include "ui/tasks/TaskWays.h"

#include <fmt/format.h>

namespace ZavUroz {
using TaskDefine::State;

void TaskRows::Show(TaskManager::List list, int day) {
    using enum TaskManager::List;
    const bool isPoints = list != MainTask && list != SevenDayTask;  // those are all that matters in the others
    Show({.Tasks = [list, day] { return TaskManager::Ins().GetTasks(list, day); },
          .RowOf = [](int task) { return *TableManager::Ins().Find<TaskCfg>(task); },
          .Receive =
              [list, isPoints](int task, std::vector<eng::Vec3> from) {
                  if (isPoints) from.clear();
                  return TaskManager::Ins().ReceiveTask(list, task, std::move(from));
              },
          .IsKept = list != Carnival,
          .IsPoints = isPoints,
          .IsLackRed = list == SevenDayTask,
          .IsToRight = list == SevenDayTask});
}

void TaskRows::Turn(TaskManager::List list, int day) {
    isSliding_ = false;
    view_.tasks.start(Turning(list, day));
}

eng::Task<> TaskRows::Turning(TaskManager::List list, int day) {
    constexpr float leaveSeconds = 0.2f;
    constexpr int untilNextMs = 300, betweenMs = 50;
    for (int place = 0; place < rows_->itemCount(); place++) {
        auto& card = rows_->item(place)->get("card");
        eng::moveTo(card, {card.x + rows_->width, card.y}, leaveSeconds);
    }
    co_await eng::delay(untilNextMs, eng::Clock::Real);
    Show(list, day);
    PopIn(*rows_, {.BetweenMs = betweenMs});
}

void TaskRows::Show(TaskSource source) {
    source_ = std::move(source);
    claimed_.clear();
    isSliding_ = false;
    Refresh();
    rows_->show(0);
}

void TaskRows::Refresh() {
    tasks_ = source_.Tasks();
    for (const int task : claimed_) {
        const auto row = std::ranges::find(tasks_, task, &TaskItem::TaskId);
        if (row != tasks_.end()) std::rotate(row, row + 1, tasks_.end());
    }
    rows_->setItems(tasks_, [this](eng::ui::Component& row, const TaskItem& task, int place) {
        const auto config = source_.RowOf(task.TaskId);
        const auto& kind = KindOf(config);
        constexpr int closed = 3;  // page
        const bool isOver = IsOver && IsOver();
        const int done = task.Progress[0], wanted = std::max(task.Progress[1], 1);
        const bool isRed = source_.IsLackRed && done < wanted;
        const char* amounts = isRed ? "[color=#FFA08C]{0}[/color]/{1}" : "{0}/{1}";
        row.get<eng::ui::Text>("card/bar/title").markup = true;
        row.set({{"state", task.IsUnlock ? int(task.State) - 1 : closed},
                 {"all", kind.Type == TaskDefine::TaskType::AllPeriodTask},
                 {"late", isOver},
                 {"card/text_des", task.Title},
                 {"card/btn_lock/title", LanguageManager::Ins().GetTaskString("Task_Unlock")},
                 {"card/bar", done * 100.0 / wanted},
                 {"card/bar/title", eng::fill(amounts, AmountText(config, done), AmountText(config, wanted))}});
        row.set("many", !source_.IsPoints);
        if (!source_.IsPoints) {
            row.get<eng::ui::List>("card/rewards")
                .setItems(task.RewardList, [](eng::ui::Component& cell, auto& reward) {
                    FillGift(cell, RewardTools::GetRewardShowById(reward.Id, reward.Num));
                });
        } else if (!task.RewardList.empty()) {
            const auto& reward = task.RewardList[0];
            auto& cell = row.get<eng::ui::Component>("card/reward");
            FillReward(cell, RewardTools::GetRewardShowById(reward.Id, reward.Num));
            cell.set("number", fmt::format("+{}", reward.Num));
            ExplainOnTap(cell, reward.Id, [] {});
        }
        if (source_.Adorn) source_.Adorn(row.get<eng::ui::Component>("card"), task.TaskId);
        const auto press = [this, &kind, id = task.TaskId, state = task.State, place] {
            constexpr double restSeconds = 0.6;  // until that row lies in its new place
            const double now = eng::ins<eng::Time>().realNow;
            if (now - pressedAt_ < restSeconds) return;
            pressedAt_ = now;
            if (state == State::Completed) return Claim(id, place);
            if (state == State::Skip && Follow(kind, id) && Left) Left();
        };
        for (const char* button : {"card/btn_go", "card/btn_get", "card/btn_lock"}) row.get(button).click.set(press);
    });
}

void TaskRows::CountHere(int item, const eng::ui::Node& counter) {
    counted_ = item;
    counter_ = &counter;
}

void TaskRows::Claim(int task, int place) {
    if (isSliding_) return;
    auto& row = *rows_->item(place);
    const auto middleOf = [](const eng::ui::Node& node) {
        const auto middle = node.toRoot({node.width / 2, node.height / 2});
        return eng::Vec3{middle.x, middle.y, 0};
    };
    const auto& rewards = tasks_[std::size_t(place)].RewardList;
    std::vector<eng::Vec3> from;
    for (std::size_t i = 0; i < rewards.size(); i++)
        from.push_back(middleOf(row.get(source_.IsPoints ? "card/reward" : fmt::format("card/rewards/{}", i))));
    if (!source_.Receive(task, from)) return;
    if (source_.IsKept) claimed_.push_back(task);
    for (std::size_t i = 0; i < rewards.size(); i++) {
        const auto& reward = rewards[i];
        if (reward.Id != counted_) continue;
        AnimStruct points;
        points.StartPos = from[i];
        points.EndPos = middleOf(*counter_);
        points.Id = reward.Id;
        points.Num = reward.Num;
        points.IsUpSpring = true;
        FlyReward(points);
    }
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    if (Claimed) Claimed();
    if (source_.HasNext && source_.HasNext(task)) return Refresh();
    view_.tasks.start(Slide(task, place));
}

eng::Task<> TaskRows::Slide(int task, int place) {
    isSliding_ = true;
    const auto refresh = [this, task] {
        if (!isSliding_) return -1;
        Refresh();
        return int(std::ranges::find(tasks_, task, &TaskItem::TaskId) - tasks_.begin());
    };
    co_await SlideDown(*rows_, place, refresh, source_.IsToRight);
    isSliding_ = false;
}

BasketBar::Score ScoreOf(TaskManager::List list) {
    const auto& tasks = TaskManager::Ins();
    BasketBar::Score score{.Now = tasks.GetPoints(list), .LastBox = "box04"};
    for (const auto& box : tasks.GetBoxes(list)) {
        score.Most = std::max(box.Activity, 1);
        score.Baskets.push_back({box.Activity, box.State, tasks.GetBoxDrop(list, int(score.Baskets.size())),
                                 box.ItemId ? PictureOf(RewardTools::GetRewardShowById(box.ItemId)) : "", box.Num});
    }
    return score;
}

void TakeBaskets(TaskManager::List list, const std::string& package, eng::Vec3 from, std::optional<int> only) {
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    const auto popsUp = [&package](const RewardPopTableCfg& row) { return row.Win == package && row.Child == "boxes"; };
    const bool isShown = std::ranges::any_of(TableManager::Ins().Rows<RewardPopTableCfg>(), popsUp);
    TaskManager::Ins().ReceiveBoxes(list, isShown ? std::nullopt : std::optional(from), only);
}

}
