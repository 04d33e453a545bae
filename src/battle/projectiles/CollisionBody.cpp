#include "battle/projectiles/CollisionBody.h"

#include "battle/scene/BaseBattle.h"

namespace DAded {
BEHAVIOUR(CollisionBody, HP, HitEffect, LaserEffect, DeathEffect, FinalExplodeFactor, DamageFlicker, FlickerDuration,
          DamageColor)

void CollisionBody::Struck(BaseBattle& battle, Vec2 at, float damage, bool isBeam) {
    if (HP <= 0) return;
    if (const int effect = isBeam ? LaserEffect : HitEffect) battle.effects.ShowEffect(battle, effect, at);
    if (DamageFlicker) flickers_ = float(2 * FlickerDuration);
    if (isBeam || (HP -= damage) > 0) return;
    if (DeathEffect)
        battle.effects.Show(
            {.kind = Cue::Effect, .id = DeathEffect, .at = object->worldAt().xy(), .size = FinalExplodeFactor});
    object->destroy();
}

void CollisionBody::onStart() {
    if (const auto* sprite = object->get<eng::Sprite>()) own_ = sprite->colour;
}

void CollisionBody::onMotion(float dt) {
    if (flickers_ <= 0) return;
    flickers_ = std::max(flickers_ - dt * 60, 0.f);
    if (auto* sprite = object->get<eng::Sprite>())
        sprite->colour = flickers_ > 0 && int(flickers_) % 2 ? DamageColor : own_;
}

}
