#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/Sketch.h"

namespace DAded {

// What floats up over somebody who was hit or healed. In one frame six begin; what comes after them is not shown.
class Numbers {
public:
    void Begin() { shownNow_ = 0; }  // of a frame
    void Add(const BaseBattle&, const Cue&);
    void Move(float dt);
    void Draw(Sketch&) const;
    void Clear() { numbers_.clear(); }

private:
    struct Number {
        std::string text{};  // short enough to need no memory of its own
        Vec2 at{};
        float age{}, height{}, width{}, turn{};
        eng::Colour colour{};
        bool Covers(const Number& other) const;
    };
    static Number Say(const Fighter&, const Cue&);
    void MakeRoom(Number& next, float direction, bool isWide);

    std::vector<Number> numbers_;  // the oldest first
    int shownNow_{};
};

}
