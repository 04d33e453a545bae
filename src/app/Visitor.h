#pragma once

#include "engine/task.h"
#include "engine/ui/ui.h"

// Somebody simple who plays a script's ordinary days. The first window of each kind that he sees is kept as a picture:
// seen-Offer.png

// He goes home from wherever he is, also from a battle, which he wins. He looks at all that greets him there, takes
// what it gives, closes it, and does what the tutorial asks, until nothing lies over the city any more. What is sold he
// leaves.
eng::Task<> GoHome();

// The same, and he touches whatever has a red dot, and what has one behind that, until nothing calls him any more or
// has called in vain a few times. Battles are no chores.
eng::Task<> DoChores();

// He lays something into the open backpack, and begins the wave.
eng::Task<> PackAndBegin();

// The window that he looks at; none: the city, or the battle.
eng::ui::Window* TopWindow();
