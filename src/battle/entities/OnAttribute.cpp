#include "battle/scene/BaseBattle.h"

#include <cmath>

// What follows the change of one attribute. Looks need nothing here: the screen reads the values.
namespace DAded {

namespace {
// The last one to go sets him free: SetState knows whether something else still holds him.
void HoldOrFree(BaseBattle& battle, Fighter& fighter, double before, double now) {
    const bool wasHeld = before >= 1, isHeld = now >= 1;
    if (!fighter.IsMonster() || fighter.state == StateType::Prepare || wasHeld == isHeld) return;
    SetState(battle, fighter, isHeld ? StateType::Idle : StateType::Move);
}
const Listed frozen{OnAttribute{AttrType::Frozen, HoldOrFree}};
const Listed petrified{OnAttribute{AttrType::Petrochemical, HoldOrFree}};
const Listed stunned{OnAttribute{AttrType::Dizziness, HoldOrFree}};

const Listed reach{OnAttribute{AttrType::SkillRangeAdd, [](BaseBattle&, Fighter& fighter, double, double) {
                                   if (fighter.IsMonster()) UpdateArriveDistance(fighter);
                               }}};

const Listed poison{
    OnAttribute{AttrType::Poisoning, [](BaseBattle& battle, Fighter& fighter, double, double now) {
                    if (!fighter.IsMonster()) return;
                    Tell(battle, fighter, {ConditionType::PoisoningReach, &fighter, &fighter, std::trunc(now)});
                    TellHeroes(battle, {ConditionType::PoisoningReach, {}, &fighter, std::trunc(now)});
                }}};
}

}
