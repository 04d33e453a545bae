#pragma once

#include "engine/scene.h"

namespace eng {
int layerNamed(std::string_view);               // −1 when unknown; names and the table of who meets whom: see 6.2
std::uint32_t meets(int layer);                 // mask of the layers it meets

class Collider : public Behaviour {             // circle when radius > 0, else box; turns and scales with its object; write the fields freely
 public: float radius{};  Vec2 size{1, 1}, offset;  std::uint32_t id{};  int user{-1};  // user: the game's own index, for example of a fighter
  Rect bounds() const;  Vec2 closest(Vec2 world) const; };                              // closest: of its area, so a point inside is its own answer

struct Probe { Vec2 from, to; float radius{}; std::uint32_t mask{~0u}; };               // a circle pushed along: a flying shot, a beam, a ray; from = to: an area
struct Hit { std::uint32_t probe{}; Collider* collider{}; Vec2 point, normal; float distance{}; };   // where it first touched; out of the collider; from `from`
class Physics : public Module {
 public: std::vector<Hit> atPoint(Vec2, std::uint32_t mask = ~0u) const;                // what is drawn on top comes first
  std::vector<Hit> hits(const Probe&) const;                                            // nearest first, then by collider id
  void hits(std::span<const Probe>, std::vector<Hit>& out) const; };                    // the fast path: the same for many, probe after probe
}
