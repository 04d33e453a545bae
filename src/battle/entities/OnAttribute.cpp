#include "battle/scene/BaseBattle.h"

#include <cmath>

// What follows the change of one attribute. Looks need nothing here: the screen reads the values.
namespace DAded {
namespace {
// The last one to go sets him free: SetState knows whether something else still holds him.
void HoldOrFree(BaseBattle& battle, Fighter& fighter, double before, double now) {
    const bool wasHeld = before >= 1, isHeld = now >= 1;
    if (!fighter.IsMonster() || fighter.state == StateType::Prepare || wasHeld == isHeld) return;
    if (!isHeld && fighter.state == StateType::Hit) return;  // who is being pushed back goes on where he lands
    SetState(battle, fighter, isHeld ? StateType::Idle : StateType::Move);
}

// A boss gains and loses skills as its life shrinks, each once. What the guest of two gardens can do, his moods say.
void ChangeSkills(BaseBattle& battle, Fighter& fighter, double, double life) {
    const double most = fighter.attributes.GetValueF(AttrType::MaxHP);
    const bool isGuest = fighter.type == EntityType::Boss && battle.BattleData.BattleType == CombatType::PPVE;
    if (!fighter.IsMonster() || fighter.monster->NewSkill.empty() || most <= 0 || isGuest) return;
    const int before = fighter.lifeLost;
    fighter.lifeLost = std::max(before, int((most - life) * 10000 / most));
    for (const auto& step : fighter.monster->NewSkill) {
        if (step.size() < 2 || before >= step[0] || fighter.lifeLost < step[0]) continue;
        AddSkill(battle, fighter, step[1]);
        if (step.size() >= 3) RemoveSkill(battle, fighter, step[2]);
    }
}

void ReachFurther(BaseBattle&, Fighter& fighter, double, double) {
    if (fighter.IsMonster()) UpdateArriveDistance(fighter);
}

void TellPoison(BaseBattle& battle, Fighter& fighter, double, double now) {
    if (!fighter.IsMonster()) return;
    Tell(battle, fighter, {ConditionType::PoisoningReach, &fighter, &fighter, std::trunc(now)});
    TellHeroes(battle, {ConditionType::PoisoningReach, {}, &fighter, std::trunc(now)});
}

const Listed frozen{OnAttribute{AttrType::Frozen, HoldOrFree}};
const Listed petrified{OnAttribute{AttrType::Petrochemical, HoldOrFree}};
const Listed stunned{OnAttribute{AttrType::Dizziness, HoldOrFree}};
const Listed wounded{OnAttribute{AttrType::HP, ChangeSkills}};
const Listed reaching{OnAttribute{AttrType::SkillRangeAdd, ReachFurther}};
const Listed poisoned{OnAttribute{AttrType::Poisoning, TellPoison}};
}

}
