#pragma once

#include "meta/model/AttributeSet.h"
#include "meta/model/HeroData.h"

namespace ZavUroz {

// A hero's attributes before any battle: what everybody starts with, its level, and the cards that the best heroes of
// the formation bring for their comrades. Battles, windows and the wall read these. The hero may be a friend's who
// assists.
AttributeSet PeripheryAttr(const HeroData&, bool isAssistant = false);

}
