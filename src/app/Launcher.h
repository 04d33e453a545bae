#pragma once

#include "engine/task.h"

namespace MainGame {

// Takes the game from its first frame to its first scene: login, the newest save, the managers, and then the city. A
// new player begins in a battle. Where the network fails him, he says when to try again.
class Launcher {
public:
    Launcher();

private:
    eng::Task<> Boot();
    eng::Task<> LogIn();
    eng::Task<> ReadStartConfig();
    eng::Task<bool> LoadSave();  // no: there is none that may be played with yet
    eng::Task<bool> LoadCopy();
    eng::Task<> StartManagers();
    void OpenFirstScene();

    eng::Scope tasks_;
};

}
