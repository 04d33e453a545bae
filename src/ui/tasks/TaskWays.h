#pragma once

#include "meta/tasks/TaskKinds.h"

// From a task to the place where it is done.
namespace ZavUroz {

bool Follow(const TaskKind&, int task);  // no: that part of the game is closed, and the player is told until when

}
