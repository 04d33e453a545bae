#pragma once

#include "engine/base.h"

namespace eng::ui {
// One attribute as the layout file has it. Addresses of items and pictures are already whole: "ui://Common/close".
struct Attribute {
    std::string word, value;
};

// "state=1,2": holds while the nearest pages of that name stand on one of these.
struct Condition {
    std::string pages;
    std::vector<int> on;

    bool holds(int page) const;
    static std::vector<Condition> read(std::string_view text);  // several, divided by blanks
};

// `<on page="state=1" …/>`: the values that a node has only while these pages are on.
struct Change {
    std::vector<Condition> when;
    std::vector<Attribute> attributes;
};

// One step of a transition, for one property of one node.
struct Step {
    std::vector<Attribute> attributes;
};

// What a layout file says of one node and of everything in it. A node remembers its element as long as it lives, so
// that it can be put back to what the layout made of it. A copied item is already merged with what stands beside it.
struct Element {
    std::string kind, name;  // kind: "text", "button", …
    std::string place;       // "Common.xml:12", for messages
    std::vector<Attribute> attributes;
    std::vector<Condition> when;
    std::vector<Change> changes;
    std::vector<std::shared_ptr<const Element>> children, pages, transitions;

    std::string_view value(std::string_view word) const;  // empty when it is not written there
};
using ElementPtr = std::shared_ptr<const Element>;

// How attribute values are written. An empty value always gives the default.
bool yes(std::string_view value, bool otherwise);         // "yes", "no"
float number(std::string_view value, float otherwise);    // "40"
Vec2 pair(std::string_view value, Vec2 otherwise);        // "40,20"; one number stands for both
Colour colour(std::string_view value, Colour otherwise);  // "#RRGGBB", "#RRGGBBAA"
}
