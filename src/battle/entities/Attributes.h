#pragma once

#include "battle/entities/Fighter.h"

#include <functional>

namespace DAded {
// All changes of attributes in a battle go through these two: resistances, the bonus of healing and caps count, and
// then all who must know hear of it at once. Both give what has really changed; 0: he resists.
double Add(BaseBattle&, Fighter&, AttrType, double amount, bool takesBack = false);
double Set(BaseBattle&, Fighter&, AttrType, double value);
double AddValue(BaseBattle&, Fighter&, const KFValue&);
void TakeHurt(BaseBattle&, Fighter&, int damage);      // first the shield, then his life
int MissingLife(const Fighter&);                       // whole points
int BloodReturn(BaseBattle&, Fighter&, int most);      // heals up to so much
void TickAttributes(BaseBattle&, Fighter&, float dt);  // what comes back each second

// What follows the change of one attribute: a freeze stops a monster, a sheep is no monster for a while.
struct OnAttribute {  // Listed
    AttrType type{};
    void (*run)(BaseBattle&, Fighter&, double before, double now){};
};

enum class EBuffRemoveType {  // XBuffCfg.RemoveTime: the one thing that ends it
    LeavArea = 1,
    TimeOver,
    AfterAttack,
    Move,
    Idle,
    ShopBuy,
    WaveEnd,
    ChangeTarget,
    AfterHit,
    AttributeChange,
    MonsterExitState
};
void AddBuff(BaseBattle&, Fighter& on, int buff, const Blow& from);
void CheckRemove(BaseBattle&, Fighter&, EBuffRemoveType, AttrType = {}, int value = 0);  // this has happened to him
void RemoveBuffs(BaseBattle&, Fighter&, const std::function<bool(const Buff&)>& which);
void TickBuffs(BaseBattle&, Fighter&, float dt);
}
