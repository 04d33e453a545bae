#pragma once

#include "engine/ui/ui.h"
#include "meta/tables/HeroTables.h"

namespace ZavUroz {

// What a hero gains with his next form: attack, growth and highest level, before and after, and his new cards. The
// layout has the parts of HeroCompose/Gains. No: there is no new card.
bool ShowHeroGains(eng::ui::Component& gains, const HeroCfg& before, const HeroCfg& after, int level);

}
