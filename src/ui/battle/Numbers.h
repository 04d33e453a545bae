#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/Sketch.h"

namespace DAded {

// What floats up over somebody who was hit or healed. Never more than ten at a time: the small ones go first.
class Numbers {
public:
    void Begin() { shownNow_ = 0; }  // of a frame
    void Add(const BaseBattle&, const Cue&, Vec2 at);
    void Move(float dt);
    void Draw(Sketch&) const;
    void Clear() { count_ = 0; }
    std::size_t Count() const { return count_; }

private:
    struct Number {
        std::string text{};  // short enough to need no memory of its own
        Vec2 at{};
        float age{}, height{}, turn{};
        eng::Colour colour{}, bottom{}, outline{};
        double weight{};
    };
    static Number Say(const Fighter&, const Cue&);
    float FreeLine(Vec2 at, float step) const;  // where no other lies: so much higher or lower
    void Show(Number);                          // in place of the smallest one, if there is no room

    std::array<Number, 10> numbers_;  // the first count_ are shown
    std::size_t count_{};
    int shownNow_{};
};

}
