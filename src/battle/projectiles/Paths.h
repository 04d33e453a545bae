#pragma once

#include "battle/scene/BaseBattle.h"

namespace DAded {

// The way of something that is thrown: along the straight line at an even speed, and above it, higher in its middle the
// farther it goes. It is there after Seconds().
struct Arc {
    Vec2 from{}, to{};
    float speed{}, height{};  // height: a factor of the throw

    float Length() const { return (to - from).length(); }
    float Seconds() const { return Length() / speed; }
    Vec2 At(float t) const {
        const float length = Length();
        return from + (to - from).unit() * (speed * t) + Vec2{0, height * length * t * (length / speed - t)};
    }
};

// It has landed when its gap in height, once below half of its greatest, grows again.
struct Landing {
    float greatest{}, least{999999};
    bool Has(float gap) {
        greatest = std::max(greatest, gap);
        if (gap > least) return true;
        if (gap < greatest / 2) least = gap;
        return false;
    }
};

inline const Fighter* CasterOf(const BaseBattle& battle, const Shot& shot) { return battle.fighters.Get(shot.blow.by); }
inline float FramesOf(float dt) { return dt * 60; }  // what counts by frames counts sixty a second

// Its goal is where its target is now, or was last.
inline void Follow(const BaseBattle& battle, Shot& shot) {
    const Fighter* target = battle.fighters.Get(shot.target);
    if (target && target->isActive) shot.goal = target->HitPoint();
}
// A beam begins where its volley has sent it, and goes along with him who holds it.
inline void HoldOn(BaseBattle&, Shot& shot) {
    shot.parent = ParentType::whileShotHeld;
    shot.isPulsing = true;
}

// Strikes everybody once, whatever the skill says of its shots.
void StrikeOnce(BaseBattle&, Shot&, Fighter&);
// Out of reach, he loses what he only has inside.
void LetGoOfFoe(BaseBattle&, Shot&, Fighter&);

}
