#pragma once

#include "engine/ui_node.h"

namespace eng::ui {
// A line of text that the player writes.
class TextInput : public Text {
public:
    std::string prompt;
    int maxLength{};  // in UTF-16 units, 0 = any
    Signal<> changed;
};
}
