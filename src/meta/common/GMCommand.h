#pragma once

#include "framework/Listed.h"

#include <string>

namespace ZavUroz {

// A command of the developer panel. Each feature lists its own:
//
//   static const Listed gold{GMCommand{.Place = 0, .Label = "增加金币", .Scene = "City", .Run = [](auto&) { … }}};
//
// One that cannot do it throws a std::runtime_error, which the panel shows. What only play scripts need is an action of
// eng::Play.
struct GMCommand {
    int Place{};          // in the panel, from its top
    const char* Label{};  // the testers' language is Chinese
    const char* Scene{};  // where it works: SceneConfig; none: everywhere
    bool IsTyped{};       // it takes what was typed into the panel's field
    bool IsLast{};        // the panel closes
    void (*Run)(const std::string& typed){};
    std::string (*State)(){};  // shown behind the label; empty: nothing
    const char* Done{};        // a tip when it has worked; {0}: what was typed
    std::string (*Whom)(){};   // {1} in that tip
};

}
