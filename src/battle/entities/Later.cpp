#include "battle/scene/BaseBattle.h"

// What the battle still lacks here: each function moves to a file of its own as soon as it does something.
namespace DAded {
// Fighter.h
bool IsFoe(const Fighter&, const Fighter&) { return {}; }
void SetState(BaseBattle&, Fighter&, StateType) {}
bool CanAttack(const Fighter&) { return {}; }
bool CanWalk(const Fighter&) { return {}; }
float PlayClip(Fighter&, std::string_view, float) { return {}; }
void LoopClip(Fighter&, std::string_view, float) {}

// Attributes.h
double Add(BaseBattle&, Fighter&, AttrType, double, bool) { return {}; }
double Set(BaseBattle&, Fighter&, AttrType, double) { return {}; }
double AddValue(BaseBattle&, Fighter&, const KFValue&) { return {}; }
bool TakeHurt(BaseBattle&, Fighter&, int) { return {}; }
int BloodReturn(BaseBattle&, Fighter&, int) { return {}; }
void TickAttributes(BaseBattle&, Fighter&, float) {}
void AddBuff(BaseBattle&, Fighter&, int, const Blow&) {}
void CheckRemove(BaseBattle&, Fighter&, EBuffRemoveType, AttrType, int) {}
void RemoveBuffs(BaseBattle&, Fighter&, const std::function<bool(const Buff&)>&) {}
void TickBuffs(BaseBattle&, Fighter&, float) {}

// EntityManager.h
Body::Body(const std::string& file) : SceneObject(file) {}
EntityManager::EntityManager() {}
Fighter& EntityManager::Create(Group, const std::string&, Vec2) { throw std::logic_error("later"); }
void EntityManager::Release(Fighter&) {}
void EntityManager::ReleaseAll(Group) {}
Fighter* EntityManager::Get(FighterId) const { return {}; }
Fighter* EntityManager::Owner(const eng::Collider&) const { return {}; }
std::span<Fighter* const> EntityManager::All(Group) const { return {}; }
Fighter* EntityManager::Hero() const { return {}; }
Fighter* EntityManager::Wall(ECamp) const { return {}; }
void EntityManager::Start(Fighter&, eng::Task<>) {}
void EntityManager::PlaceBodies() {}
void EntityManager::Sweep() {}
Fighter* CreateMonster(BaseBattle&, int, Vec2, const PowerUp&, int) { return {}; }
Fighter* CreateHero(BaseBattle&, const RoleEntity&, Vec2, ECamp, bool) { return {}; }
Fighter* CreateSummon(BaseBattle&, int, Vec2, const Fighter&) { return {}; }
Fighter* CreateMapEntity(BaseBattle&, int, Vec2) { return {}; }
Fighter* CreateWall(BaseBattle&, Vec2, ECamp) { return {}; }
int MaxHPWith(const BaseBattle&, std::span<const RoleEntity* const>) { return {}; }
void Move(BaseBattle&, Fighter&, float) {}
void Pull(Fighter&, EMoveType, Vec2, std::array<float, 3>) {}
void LetGo(BaseBattle&, Fighter&) {}
void Die(BaseBattle&, Fighter&) {}

// Player.h
void ChangeUpgradeExp(BaseBattle&, int) {}
void SkillSelectionManager::InitSkillPool(BaseBattle&) {}
void SkillSelectionManager::UpdateCorrectionByHeroData(const ZavUroz::HeroData&, int) {}
std::vector<SelectableSkill> SkillSelectionManager::CalSelectableSkills(BaseBattle&, Offer) { return {}; }
void SkillSelectionManager::SelectSkillList(BaseBattle&, int) {}
void SkillSelectionManager::DoSkillList(BaseBattle&, int, bool, bool) {}
void SkillSelectionManager::Greet(BaseBattle&, Fighter&) {}
const eng::OrderedMap<int, int>& SkillSelectionManager::Taken() const {
    static const eng::OrderedMap<int, int> none{};
    return none;
}

}
