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

    void read(const std::string& file);
    bool isOver() const;
    Task<> run();
    Task<> awaitWindow(std::string name, bool open, float seconds);
    void press(Vec2 at);
    Task<> move(Vec2 to, float seconds);
    Task<> leave(bool isKilled);

    Play::Start start_;
    // A line to play. What `repeat` and `play` mean stands there in full, so that a `kill` knows where to go on.
    struct Line {
        std::string file;
        int number{};
        std::string text;
        Play::Words words;
    };
    std::vector<Line> lines_;
    std::string unread_;  // why it can't be played
    Commands commands_;
    int line_{};          // so many of them have begun
    Vec2 finger_;         // where it lies on the screen
    std::string logged_;  // the first error since the script began
    Sub hears_;
    Scope tasks_;
};

}
