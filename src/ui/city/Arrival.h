#pragma once

#include "engine/task.h"
#include "framework/Listed.h"
#include "meta/city/Define.h"

#include <set>

namespace ZavUroz {

// A window that opens by itself when the player comes home. Each feature lists its own beside the window; they show one
// after another in the order of EnterGamePopView.
//
//   const Listed day{PopView{EnterGamePopView::CheckIn, CanCheckIn, ShowCheckIn}};
//
// Who has something new for him while he is there sets FuncPushManager::NeedToCheck.
struct PopView {
    EnterGamePopView Kind{};
    int (*Due)(){};           // how many wait; asked when their turn comes
    eng::Task<> (*Show)(){};  // the next of them. It must not be due again after that
    bool IsOffer{};           // sells something
    bool IsOnce{};            // comes once until the game ends, also while it stays due
};

struct Arrival {
    bool HasOffers{true};              // play scripts ask for them
    std::set<const PopView*> Shown{};  // since the game was started
};

bool IsPopViewDue();
bool IsInBareCity();  // nothing lies over the city: no window, no story, no step of the tutorial

// For those who show windows here:
eng::Task<> HoldTouches();              // for a moment: one that was meant for the city does not close the next window
eng::Task<> ShowDue(EnterGamePopView);  // at once what waits of this kind

// Runs as long as the player is in the city. He sees what is due at his arrival, and whenever he is back in the bare
// city after something new. A step of the tutorial and a story come last.
eng::Task<> ShowPopViewAsync();

}
