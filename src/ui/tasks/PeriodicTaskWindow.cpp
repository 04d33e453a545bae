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
#include "meta/tables/CommonTables.h"
#include "ui/common/Baskets.h"
#include "ui/common/CityEntry.h"

namespace ZavUroz {
using List = TaskManager::List;
using MainGame::LanguageManager, MainGame::SoundManager, TaskDefine::TaskBoxState;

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
    view->rows.Claimed = [this] { RefreshPoints(true); };
    view->rows.Left = [this] { Close(); };
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { SwitchTag(list_); });
}

void PeriodicTaskPresenter::OnOpened() {
    view->weekly->visible = IsWeekOpen();
    SwitchTag(IsWeekOpen() && TaskManager::Ins().HasRewards(List::WeeklyTask) ? List::WeeklyTask : List::DailyTask);
    view->tasks.start(CountDown());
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
    const auto popsUp = [this](const RewardPopTableCfg& row) { return row.Win == Package() && row.Child == "boxes"; };
    const auto middle = basket.toRoot({basket.width / 2, basket.height / 2});
    std::optional<eng::Vec3> from = eng::Vec3{middle.x, middle.y, 0};
    if (std::ranges::any_of(Tessel::TableManager::Ins().Rows<RewardPopTableCfg>(), popsUp)) from.reset();
    tasks.ReceiveBoxes(list_, from);
    RefreshPoints(false);
}

}
