#pragma once

#include "battle/entities/Fighter.h"
#include "engine/ui/ui.h"

namespace DAded {

// What is left of a wall, and of its shield, in a bar with armorBar, armorIcon and both numbers.
class WallBar {
public:
    void Show(const Fighter& wall, eng::ui::Progress&);  // each frame

private:
    int health_{}, most_{-1}, shield_{};
};

}
