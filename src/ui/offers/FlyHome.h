#pragma once

#include "engine/ui/ui.h"
#include "meta/player/Define.h"

namespace ZavUroz {

// What closes flies into its button in the city, so the player knows where to find it again.
eng::Task<> FlyIntoButton(eng::ui::Node& body, PlayerSystemUnlock);

}
