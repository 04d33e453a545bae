#pragma once

#include "battle/skills/Skill.h"

#include <cmath>

namespace DAded {
// What can happen in a battle that a passive skill may answer. The numbers stand in the table SkillCondition.
enum class ConditionType {
    Dead = 1,
    Relive,
    Dodge,
    Crit,
    PickUpDrop,
    SuckBlood,
    StartBattle,
    PlayerLvUp,
    BulletMiss,
    PickSupplyTank,
    BeforePlayerAttackSettlement,
    AttackerHPLow,
    BeAttackerHPLow,
    MonsterSpawn,
    PlayerIdle,
    WaveStart,
    PlayerMove,
    PlayerRunway,
    ShopBuy,
    OnAddSkillSelf,
    WhenHitEnemy,
    StandTenSec,
    CritKill,
    PlayerBeHit,
    WaveEnd,
    KillMonsterNum,
    MoveDistance,
    WeaponDamage,
    ShopRefresh,
    AddProtein100,
    ConsumeProtein100,
    SellWeapon,
    GetQualityItem,
    AttackCount,
    ComboCount,
    DeathBlow,
    WallAddHPAtk,
    WallAddShieldAtk,
    SkillTargetHPValueRate,
    MonsterCreateEndByTime,
    WallBeAttackCount,
    WallDistanceLessThan,
    AttackerHPHig = 44,
    BeAttackerHPHig,
    MonsterStartMove,
    LaserHitMainTarget,
    PoisoningReach,
    ComparePoisoningAndBurning,
    WhenHitEnemyByIrrlicht,
    EnemyDiedByPoisoningOrBurning,
    CheckIrrlichtFromNumToNum,
    FirstBeHit,
    MonsterDead,
    WallDistanceLessEqual = 1000,
    WallDistanceMore
};

enum class ConditionSort { Chance = 1, State, Event };  // SkillConditionCfg.Type

// It has happened, and to whom. The two numbers are those that conditions compare; without any no limit is reached.
struct Happening {
    ConditionType type{};
    Fighter *attacker{}, *target{};
    double now{NAN}, before{NAN};
    std::span<const FighterId> targets{};  // of SkillTargetHPValueRate
};

// Passive skills answer at once: their buffs count in the very blow that called them. What they cast begins a frame
// later.
bool Tell(BaseBattle&, Fighter& listener, const Happening&);    // true: one of his skills has answered
void TellHeroes(BaseBattle&, Happening, bool wallToo = false);  // without an attacker each one is his own
void TriggerAtOnce(BaseBattle&, Fighter&, const Skill&);        // what already holds for a new passive skill
bool CheckCondition(BaseBattle&, const SkillRow&, int condition, const Happening&);  // one row of SkillCondition
const Ints* CheckSpecialSkill(BaseBattle&, Fighter&,
                              const Happening&);           // AttrDamage of a mark, for the formula
bool IsHaveMissCondition(const SkillCfg&, int condition);  // among its own, or in the row of its first buff
bool Chance(double ofTenThousand);
struct Counts {    // what a battle counts for its conditions
    int skills{};  // so many have been given an instance
    int killsOfWave{}, wallHits{}, coinsGained{}, coinsSpent{};
    double wisps{};           // whoever's they are, as told last
    int depth{}, releases{};  // answers inside answers; heroes who cast just now
};
}
