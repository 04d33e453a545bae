#pragma once

#include "engine/fields.h"

namespace ZavUroz {

// Everything about a fighter that is a number. A state such as Frozen is one too: not 0 while it lasts. Shares are of
// 10,000. Their ranges, and what they are before anybody sets them, stand in the table Attribute.
enum class AttrType {
    DmgInc = 1,
    HP,
    MaxHP,
    AtkSpeed,
    InherSkills,
    Shield,
    Speed,
    Dodge,
    CritRate,
    CritDmg,
    DisDmg,
    MeetDmg,
    EleDmg,
    MechDmg,
    GRadius,
    Accrual,
    BasicAtk,
    CanAtk,
    DisEquipRate,
    MeetEquipRate,
    EleEquipRate,
    MechEquipRate,
    PassiveEquipDmg,
    SupplyBoxRate,
    MagicCrystalOneHitKillRate,
    CureDropRate,
    UpLevelHeal,
    OneHitKillRate,
    BloodSuckRate,
    BloodSuckHealRate,
    RecoverValue,  // share of MaxHP that comes back each second
    LuckyValue,
    ExpGain,
    BossDamage,
    Burning,
    Bleeding,
    Frozen,
    SlowDown,
    Repel,
    RepelResist,
    WeaponDmgInc,
    HealAdd,
    Petrochemical,
    MovementPattern,
    ShieldHP,    // lost before HP
    ShieldNumb,  // hits that do nothing
    CobwebBinding,
    SkillRangeAdd,
    FrozenResist,
    SkillDmgInc,
    FightBack,
    SlowDownRate,
    ShieldIncRate,
    SeckillResist,
    SlowDownRateCount,
    Dizziness,
    DizzinessResist,
    SlowDownResist,

    AdsorbResistances = 99,
    Unbeatable,
    MapPick,
    SpeBulletNum,
    DropSilverCoinRate,
    PlayerSize,
    FightShopDiscount,
    DoubleProtein,
    PillCureAdd,
    FreeShop,
    UpRewardQuality,
    CanNotAttack,
    DeathDropDoubleProtein,
    ProteinBoxProbability,
    SummonAtkSpeedPerAtkSpeed,
    BulletCatapultCount,
    CatapultDmgInc,
    PenetrasionDmgInc,
    BuffDurationAdd,
    BuffHurtAdd,
    InjuredHurtRate,
    AttrRetainRate,
    FreeShopWave,
    SellExtraProtein,
    FixedInterest,  // coins at the end of each wave
    BulletPenetrasionCount,
    CellRate,
    FreeSelectSkill,
    BagItemCount,
    SelectSkillCount,
    SelectSkillAll,
    MaxSheildHP,  // the wall's most ShieldHP, as a share of MaxHP
    ShapeShift,
    ExtraGrid,
    Quality4Rate,
    EnemyDeadGetCoin,
    NormalMonsterDamage,
    DmgByPlayerLV,
    Quality2Add,
    Quality3Add,
    Conceal,
    EnemyBurningHurtAdd,
    Poisoning,
    EnemyPoisoningHurtAdd,
    Paralysis,
    GhostNight,
    FightShopNoGrid,
    UnlockAllGrid,
    AutoGetGrid,
    FightStartItem,
    AutoDeletePlant,

    RandomAttr = 999,  // in a buff: any one that is shown
    BurningAdd = 1035,
    FightShopPlantDiscount = 1105,
    BurningResistance = 2035,
    FightShopRefreshDiscount = 2105,
    BuffResistance = 2118,
    PoisoningResistance = 2141,
};
NAMES(AttrType, DmgInc, HP, MaxHP, AtkSpeed, InherSkills, Shield, Speed, Dodge, CritRate, CritDmg, DisDmg, MeetDmg,
      EleDmg, MechDmg, GRadius, Accrual, BasicAtk, CanAtk, DisEquipRate, MeetEquipRate, EleEquipRate, MechEquipRate,
      PassiveEquipDmg, SupplyBoxRate, MagicCrystalOneHitKillRate, CureDropRate, UpLevelHeal, OneHitKillRate,
      BloodSuckRate, BloodSuckHealRate, RecoverValue, LuckyValue, ExpGain, BossDamage, Burning, Bleeding, Frozen,
      SlowDown, Repel, RepelResist, WeaponDmgInc, HealAdd, Petrochemical, MovementPattern, ShieldHP, ShieldNumb,
      CobwebBinding, SkillRangeAdd, FrozenResist, SkillDmgInc, FightBack, SlowDownRate, ShieldIncRate, SeckillResist,
      SlowDownRateCount, Dizziness, DizzinessResist, SlowDownResist, AdsorbResistances, Unbeatable, MapPick,
      SpeBulletNum, DropSilverCoinRate, PlayerSize, FightShopDiscount, DoubleProtein, PillCureAdd, FreeShop,
      UpRewardQuality, CanNotAttack, DeathDropDoubleProtein, ProteinBoxProbability, SummonAtkSpeedPerAtkSpeed,
      BulletCatapultCount, CatapultDmgInc, PenetrasionDmgInc, BuffDurationAdd, BuffHurtAdd, InjuredHurtRate,
      AttrRetainRate, FreeShopWave, SellExtraProtein, FixedInterest, BulletPenetrasionCount, CellRate, FreeSelectSkill,
      BagItemCount, SelectSkillCount, SelectSkillAll, MaxSheildHP, ShapeShift, ExtraGrid, Quality4Rate,
      EnemyDeadGetCoin, NormalMonsterDamage, DmgByPlayerLV, Quality2Add, Quality3Add, Conceal, EnemyBurningHurtAdd,
      Poisoning, EnemyPoisoningHurtAdd, Paralysis, GhostNight, FightShopNoGrid, UnlockAllGrid, AutoGetGrid,
      FightStartItem, AutoDeletePlant, RandomAttr, BurningAdd, FightShopPlantDiscount, BurningResistance,
      FightShopRefreshDiscount, BuffResistance, PoisoningResistance)

// How the value of a parameter is meant.
enum class AttrParamFlag {
    Percent,  // share of the base value
    Value,
    HelpValue,
    CurPercent,  // share of the current value
    SetValue,    // takes the place of the current value
};

// What a card, a buff or a technology does to an attribute. Tables write it as [attribute, flag, value].
struct KFValue {
    AttrType key{};
    AttrParamFlag flag{AttrParamFlag::Value};
    double value{};
};
}
