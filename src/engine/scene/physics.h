#pragma once

#include "engine/scene/scene.h"

namespace eng {
struct Shape;

int layerNamed(std::string_view);  // −1 when unknown; project.xml names the collision layers and who meets whom
std::uint32_t meets(int layer);    // mask of the layers it meets

// The place that an object takes up: a circle when it has a radius, else a box. It moves, turns and scales with its
// object.
class Collider : public Behaviour {
public:
    float radius{};
    Vec2 size{1, 1}, offset;
    std::uint32_t id{};  // counts up in order of creation
    int user{-1};        // the game's own index, for example of a fighter

    Rect bounds() const;
    Vec2 closest(Vec2 world) const;  // of its area, so a point inside is its own answer
};

// A circle pushed along: a flying shot, a beam, a ray. from = to: an area.
struct Probe {
    Vec2 from, to;
    float radius{};
    std::uint32_t mask{~0u};
};

// Where a probe first touched a collider.
struct Hit {
    std::uint32_t probe{};  // which one of those asked about
    Collider* collider{};
    Vec2 point{}, normal{};  // normal: out of the collider
    float distance{};        // how far the probe had come; of an area: from its middle
};

// Finds out who touches whom. Questions are answered from where every collider is at that moment, and nothing is kept
// between them; contacts are told once a fixed step, in an order that repeats exactly.
class Physics : public EngineModule {
public:
    Physics();
    ~Physics() override;

    std::vector<Hit> atPoint(Vec2, std::uint32_t mask = ~0u) const;  // what is drawn on top comes first
    std::vector<Hit> hits(const Probe&) const;                       // nearest first, then by collider id
    void hits(std::span<const Probe>, std::vector<Hit>& out) const;  // the same for many, probe after probe

    void taps() override;
    void forgetTap() { pressed_ = {}; }  // the finger leads something: where it is lifted it taps nothing
    void contacts() override;
    void join(Collider&);
    void leave(Collider&);  // it vanishes: whoever it touched is told now

private:
    // One side may vanish while the other is still being told, so each remembers whether it has heard.
    struct Contact {
        Collider *first{}, *second{};  // the one with the lower id first
        bool firstKnows{}, secondKnows{};
    };
    struct Field;  // the colliders as they stand during one question

    void meet(std::span<const Shape>, std::span<const Shape>);
    Contact* find(const Contact&);
    void enter(Contact);
    void exit(Contact);

    Ref<Object> pressed_;
    std::uint32_t lastId_{};
    std::vector<Contact> contacts_, touching_, changed_;
    std::unique_ptr<Field> field_;
};
}
