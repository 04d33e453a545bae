#include "battle/scene/BaseBattle.h"

// What the battle still lacks here: each function moves to a file of its own as soon as it does something.
namespace DAded {
// Shots.h
void Fly(BaseBattle&, Shot&, float) {}
void OnHit(BaseBattle&, Shot&, Fighter&) {}
eng::Task<> ShootManager::Shoot(BaseBattle&, Cast, std::optional<Vec2>) { co_return; }
int ShootManager::Fire(BaseBattle&, const std::string&, const Blow&, Vec2, Vec2) { return {}; }
Shot* ShootManager::Launch(BaseBattle&, const std::string&, const Blow&, Vec2, Vec2, float, FighterId) { return {}; }
void ShootManager::End(BaseBattle&, Shot&) {}
void ShootManager::EndOf(BaseBattle&, int) {}
void ShootManager::Clear() {}
void ShootManager::FixedStep(BaseBattle&, float) {}
void ShootManager::Frame(BaseBattle&, float) {}
std::span<const Shot> ShootManager::All() const { return {}; }

// EffectManager.h
void EffectManager::Show(const Cue&) {}
void EffectManager::Warn(const Warning&) {}
void EffectManager::ShowEffect(BaseBattle&, int, Vec2, const Blow*) {}
std::span<const Cue> EffectManager::OfThisFrame() const { return {}; }
std::span<const Warning> EffectManager::Warnings(const BaseBattle&) { return {}; }

}
