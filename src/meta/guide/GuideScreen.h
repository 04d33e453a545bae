#pragma once

#include "engine/task.h"
#include "meta/tables/TextTables.h"

namespace MainGame {

// The tutorial and the stories as the player sees them. The rules ask, and the windows answer, once they have given
// themselves to GuideManager::Screen. What has no window yet is not shown, so nothing of it counts as done.
class GuideScreen {
public:
    virtual ~GuideScreen() = default;

    // One step, until the player has done what it asks. The game may say so too, by EventConfig::CompleteGuide. False:
    // it went without that. `onTap` is for steps on the map: what they point at hears no taps itself.
    virtual eng::Task<bool> ShowStep(const ZavUroz::GuideConfigCfg&, std::function<void()> /*onTap*/) {
        co_return false;
    }
    virtual void Block() {}                         // no touch reaches the game until the next step is shown
    virtual bool IsShown() const { return false; }  // from the end of its opening until it is gone

    // For the step on the map that is shown. Points of the UI's root.
    virtual void LightUp(eng::Vec2 /*place*/) {}
    virtual void LeadHand(eng::Vec2 /*from*/, eng::Vec2 /*to*/) {}  // again and again

    virtual eng::Task<bool> TellStory(int /*storyCfgId*/) { co_return false; }  // takes the place of the one being told
    virtual eng::Task<bool> ShowChapter() { co_return false; }                  // the one that begins
};

}
