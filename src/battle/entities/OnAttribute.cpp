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

// A boss gains and loses skills as its life shrinks, each once.
const Listed skillsOfLife{OnAttribute{AttrType::HP, [](BaseBattle& battle, Fighter& fighter, double, double now) {
                                          const double most = fighter.attributes.GetValueF(AttrType::MaxHP);
                                          if (!fighter.IsMonster() || fighter.monster->NewSkill.empty() || most <= 0)
                                              return;
                                          const int before = fighter.lifeLost;
                                          fighter.lifeLost = std::max(before, int((1 - now / most) * 10000));
                                          for (const auto& step : fighter.monster->NewSkill) {
                                              if (step.size() < 2 || before >= step[0] || fighter.lifeLost < step[0])
                                                  continue;
                                              AddSkill(battle, fighter, step[1]);
                                              if (step.size() >= 3) RemoveSkill(battle, fighter, step[2]);
                                          }
                                      }}};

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
