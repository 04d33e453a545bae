#pragma once

#include "engine/play/play.h"

namespace eng {

// Plays the game as a person does, line by line: waits for windows, touches them, and looks at what they show.
class Script {
public:
    explicit Script(Play::Start);

private:
    void addTouches();
    void addOthers();

    Task<> run();
    Task<> awaitWindow(std::string name, bool open, float seconds);
    void press(Vec2 at);
    Task<> move(Vec2 to, float seconds);
    Task<> leave(bool isKilled);

    Play::Start start_;
    Commands lines_;
    int line_{};          // the one that is played
    Vec2 finger_;         // where it lies on the screen
    std::string logged_;  // the first error since the script began
    Sub hears_;
    Scope tasks_;
};

}
