#pragma once

#include "engine/task.h"
#include "engine/ui/node.h"

#include <deque>
#include <map>
#include <set>

namespace eng {

// Somebody restless plays: he taps, double taps and drags whatever can be touched, likes what he has not tried yet,
// writes nonsense, and puts the phone away at any moment. Its frames are uneven, as on any phone. Equal seeds and an
// equal game give equal runs. It fails at the first error in the log and when the game is stuck, and then tells what he
// did last.
class Fidget {
public:
    explicit Fidget(int seed);

    using Names = std::set<std::string, std::less<>>;
    Names spared;                                    // windows and buttons that he leaves alone
    std::function<Task<std::string>(Random&)> whim;  // before each touch, and tells what it was; "": nothing
    Task<> play(int touches);
    std::string tried() const;  // what he has touched, and how often

private:
    struct Target {
        std::string path;
        Vec2 at;  // screen pixels
    };
    void collect(ui::Node&, const std::string& path, const Names& without, std::vector<Target>&);
    Target choose();
    Task<> touch(const Target&);
    Task<> awaitSomething();
    Task<> followWhim();
    void did(std::string what);

    Random random_;
    std::map<std::string, int> tried_;
    std::deque<std::string> last_;
    std::string logged_;
    Sub hears_;
};

}
