#pragma once

#include "engine/ui/ui.h"
#include "meta/settings/Define.h"

// How things come and go: the items of a list, and whole sheets.
namespace ZavUroz {

// They spring up one after another, each with a sound if one is named.
struct PopInStyle {
    int FirstMs{}, BetweenMs{100};
    std::optional<SoundNameDefine> Sound{};
};
void PopIn(eng::ui::List&, const PopInStyle& = {});

// A claimed row leaves to the side, those below it close up, and it comes back at its new place. `refresh` draws the
// list anew and tells that place; -1: the list shows something else by now. All that is seen of a row stands in its
// part "card".
eng::Task<> SlideDown(eng::ui::List&, int place, std::function<int()> refresh, bool isToRight = false);

// Pages side by side, in a place that shows one of them: they move until it is that one. Unlike a list that scrolls, no
// finger moves them: the button below sells the page that was chosen.
void SlideTo(eng::ui::List& pages, int page, bool isAtOnce = false);

// A sheet leaves over the left edge of the screen. What stands in its place then, the next one, comes from the right.
eng::Task<> SlideOut(eng::ui::Node&);
eng::Tween SlideIn(eng::ui::Node&);

// A sheet inside a window opens, by its transition "Open". Who taps twice has not touched what lies on it.
void OpenSheet(eng::ui::Component&);

}
