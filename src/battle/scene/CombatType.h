#pragma once

#include "engine/fields.h"

namespace DAded {

// The kinds of battle. Saved data and the server know their numbers.
enum class CombatType { None, Main, DailyChallenge, Trial, PastWars, Relic, Arena, PVP, Devils, PPVE };
NAMES(CombatType, None, Main, DailyChallenge, Trial, PastWars, Relic, Arena, PVP, Devils, PPVE)

}
