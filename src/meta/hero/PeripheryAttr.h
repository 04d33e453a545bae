#pragma once

#include "meta/hero/AttributeSet.h"
#include "meta/hero/HeroData.h"

namespace ZavUroz {

// A hero's attributes before any battle: what everybody starts with, its level, the technologies for heroes of its
// size, and the cards that the best heroes of the formation bring for their comrades. Battles and windows read these.
// An assistant is a friend's hero, which the player's technologies do nothing for.
AttributeSet PeripheryAttr(const HeroData&, bool isAssistant = false);

// Whether a group of SkillListCfg.SkillEffectType is meant for heroes like him, wherever they stand.
bool IsForHero(const Ints& effect, const HeroCfg&, int stars);

// The most that a hero of the formation attacks for each cell that he takes: as strong are the pests of some battles.
int GetHeroMaxRateOfFightToGridCount();

}
