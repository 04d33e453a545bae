#pragma once

#include "engine/task.h"
#include "engine/ui/node.h"
#include "framework/Listed.h"
#include "meta/activities/OperationActivityManager.h"

namespace ZavUroz {

// The window of a kind of event (Activity, in meta/activities/OperationActivityManager.h), listed beside it. It opens
// without arguments, on UILayer::Active, and asks the calendar for its round. Events without a window do not show.
//
//   const Listed window{ActivityWindow{EActivityType::DragonTreasure, "WheelDraw"}};
//
// The table may put any of them between tabs (ActiveTagPresenter). There they leave the lowest 190 units of the screen
// to these, which also lead back: view->content->set("tabs", HasTabs()).
struct ActivityWindow {
    EActivityType Type{};
    const char* Window{};        // WheelDraw for WheelDrawPresenter
    eng::Task<> (*Prepare)(){};  // what must be known before it opens
};

// Each round may have its own looks. A window that is opened without a round has those that it was registered with:
//
//   std::string Package() const override { return PackageOf(EActivityType::…, BasePersenter::Package()); }
std::string PackageOf(EActivityType, std::string otherwise, const char* ending = "Win");

bool HasWindow(EActivityType);
bool HasWindow(const ActivityShow&);

// Opens the window of an event and closes those of all others. No: it does not run now.
bool EnterActivity(EActivityType);
void EnterActivityGroup(int groupId);  // what a button in the city leads to
void ReturnToActivity(EActivityType);  // after its battle: over the window of its group, from where he had set out
void CloseActivity(EActivityType);
void LeaveActivities();  // closes all that belongs to events: the player goes elsewhere

// For the examples beside those windows: a round begins if none runs, and lasts until the player comes home again.
void BeginExample(EActivityType);

bool HasTabs();  // the player comes and goes by them

void ShowTimeLeft(eng::ui::Node& text, EActivityType, bool isNamed = true);  // "Time left: 2d3h", or only "2d3h"

// While something is drawn or dug up the tabs are deaf, for as long as the answer is held.
[[nodiscard]] eng::Defer LockTabs();

}
