#pragma once

#include "engine/draw/draw.h"
#include "engine/scene/scene.h"

namespace DAded {
class BaseBattle;

// On a thing of the map that is no fighter: shots wear it down until it bursts. Beams and what does no harm only light
// it up.
class CollisionBody : public eng::Behaviour {
public:
    float HP{10};
    int HitEffect{}, LaserEffect{}, DeathEffect{};  // EffectCfg: under a shot, under a beam, at its end
    float FinalExplodeFactor{2};                    // how much larger than usual the last one is
    bool DamageFlicker{};
    int FlickerDuration{6};  // frames; each colour that often
    eng::Colour DamageColor{1, .5f, .4f};

    void Struck(BaseBattle&, eng::Vec2 at, float damage, bool isBeam = false);
    void onStart() override;
    void onMotion(float dt) override;

private:
    float flickers_{};  // frames still to come
    eng::Colour own_{};
};
}
