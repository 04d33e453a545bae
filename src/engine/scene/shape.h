#pragma once

#include "engine/scene/physics.h"

namespace eng {
// A collider as it stands in the world at one moment: a box with round corners. A circle is all corner, a plain box has
// none.
struct Shape {
    Vec2 centre, half;
    Vec2 right{1, 0};  // the way its x axis points
    float corner{};
    Vec2 reach;             // half the size of its upright bounds
    std::uint32_t layer{};  // one bit
    Collider* collider{};   // whose it is, where that matters

    Shape(const Collider&, const Pose& world);  // the place of its object

    Vec2 closest(Vec2 world) const;
    bool touches(const Shape&) const;
    bool meet(const Probe&, Hit&) const;  // fills the hit, but not which probe it was

private:
    Vec2 inward(Vec2 world) const;  // from the world to its own axes, and back
    Vec2 outward(Vec2 own) const;
    float entry(Vec2 from, Vec2 way, float radius) const;
};
}
