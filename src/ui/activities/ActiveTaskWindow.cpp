#include "ui/activities/ActiveTaskWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/activities/ActivityTaskManager.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/Define.h"
#include "ui/activities/ActiveTagWindow.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/activities/SeasonPassWindow.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ActiveTask, "ActiveTaskWin", UILayer::Active, CacheTime::Once)

namespace {

const Listed window{ActivityWindow{EActivityType::ActiveTask, "ActiveTask"}};
const Listed example{WindowExample{"ActiveTask", [] {
                                       BeginExample(EActivityType::SeasonPass);
                                       BeginExample(EActivityType::ActiveTask);
                                       UIManager::Ins().ShowWindow<ActiveTaskPresenter>();
                                   }}};

// Tasks begin anew every so many days, counted from the beginning of the season.
std::string PeriodText(int days) {
    if (!days) return Text("TASK_TIME_03");
    if (days == 1) return Text("TASK_TIME_01");
    const std::int64_t period = days * std::int64_t{86400};
    const auto left = period - OperationActivityManager::Ins().GetSecondsIn(EActivityType::ActiveTask) % period;
    return fmt::format("{} · {}", eng::fill(Text("TASK_TIME_02"), days), CommonTools::GetRemainFormatTime(left));
}

// How long it stands.
void Adorn(eng::ui::Component& card, int task) {
    const auto* row = TableManager::Ins().Find<ActiveTaskCfg>(task);
    if (!row) return;
    auto& period = card.get<eng::ui::Component>("period");
    period.visible = true;
    period.set("corner", row->TaskRefreshIcon == "corner_blue" ? 1 : row->TaskRefreshIcon == "corner_green" ? 2 : 0);
    KeepTrue(period, [&period, days = row->TaskRefresh] { period.set("title", PeriodText(days)); });
}

}

std::string ActiveTaskPresenter::Package() const {
    return PackageOf(EActivityType::ActiveTask, BasePersenter::Package());
}

void ActiveTaskPresenter::OnCreated() {
    view->tasks.Claimed = [this] { ShowLevel(); };
    view->tasks.CountHere(ItemId::ActivityExp, view->act->get("badge"));
    view->tasks.Left = [this] {
        UIManager::Ins().HideWindow<ActiveTagPresenter>();
        Close();
    };
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] {
        if (IsLoadDone()) view->tasks.Refresh();
    });
}

void ActiveTaskPresenter::OnOpened() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::ActiveTask);
    if (!round) return Close();
    view->content->set("tabs", HasTabs());
    view->money.ShowInsteadOfTickets(0);
    view->act->set({{"title/title", Text(round->ActiveName)}, {"note/text_des", Text(round->ActiveDis)}});
    ShowRulesOnTap(view->act->get("btn_rule"), Text(round->ActiveRule));
    ShowTimeLeft(view->act->get("probar/text_time"), EActivityType::ActiveTask);
    ShowLevel();
    view->tasks.Show(
        {.Tasks = [] { return ActivityTaskManager::Ins().GetTaskData(); },
         .RowOf = ActivityTaskManager::GetTask,
         .Receive = [](int task, const auto& from) { return ActivityTaskManager::Ins().ReceiveTask(task, from); },
         .HasNext = [](int task) { return ActivityTaskManager::Ins().CheckNextTask(task); },
         .Adorn = Adorn,
         .IsToRight = true});
}

void ActiveTaskPresenter::ShowLevel() { ShowSeasonLevel(*view->act); }

}
