#pragma once

#include "engine/app.h"
#include "framework/Names.h"

namespace Tessel {

// Writes down who is called when: each hook of a manager, a scene or a window, just before it runs. For developers, who
// see it by `do calls 3`, and for the test that holds the order.
class Calls {
public:
    static Calls& Ins() { return eng::ins<Calls>(); }

    void Start(bool eachFrame = true);  // no: without the hooks that run in every frame
    std::string Stop();                 // a line for each frame and for each hook, with those that it was called on
    bool IsWriting() const { return isWriting_; }
    void Add(std::string_view hook, std::string_view who);

private:
    std::string text_;
    std::string hook_;  // of the last line
    long frame_{};
    bool isWriting_{}, eachFrame_{};
};

}
