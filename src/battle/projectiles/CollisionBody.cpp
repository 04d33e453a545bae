#include "battle/projectiles/CollisionBody.h"

#include "battle/scene/BaseBattle.h"

namespace DAded {
BEHAVIOUR(CollisionBody, HP, HitEffect, DeathEffect, FinalExplodeFactor, DamageFlicker, FlickerDuration, DamageColor)

void CollisionBody::Struck(BaseBattle& battle, Vec2 at, float damage) {
    if (HP <= 0) return;
    if (HitEffect) battle.effects.ShowEffect(battle, HitEffect, at);
    if (DamageFlicker) flickers_ = float(2 * FlickerDuration);
    HP -= damage;
    if (HP > 0) return;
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
