#include "battle/scene/BaseBattle.h"

// What the battle still lacks here: each function moves to a file of its own as soon as it does something.
namespace DAded {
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

}
