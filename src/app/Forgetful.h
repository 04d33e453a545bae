#pragma once

#include "engine/task.h"

// What comes over somebody forgetful between two touches: he has to learn a lesson again, or finds one more purse or
// bed on his shelf than others do. A lesson that he does not get through by chance he obeys after a while, and it fails
// when that leads nowhere. Tells what it was; "": nothing.
eng::Task<std::string> Forget(eng::Random&);
