#pragma once

#include "engine/task.h"

// Whether this is the newest version of the game. The content server says so in a small text file.
namespace MainGame::VersionManager {

// No: there is a newer one. Without an answer it asks the player to try again, and ends only with one.
eng::Task<bool> CheckVersion();

}
