#pragma once

#include "engine/ui/ui.h"

#include <map>

namespace eng {

// Plays the game as a person does, line by line from a script: it waits for windows, touches them, and looks at what
// they show. Features register here what only a developer can do and what a script may ask about their state, and the
// game says how its windows are found by name. docs/play-scripts.md lists the commands. ins<Play>()
class Play {
public:
    using Words = std::vector<std::string>;

    void action(std::string name, std::function<void(const Words&)>);        // do gold 500
    void value(std::string name, std::function<std::string(const Words&)>);  // check gold = 500
    void longAction(std::string name, std::function<Task<>(Words)>);         // the script goes on when it has ended
    void longValue(std::string name, std::function<Task<std::string>(Words)>);

    struct Found {
        ui::Component* content{};  // in which paths begin; null = closed
        bool ready{};              // its opened hooks have run, and taps on it count
    };
    std::function<Found(std::string_view window)> window;  // plain windows by their name, unless the game knows better
    Signal<std::int64_t> slept;                            // seconds for which `clock` has let the device sleep

    // All of these throw a std::runtime_error that says what is wrong. A path begins with a window: "Shop/list[2]/buy"
    // is a child of the third item that the list shows.
    ui::Node* find(std::string_view path) const;  // null: the window is open and has no such child
    ui::Node& get(std::string_view path) const;
    std::string text(std::string_view path) const;  // as the player reads it
    bool inSight(std::string_view path) const;
    Vec2 touchable(std::string_view path);  // its middle, in screen pixels; scrolls there if it must

    std::string shot(const std::string& name);  // saves the screen beside the script's other pictures

    // The script. It ends the game: with code 1 at the first line that fails or logs an error.
    struct Start {
        std::string script, shots{"shots"};
        int after{};                            // the last line that has been played already
        std::function<void(int line)> leave{};  // called before the process ends
    };
    void start(Start);
    bool isScript() const { return !start_.script.empty(); }  // nobody plays by hand

private:
    Task<> run();
    Task<> perform(int line, Words);
    Task<> awaitWindow(std::string name, bool open, float seconds);
    Task<> drag(std::string from, std::string to, float seconds);
    Task<> act(Words);
    void expect(const Words&);
    Task<> check(Words);
    void sleepUntil(const Words&);
    Vec2 point(std::string_view pathOrPlace);

    std::map<std::string, std::function<Task<>(Words)>, std::less<>> actions_;
    std::map<std::string, std::function<Task<std::string>(Words)>, std::less<>> values_;
    Start start_;
    std::string logged_;  // the first error since the script began
    Sub hears_;
    Scope tasks_;
};

// The game's main function: does what the command line says, with a window or without, for a player or a script. `open`
// shows the first screen once the App exists.
//   --headless  --size WxH  --unsafe TOP,BOTTOM  --seed N  --data DIR  --script FILE  --shots DIR
int play(int argc, char** argv, const std::function<void()>& open);
int play(Setup, const Play::Start&, const std::string& device, const std::function<void()>& open);  // device: --data
}
