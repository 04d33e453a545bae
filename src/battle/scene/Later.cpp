#include "battle/scene/BaseBattle.h"

// What the battle still lacks here: each function moves to a file of its own as soon as it does something.
namespace DAded {
// WaveSystem.h
int Wave::Seconds() const { return {}; }
void WaveSystem::Load(int, const ZavUroz::Ints&) {}
void WaveSystem::Start(BaseBattle&, int) {}
void WaveSystem::Frame(BaseBattle&, float) {}
bool WaveSystem::IsEnd() const { return {}; }

// BaseBattle.h
void MapSystem::OnLoading(BaseBattle&) {}
std::vector<Vec2> MapSystem::GenFloors(int, ECamp, bool) { return {}; }
Vec2 MapSystem::GetMonsterPoint() { return {}; }
Vec2 MapSystem::WallPoint(ECamp) const { return {}; }
Vec2 MapSystem::BossPoint() const { return {}; }
std::vector<Vec2> MapSystem::Marker(int, ECamp) const { return {}; }
Vec2 MapSystem::CheckIsInMap(Vec2) const { return {}; }
std::optional<Vec2> MapSystem::IsOnScreen(Vec2, float) const { return {}; }
std::optional<Vec2> MapSystem::IsOnLaser(Vec2, float, ECamp) const { return {}; }
eng::Task<> BaseBattle::Load() { co_return; }
void BaseBattle::Begin() {}
void BaseBattle::FixedStep(float) {}
void BaseBattle::Frame(float) {}
void BaseBattle::Leave() {}
int BaseBattle::TimeLeft() const { return {}; }
PowerUp BaseBattle::GetBattlePowerUp() const { return {}; }
const ZavUroz::IntRows& BaseBattle::GetHeroTypeWeigh() const {
    static const ZavUroz::IntRows none{};
    return none;
}
const ZavUroz::IntRows& BaseBattle::GetHeroStarWeight() const {
    static const ZavUroz::IntRows none{};
    return none;
}
int BaseBattle::CheckHeroNumWithStart(int, int, bool) const { return {}; }
void BaseBattle::OnWaveWon() {}
void BaseBattle::OnKilled(Fighter&) {}
eng::Task<> BaseBattle::Play() { co_return; }
eng::Task<> BaseBattle::Backpack(OpenBagMode) { co_return; }
void BaseBattle::PlaceHeroes() {}
void BaseBattle::BeginWave() {}
eng::Task<> BaseBattle::Fight(std::function<bool()>) { co_return; }
bool BaseBattle::HasFallen(ECamp) const { return {}; }
eng::Task<bool> BaseBattle::Relive() { co_return {}; }
eng::Task<> BaseBattle::EndWave() { co_return; }
eng::Task<> BaseBattle::Settle(EBattleState) { co_return; }
BaseBattle* BattleManager::CreateBattle(CombatType, int) { return {}; }
BaseBattle* BattleManager::Battle() const { return {}; }
void BattleManager::Update(float) {}
void BattleManager::FixedUpdate(float) {}
void BattleManager::ExitScene(Tessel::BaseScene*) {}

}
