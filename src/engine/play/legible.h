#pragma once

#include "engine/ui/ui.h"

namespace eng {

// Looks for texts that a player can't read as they are meant, and says one in each line:
//   text: Shop/list_daily[2]/title wider than its room: needs 312x43, has 280x50, "Watering can of …"
// A text counts with all scales around it, also where it must be scrolled to. Of alike items the worst is named.
std::vector<std::string> illegible(ui::Component& window, const std::string& name);
std::vector<std::string> illegible();  // in all open windows

}
