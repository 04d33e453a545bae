#pragma once

#include "engine/play/commands.h"
#include "engine/ui/ui.h"

namespace eng {

// Looks at the game as a person does, for play scripts and tests: at windows, what they show, and where they can be
// touched. Features register here what only a developer can do and what a script may ask about their state, and the
// game says how its windows are found by name. docs/play-scripts.md lists the commands. ins<Play>()
class Play {
public:
    using Words = Commands::Words;

    // Each with its usage, as `do help` prints it; the first word is the name.
    Commands actions;  // do gold 500
    Commands values;   // check gold = 500
    void action(std::string usage, std::function<void(const Words&)> act) { actions.act(usage, act); }
    void value(std::string usage, std::function<std::string(const Words&)> read) { values.answer(usage, read); }
    void longAction(std::string usage, std::function<Task<>(Words)> act) { actions.longAct(usage, act); }
    void longValue(std::string usage, std::function<Task<std::string>(Words)> read) { values.longAnswer(usage, read); }

    struct Found {
        ui::Component* content{};  // in which paths begin; null = closed
        bool ready{};              // its opened hooks have run, and taps on it count
    };
    std::function<Found(std::string_view window)> window;   // plain windows by their name, unless the game knows better
    std::function<std::vector<std::string>()> windowNames;  // all that there are; without it none is misspelt
    Signal<std::int64_t> slept;                             // seconds for which `clock` has let the device sleep

    // All of these throw a std::runtime_error that says what is wrong. A path begins with a window: "Shop/list[2]/buy"
    // is a child of the third item that the list shows. "./buy" begins anywhere in the topmost window that has it.
    Found open(std::string_view window) const;
    ui::Node* find(std::string_view path) const;  // null: the window is open and has no such child
    ui::Node& get(std::string_view path) const;
    std::string text(std::string_view path) const;  // as the player reads it
    bool inSight(std::string_view path) const;
    Vec2 touchable(std::string_view path) const;               // its middle, in screen pixels; scrolls there if it must
    std::string tree(std::string_view path, int depth) const;  // all that is in it, one a line

    std::string shots{"shots"};                 // the folder of the script's pictures
    std::string shot(const std::string& name);  // saves the screen there

    // A script to play. It ends the game: with code 1 at the first line that fails or logs an error.
    struct Start {
        std::string script, shots{"shots"};
        int after{};                            // the last line that has been played already
        std::function<void(int line)> leave{};  // called before the process ends
    };
};

// The game's main function: does what the command line says, with a window or without, for a player or a script. `open`
// shows the first screen once the App exists. An option that it does not know ends it with its usage and code 2.
//   --headless  --size WxH  --unsafe TOP,BOTTOM  --seed N  --data DIR  --script FILE  --shots DIR
int play(int argc, char** argv, const std::function<void()>& open,
         std::string_view moreOptions = {});  // that the game has taken out of the line
int play(Setup, const Play::Start&, const std::string& device, const std::function<void()>& open);  // device: --data
}
