#include "battle/scene/BaseBattle.h"

// What the battle still lacks here: each function moves to a file of its own as soon as it does something.
namespace DAded {
// BagGrid.h
bool RoleEntity::CanMix() const { return {}; }
std::span<const eng::Int2> RoleEntity::Shape() const { return {}; }
void BagGrid::Build(eng::Int2, eng::Int2, const ZavUroz::IntRows&) {}
BagGrid::Piece& BagGrid::Add(RoleEntity, Place, eng::Int2) { throw std::logic_error("later"); }
BagGrid::Drop BagGrid::Try(Piece&, Place, eng::Int2, Piece*) const { return {}; }
void BagGrid::Do(const Drop&) {}
void BagGrid::Open(eng::Int2, const ZavUroz::SpecialItemCfg*) {}
int BagGrid::OpenLaid() { return {}; }
bool BagGrid::ShiftOpen(eng::Int2) { return {}; }
std::vector<BagGrid::Piece*> BagGrid::In(Place) const { return {}; }
std::vector<BagGrid::Piece*> BagGrid::Around(const Piece&) const { return {}; }
std::vector<BagGrid::Piece*> BagGrid::InLine(const Piece&) const { return {}; }
BagGrid::Piece* BagGrid::At(eng::Int2) const { return {}; }
BagGrid::Cell BagGrid::CellAt(eng::Int2) const { return {}; }
eng::Int2 BagGrid::Size() const { return {}; }

// BattlePrompts.h
BattlePrompts SomebodySimple() { return {}; }

// BagManager.h
void BagManager::StartBag(BaseBattle&, OpenBagMode) {}
void BagManager::EndBag(BaseBattle&) {}
bool BagManager::CanPickUp(const BaseBattle&, const BagGrid::Piece&) const { return {}; }
BagGrid::Drop BagManager::LetGo(BaseBattle&, BagGrid::Piece&, BagGrid::Place, eng::Int2, BagGrid::Piece*) { return {}; }
int BagManager::BuyNeedPrice(const RoleEntity&) const { return {}; }
int BagManager::GetItemPrice(const BaseBattle&) const { return {}; }
bool BagManager::Refresh(BaseBattle&, bool) { return {}; }
void BagManager::Sell(BaseBattle&, BagGrid::Piece&) {}
bool BagManager::OneKeyMix(BaseBattle&) { return {}; }
std::vector<const RoleEntity*> BagManager::GetInBagRoles(const BaseBattle&) const { return {}; }
void XBackpackManager::Init(BaseBattle&) {}
std::vector<BagItem> XBackpackManager::CalRandoms(BaseBattle&, int, bool) { return {}; }
RoleEntity XBackpackManager::MakeRole(const BaseBattle&, const BagItem&) const { return {}; }
void XBackpackManager::UpdateRandomPool(const ZavUroz::HeroData&) {}
void XBackpackManager::UpdateHeroStarWeights(const ZavUroz::IntRows&) {}

}
