#include "battle/scene/BaseBattle.h"

// What the battle still lacks here: each function moves to a file of its own as soon as it does something.
namespace DAded {
// Skill.h
eng::Task<> PrepareAndShoot(BaseBattle&, Cast) { co_return; }
void Settle(BaseBattle&, const Blow&, Fighter&, float, ESkillCrit) {}
Skill* AddSkill(BaseBattle&, Fighter&, int, ESkillSourceType, bool) { return {}; }
void RemoveSkill(BaseBattle&, Fighter&, int) {}
Skill* FindSkill(Fighter&, int) { return {}; }
float GetAttRange(const Fighter&, const SkillRow&) { return {}; }
void ProcessSkill(BaseBattle&, Fighter&) {}
eng::Task<> DoSkill(BaseBattle&, Cast) { co_return; }
eng::Task<> Prepare(BaseBattle&, Cast) { co_return; }
void OnDoNextSkill(BaseBattle&, const Blow&, int, FighterId, std::span<const Vec2>) {}
const SkillRow* SkillTable::Row(int, bool) { return {}; }
void SkillTable::UpdateSkillModify(const ZavUroz::SkillListCfg&, int, bool) {}

// Conditions.h
bool Tell(BaseBattle&, Fighter&, const Happening&) { return {}; }
void TellHeroes(BaseBattle&, Happening, bool) {}
bool CheckCondition(BaseBattle&, const SkillRow&, int, const Happening&) { return {}; }
const ZavUroz::Ints* CheckSpecialSkill(BaseBattle&, Fighter&, const Happening&) { return {}; }
bool Chance(double) { return {}; }

// Damage.h
Damage Process(BaseBattle&, const Blow&, Fighter&, Fighter&, float, ESkillCrit) { return {}; }
void Count(BaseBattle&, const Credit&, const Fighter&, double, double) {}
void Strike(BaseBattle&, const Blow&, Fighter&, float, ESkillCrit) {}
void LeaveArea(BaseBattle&, const Blow&, Fighter&) {}
void TellDeath(BaseBattle&, Fighter*, Fighter&) {}

// Targets.h
void TargetFactory::UpdateTargetSource(BaseBattle&) {}
void TargetFactory::GetAttackTargets(BaseBattle&, const Cast&, FighterIds&, bool) {}
void TargetFactory::SelectTargets(BaseBattle&, const Blow&, const From&, FighterIds&) {}
void TargetFactory::SelectRangTargets(BaseBattle&, Vec2, float, FighterIds&) {}
void TargetFactory::GetTarget(BaseBattle&, const Blow&, FighterId, FighterIds&) {}
void TargetFactory::GetPositions(BaseBattle&, const Blow&, int, int, std::vector<Vec2>&) {}

}
