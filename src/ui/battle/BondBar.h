#pragma once

#include "battle/scene/BaseBattle.h"
#include "engine/ui/ui.h"

namespace DAded {

// A button for each bond that one side has formed: its lamps light up until it is ready again. The list has items like
// X_MainView/Bond.
class BondBar {
public:
    explicit BondBar(ECamp camp) : camp_(camp) {}
    void Show(const BaseBattle&, eng::ui::List&);  // each frame
    void Notice(const BaseBattle&, eng::ui::List&, const Cue&);
    void Forget() { shown_.clear(); }  // another battle

private:
    struct Bond {
        int card{}, tenths{-1};  // tenths of a second until it is ready
    };
    const ECamp camp_;
    std::vector<Bond> shown_;
};

}
