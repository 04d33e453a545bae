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
    enum class Save { Ready, NoAnswer, TooOldGame };
    eng::Task<Save> LoadSave();
    eng::Task<> StartManagers();
    void OpenFirstScene();

    eng::Scope tasks_;
};

}
