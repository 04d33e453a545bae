#include "ui/tasks/PeriodicTaskWindow.h"

#include "framework/UIManager.h"
#include "meta/common/TimeManager.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"

namespace ZavUroz {
using List = TaskManager::List;

WINDOW(PeriodicTask, "TaskPeriodicWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = 1})

namespace {

const Listed entry{CityEntry{.System = PlayerSystemUnlock::TaskDay, .Side = ECityListType::Right, .Open = [] {
                                 UIManager::Ins().ShowWindow<PeriodicTaskPresenter>();
                             }}};

std::int64_t SecondsLeft(List list) {
    const auto& time = TimeManager::Ins();
    const int daysAfterThis = list == List::WeeklyTask ? 6 - (time.GetCurDaysUtc8() + 3) % 7 : 0;
    return time.GetSeconds2NextDay() + daysAfterThis * 86400;
}

}

void PeriodicTaskPresenter::OnCreated() {
    const auto onTab = [this](eng::ui::Button& tab, List list) {
        OnTap(tab, [this, list] {
            if (list != list_) SwitchTag(list);
        });
    };
    onTab(*view->daily, List::DailyTask);
    onTab(*view->weekly, List::WeeklyTask);
    OnTap(*view->close, [this] { Close(); });
    view->rows.Claimed = [this] { RefreshPoints(true); };
    view->rows.Left = [this] { Close(); };
    view->baskets.Take = [this](int, eng::Vec3 from) {
        TakeBaskets(list_, Package(), from);
        RefreshPoints(false);
    };
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { SwitchTag(list_); });
}

void PeriodicTaskPresenter::OnOpened() {
    const bool isWeekOpen = PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::TaskWeek, nullptr, true);
    SwitchTag(isWeekOpen && TaskManager::Ins().HasRewards(List::WeeklyTask) ? List::WeeklyTask : List::DailyTask);
    CountDown(view->act->get("clock/text_timer"),
              {.Left = [this] { return SecondsLeft(list_); }, .Words = Told("Task_Wait")});
}

void PeriodicTaskPresenter::SwitchTag(List list) {
    list_ = list;
    const bool isWeek = list == List::WeeklyTask;
    view->content->set("tab", isWeek);
    view->act->set("title/title",
                   LanguageManager::Ins().GetTaskString(isWeek ? "Task_Complex_2002" : "Task_Complex_2001"));
    const int item = isWeek ? ItemId::WeeklyActivity : ItemId::DailyActivity;
    view->act->set("loader_active", RewardTools::GetRewardShowById(item).Icon);
    RefreshPoints(false);
    view->rows.Show(list);
}

void PeriodicTaskPresenter::RefreshRedDot() {
    const auto& tasks = TaskManager::Ins();
    view->daily->get("red_dot").visible = tasks.HasRewards(List::DailyTask);
    view->weekly->get("red_dot").visible = tasks.HasRewards(List::WeeklyTask);
}

// ---- Points and baskets ----

void PeriodicTaskPresenter::RefreshPoints(bool isGrowing) {
    auto score = ScoreOf(list_);
    view->act->set("score/text_activity", score.Now);
    view->baskets.Show(score, isGrowing);
    RefreshRedDot();
}

}
