#include "engine/scene/shape.h"

#include <cmath>

namespace eng {
namespace {
constexpr float never = 2;  // the way of a probe counts from 0 to 1

float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
Vec2 clamped(Vec2 p, Vec2 half) { return {std::clamp(p.x, -half.x, half.x), std::clamp(p.y, -half.y, half.y)}; }
}

Shape::Shape(const Collider& collider, const Pose& pose) : layer(1u << (collider.object->layer & 31)) {
    Vec2 scale{std::abs(pose.scale.x), std::abs(pose.scale.y)};
    centre = pose.toWorld(Vec3(collider.offset)).xy();
    if (collider.radius > 0) {
        corner = collider.radius * std::max(scale.x, scale.y);
        reach = {corner, corner};
        return;
    }
    half = reach = {std::abs(collider.size.x) * scale.x / 2, std::abs(collider.size.y) * scale.y / 2};
    if (pose.turn == 0) return;
    right = heading(pose.turn);
    reach = {std::abs(right.x) * half.x + std::abs(right.y) * half.y,
             std::abs(right.y) * half.x + std::abs(right.x) * half.y};
}

Vec2 Shape::inward(Vec2 p) const { return {p.x * right.x + p.y * right.y, p.y * right.x - p.x * right.y}; }
Vec2 Shape::outward(Vec2 p) const { return {p.x * right.x - p.y * right.y, p.x * right.y + p.y * right.x}; }

Vec2 Shape::closest(Vec2 world) const {
    Vec2 own = inward(world - centre), inner = clamped(own, half), out = own - inner;
    float distance = out.length();
    if (distance <= corner) return world;
    return centre + outward(inner + out * (corner / distance));
}

bool Shape::touches(const Shape& other) const {
    Vec2 apart = other.centre - centre;
    if (std::abs(apart.x) > reach.x + other.reach.x || std::abs(apart.y) > reach.y + other.reach.y) return false;
    if (other.corner > 0) return (closest(other.centre) - other.centre).length() <= other.corner;
    if (corner > 0) return other.touches(*this);
    // Two boxes are apart when one of their four axes has a gap.
    for (const Shape* box : {this, &other}) {
        const Shape& second = box == this ? other : *this;
        Vec2 way = box->inward(apart), x = box->inward(second.right) * second.half.x;
        Vec2 y = box->inward({-second.right.y, second.right.x}) * second.half.y;
        if (std::abs(way.x) > box->half.x + std::abs(x.x) + std::abs(y.x)) return false;
        if (std::abs(way.y) > box->half.y + std::abs(x.y) + std::abs(y.y)) return false;
    }
    return true;
}

// When a circle on its way touches the shape, in the shape's own axes. The circle is a point once the corners have
// grown by its radius.
float Shape::entry(Vec2 from, Vec2 way, float radius) const {
    float round = corner + radius, first = 0, last = 1;
    auto cross = [&](float at, float speed, float size) {
        if (speed == 0) return std::abs(at) <= size;
        float near = (-size - at) / speed, far = (size - at) / speed;
        first = std::max(first, std::min(near, far));
        last = std::min(last, std::max(near, far));
        return first <= last;
    };
    if (!cross(from.x, way.x, half.x + round) || !cross(from.y, way.y, half.y + round)) return never;
    Vec2 at = from + way * first;
    if (std::abs(at.x) <= half.x || std::abs(at.y) <= half.y) return first;

    // It has come to a corner, where only the round part counts.
    Vec2 middle = at - Vec2{std::copysign(half.x, at.x), std::copysign(half.y, at.y)};
    float outside = dot(middle, middle) - round * round;
    if (outside <= 0) return first;
    float speed = dot(way, way), towards = -dot(middle, way);
    float root = towards * towards - speed * outside;
    if (towards <= 0 || root < 0) return never;
    float then = first + (towards - std::sqrt(root)) / speed;
    return then <= 1 ? then : never;
}

bool Shape::meet(const Probe& probe, Hit& hit) const {
    Vec2 from = inward(probe.from - centre), way = inward(probe.to - probe.from);
    float then = entry(from, way, probe.radius);
    if (then > 1) return false;
    Vec2 own = from + way * then, inner = clamped(own, half), out = own - inner;
    float away = out.length();
    Vec2 normal;
    if (away > 0) {
        normal = out * (1 / away);
    } else {  // in the middle of it, or exactly on its edge: out by the nearest side
        bool sideways = half.x - std::abs(own.x) < half.y - std::abs(own.y);
        normal = sideways ? Vec2{std::copysign(1.f, own.x), 0} : Vec2{0, std::copysign(1.f, own.y)};
    }
    hit.collider = collider;
    hit.point = centre + outward(inner + normal * std::min(away, corner));
    hit.normal = outward(normal);
    bool area = probe.from == probe.to;
    hit.distance = area ? (hit.point - probe.from).length() : way.length() * then;
    return true;
}
}
