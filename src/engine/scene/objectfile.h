#pragma once

#include "engine/scene/scene.h"

namespace eng {
// An object file, read once and built from as often as it is spawned. `object` elements nest; every other element is a
// behaviour by its class name, and its attributes are fields in their text form.
struct Template {
    struct Value {
        const Field* field;
        std::string text;
    };
    struct Part {
        const BehaviourKind* kind;
        bool enabled{true};
        std::vector<Value> values{};
    };
    struct Node {
        TemplatePtr base{};  // the object file that is inserted here; all below is added to it
        std::optional<std::string> name{}, tag{};
        std::optional<int> layer{};
        std::optional<Vec3> at{};
        std::optional<Vec2> scale{};
        std::optional<float> turn{};
        std::optional<bool> active{};
        std::vector<Part> parts{};
        std::vector<Node> children{};
    };

    std::string name;
    Node root{};  // of a scene file: its top objects are the children
};
}
