#pragma once

#include "engine/draw/draw.h"
#include "framework/Names.h"

namespace Tessel {

// How long an effect plays, in seconds, so that its player knows when to take it back. −1: it has no end, or there is
// nothing to play. Clips count as their sum less 0.1 s.
float GetDuration(const eng::Particles&, bool allowLoop = false);
float GetDuration(const eng::Object&, bool includeChildren = true, bool includeInactive = false,
                  bool allowLoop = false);

// Only the ends of a tree get the layer: what has children keeps its own.
void SetObjectLayer(eng::Object&, std::string_view layerName);
void SetSpriteLayer(eng::Object&, std::string_view layerName, int sortOrder);

void ClearChildren(eng::Object&, bool saveInactiveChild = false);  // yes: hidden ones stay

eng::Vec2 RandomPointInCircle(eng::Vec2 origin, float radius);  // on the circle, in any direction
// Out of sight, beyond a corner of the screen: at most so many pixels to its side, and above or below it.
eng::Vec3 RandomPointInRectangle(float width, float height);
inline eng::Vec2 Get2DVectical(eng::Vec2 v, bool isNormalized) {
    return isNormalized ? eng::Vec2{-v.y, v.x}.unit() : eng::Vec2{-v.y, v.x};
}

}
