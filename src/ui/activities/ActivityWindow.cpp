#include "ui/activities/ActivityWindow.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "ui/activities/ActiveSumWindow.h"
#include "ui/activities/ActiveTagWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <algorithm>

namespace ZavUroz {

namespace {

OperationActivityManager& Events() { return OperationActivityManager::Ins(); }

const ActivityWindow* Find(EActivityType type) {
    for (auto* window = Listed<ActivityWindow>::first; window; window = window->next)
        if (window->Type == type) return window;
    return nullptr;
}

void Close(const ActivityWindow& event) {
    if (auto* window = UIManager::Ins().GetWindowWithName(event.Window)) UIManager::Ins().Hide(window);
}

eng::Task<> Open(const ActivityWindow& event) {
    if (event.Prepare) co_await event.Prepare();
    if (!SimTools::IsInCity() || !Events().IsActivityOpen(event.Type)) co_return;
    UIManager::Ins().ShowWindowWithName(event.Window);
    for (auto* other = Listed<ActivityWindow>::first; other; other = other->next)
        if (other->Type != event.Type) Close(*other);
}

}

std::string PackageOf(EActivityType type, std::string otherwise, const char* ending) {
    const auto* round = Events().GetRound(type);
    return round ? round->ActiveUI + ending : otherwise;
}

bool HasWindow(EActivityType type) { return Find(type); }
bool HasWindow(const ActivityShow& show) {
    return std::ranges::any_of(show.ActivityTypes, [](EActivityType type) { return HasWindow(type); });
}

bool EnterActivity(EActivityType type) {
    const auto* window = Find(type);
    if (!window || !Events().IsActivityOpen(type)) return false;
    eng::App::current().tasks.start(Open(*window));
    return true;
}

void EnterActivityGroup(int groupId) {
    const auto* show = Events().FindShow(groupId);
    Events().ClickGroupId = show && show->IsGroup ? groupId : 0;
    if (!show) return;
    if (!show->IsGroup)
        EnterActivity(show->ActivityTypes.front());
    else if (show->GroupUI.find("ActiveTag") != std::string::npos)
        UIManager::Ins().ShowWindow<ActiveTagPresenter>();
    else if (show->GroupUI.find("ActiveSum") != std::string::npos)
        UIManager::Ins().ShowWindow<ActiveSumPresenter>();
}

void ReturnToActivity(EActivityType type) {
    const auto* round = Events().GetRound(type);
    EnterActivityGroup(round ? GroupOf(*round) : 0);
    EnterActivity(type);
}

void CloseActivity(EActivityType type) {
    if (const auto* window = Find(type)) Close(*window);
}

void LeaveActivities() {
    UIManager::Ins().HideWindow<ActiveTagPresenter>();
    UIManager::Ins().HideWindow<ActiveSumPresenter>();
    for (auto* event = Listed<ActivityWindow>::first; event; event = event->next) Close(*event);
}

void BeginExample(EActivityType type) {
    constexpr std::int64_t length = 12 * 86400 + 4 * 3600;
    const auto& rounds = TableManager::Ins().Rows<ActiveCenterCfg>();
    const auto round = std::ranges::find(rounds, int(type), &ActiveCenterCfg::ActiveType);
    if (Events().IsActivityOpen(type) || round == rounds.end()) return;
    Events().Data.ActivityDatas.Edit()[int(type)] = {round->ID, TimeManager::Ins().GetCurSeconds() + length};
    for (auto* rules = Listed<Activity>::first; rules; rules = rules->next)
        if (rules->Type == type && rules->Begin) rules->Begin(*round);
}

bool HasTabs() { return UIManager::Ins().GetWindow<ActiveTagPresenter>(); }

void ShowTimeLeft(eng::ui::Node& text, EActivityType type, bool isNamed) {
    const std::string name = isNamed ? Text("Common_Left_Time") : "";
    CountDown(text, {.Left = Until(Events().GetActivityEndTime(type)), .Words = [name](std::int64_t left) {
                         return name + (left ? CommonTools::GetRemainFormatTime(left) : "");
                     }});
}

eng::Defer LockTabs() {
    auto* tabs = UIManager::Ins().GetWindow<ActiveTagPresenter>();
    if (tabs) tabs->SetClickable(false);
    return {[tabs = eng::Ref(tabs)] {
        if (tabs) tabs->SetClickable(true);
    }};
}

}
