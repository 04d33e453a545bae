#pragma once

#include "engine/task.h"
#include "meta/tables/TextTables.h"

namespace MainGame {

// What a step on the map points at. All of it can move, so it is asked for again and again.
struct GuideAim {
    using Place = std::function<std::optional<eng::Vec2>()>;  // a point of the UI's root; none: it is not there
    Place spot;                                               // to be tapped
    Place from, to;                                           // to be dragged: it ends when nothing is left to drag
    Place low, high;                                          // corners of what stays light meanwhile
    std::function<void()> tapped;
    float handAfter{};  // seconds
};

// The tutorial and the stories as the player sees them. The rules ask, and the windows answer, once they have given
// themselves to GuideManager::Screen. What has no window yet is not shown, so nothing of it counts as done.
class GuideScreen {
public:
    virtual ~GuideScreen() = default;

    // One step, until the player has done what it asks. The game may say so too, by EventConfig::CompleteGuide. False:
    // it went without that.
    virtual eng::Task<bool> ShowStep(const ZavUroz::GuideConfigCfg&, GuideAim) { co_return false; }
    virtual void Block() {}                         // no touch reaches the game until the next step is shown
    virtual bool IsShown() const { return false; }  // from the end of its opening until it is gone

    virtual eng::Task<bool> TellStory(int /*storyCfgId*/) { co_return false; }  // takes the place of the one being told
    virtual eng::Task<bool> ShowChapter() { co_return false; }                  // the one that begins

    // Where a player who does what he is told touches next, and where he drags it. For play scripts
    struct Touch {
        eng::Vec2 from, to;
    };
    virtual std::optional<Touch> Asked() const { return {}; }
};

}
