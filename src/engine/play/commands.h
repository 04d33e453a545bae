#pragma once

#include "engine/task.h"

#include <map>

namespace eng {

// What a play script may say by name. Each is added with its usage, "item KIND NUMBER [fly]", which answers whoever
// gives too few words or too many; a name alone takes any. "…" stands for more of them.
class Commands {
public:
    using Words = std::vector<std::string>;  // those behind the name

    void act(std::string usage, std::function<void(const Words&)>);
    void answer(std::string usage, std::function<std::string(const Words&)>);
    void longAct(std::string usage, std::function<Task<>(Words)>);  // ends when the task has ended
    void longAnswer(std::string usage, std::function<Task<std::string>(Words)>);

    // Asked before each of those that are added while it is set. It throws when they have to wait, and says for what.
    std::function<void()> needs;

    Task<std::string> run(std::string name, Words) const;  // an action answers nothing
    std::string help(std::string_view before) const;       // all usages, one a line

private:
    struct Command {
        std::string usage;
        std::function<Task<std::string>(Words)> run;
        std::function<void()> needs;
    };
    std::map<std::string, Command, std::less<>> commands_;
};

// "there are btn_buy, btn_back": the names most like a wrong one, or the first few when none is like it.
std::string nearest(std::string_view wrong, std::vector<std::string> names);

}
