#pragma once

#include "battle/scene/BaseBattle.h"
#include "engine/ui/component.h"

namespace DAded {

// What the HUD shows of the boss for two: the stage, its chest, and who has done how much.
class PPVEPanel {
public:
    void Open(eng::ui::Component& hud);
    void Show(const BaseBattle&, const eng::ui::Node& wall);  // the shares stand below its bar, or that of the stage

private:
    eng::ui::Component* hud_{};
    std::int64_t shown_{-1};
    int passed_{};
};

}
