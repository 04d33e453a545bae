#pragma once

#include "battle/entities/Fighter.h"

namespace DAded {
struct Damage {
    int hurt{}, heal{}, fightBack{};
    EHurtType type{};
};
Damage Process(BaseBattle&, const Blow&, Fighter& attacker, Fighter& target, float addition,
               ESkillCrit);                                                              // the formula
double BonusAgainst(const BaseBattle&, const Fighter& attacker, const Fighter& target);  // of 10,000
double WeaponAddition(const SkillRow&, const AttributeSet& ofWeapon, double damage);     // by SkillCfg.AddType
// For the statistics. Blows of summons are no steps on Bernard's ladder.
void Count(BaseBattle&, const Credit&, const Fighter& target, double damage, double heal, bool isSummon = false);

// A skill touches somebody: the whole road, from "before the hit" to the news of a death. Shots, areas, beams and
// skills without a shot all end up here. The dead feel nothing, and nothing happens in the name of a caster who is
// nobody now.
void Strike(BaseBattle&, const Blow&, Fighter& target, float addition = 0, ESkillCrit = ESkillCrit::Common);
void Hurt(BaseBattle&, const Blow&, Fighter& target, int damage, EHurtType);  // with its number and sound
void GiveBuffs(BaseBattle&, const Blow&, Fighter* struck);            // those of the skill whose conditions hold
void GiveBuffsAfterCast(BaseBattle&, const Blow&, FighterId target);  // to whom the cast itself was meant for
void LeaveArea(BaseBattle&, const Blow&, Fighter& target);            // he is out of reach again
void TellWound(BaseBattle&, Fighter& attacker, Fighter& target, int mostLife, int lifeBefore);  // or a healing
void TellDeath(BaseBattle&, Fighter* killer, Fighter& dead);  // once a life: to both, then to all heroes
}
