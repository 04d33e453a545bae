#pragma once

#include "meta/tables/Cells.h"

// What fighters do: skills, the cards that grant them, buffs, attributes and effects.
namespace ZavUroz {

// One skill of a hero, monster or summon. Cards change its columns by name.
struct SkillCfg {
    int ID{};
    IntRows ComboSklls{};  // [SkillConditionCfg, SkillCfg]
    int DelayShotTime{};   // ms
    int ChargeTime{};      // ms
    int SkillLookType{};
    int InitCD{};       // ms before the first cast; 0: SkillCD
    int SkillCD{};      // ms
    int AutoRelease{};  // 0: only released by an event
    std::string SkillAnim{};
    int AnimCount{1};   // 0: his figure shows nothing of it
    IntRows AddType{};  // [attribute, factor]
    Ints AttrDamage{};  // attribute, mode, amount
    Ints SkyType{};
    int ReleaseEffType{};    // chance to shake the wall, of 10,000
    int SkillActionType{};   // 1 active, 2 passive
    Ints Condition{};        // SkillConditionCfg
    int SkillType{};         // ESkillType
    Floats TypeParams{};     // parameters of the kind
    int SkillPosition{};     // 0 caster, 1 target, 2 where the last skill struck, above 100: MapSystem::Marker
    int HurtType{};          // how its shots hit
    float AttRange{};        // world units
    int TargetType{};        // EAttackTargetType; 4 the wall, 5 heroes
    Ints FilterCondition{};  // selection rule, number of targets
    Ints ExcludeType{};      // XMonsterCfg.SpecialType never chosen
    int AddTarget{};
    int SkillOrder{};         // lowest first
    IntRows Buff{};           // [condition..., buff]
    Ints NextId{};            // SkillConditionCfg, SkillCfg that follows
    Texts BulletConfig{};     // bullet groups
    int WarningEffect{};      // EffectCfg
    Ints SkillEffect{};       // EffectCfg
    Floats WarningRadius{};   // width, height
    int ArmsSkill{};          // 1: released even when its owner cannot attack
    Texts StartEffect{};      // EffectCfg
    Texts ReleaseEffect{};    // EffectCfg, node
    std::string HitEffect{};  // EffectCfg
    // Of the cast, where M_Ear and M_Dr are gestures of great guests, and of each hit
    std::string SoundAttID{};
    std::string SoundID{};
    Ints HitAction{};  // 1 pushed back, 2 thrown up
    int IsDestroy{};   // 1: a thing of the map goes after its cast
};
FIELDS(SkillCfg, ID, ComboSklls, DelayShotTime, ChargeTime, SkillLookType, InitCD, SkillCD, AutoRelease, SkillAnim,
       AnimCount, AddType, AttrDamage, SkyType, ReleaseEffType, SkillActionType, Condition, SkillType, TypeParams,
       SkillPosition, HurtType, AttRange, TargetType, FilterCondition, ExcludeType, AddTarget, SkillOrder, Buff, NextId,
       BulletConfig, WarningEffect, SkillEffect, WarningRadius, ArmsSkill, StartEffect, ReleaseEffect, HitEffect,
       SoundAttID, SoundID, HitAction, IsDestroy)

// What a card does: the first number of each group in SkillListCfg.SkillEffectType.
enum class CardKind {
    ChangeAttrNow = 0,  // only for those who stand there already
    ModifySkill,
    ChangeAttr,
    ChangeHeroStarWeight,
    EarnSliver,
    AddsSkill
};

// Whom it is meant for: the second number there.
enum class CardAim {
    AllHeros = 1,
    AllMonsters,
    Player,
    CampType,
    HeroStar,
    HeroType,
    CampAroundHero,
    Wall,
    SizeAndCamp,
    CampColumnAndRowHero
};

// A skill card: chosen at a level-up, or granted by a hero, fruit or technology.
struct SkillListCfg {
    int ID{};
    int PrerequisiteSkill{};  // SkillListCfg that must be owned first
    int SkillType{};          // ESkillListType
    int SkillQuality{};
    Texts SkillStar;              // star, most stars, style, background
    std::string SkillName;        // text key
    std::string SkillText;        // text key, "{0}" and "{1}" filled; empty: it says what it adds
    std::string SkillBattleText;  // text key
    int SkillTextPara{};          // of 10,000
    std::string SkillIcon;
    std::string HeadIcon;
    Ints SkillEffect;              // SkillCfg; the first one is the card's own
    IntRows SkillEffectType;       // [CardKind, CardAim, parameters...]
    TextRows SkillEffectPara;      // [column of SkillCfg, 1 or 2]
    std::string SkillEffectPara2;  // new values, parted by "#"
    IntRows AttributePara;         // [attribute, flag, value], or what the kind needs
    int SkillWeigh{};              // weight in the draw
    int NumLimit{};                // how often it can be taken, 0: always
    int Unlock{};
};
FIELDS(SkillListCfg, ID, PrerequisiteSkill, SkillType, SkillQuality, SkillStar, SkillName, SkillText, SkillBattleText,
       SkillTextPara, SkillIcon, HeadIcon, SkillEffect, SkillEffectType, SkillEffectPara, SkillEffectPara2,
       AttributePara, SkillWeigh, NumLimit, Unlock)

// What must hold for a skill, a buff or a combination to happen.
struct SkillConditionCfg {
    int ID{};
    int Type{};       // 1 chance, 2 state, 3 event
    int Condition{};  // attribute or event
    int Target{};     // 0 nobody, 1 the struck one, 2 the striker
    Ints Params{};    // thresholds; chances of 10,000
};
FIELDS(SkillConditionCfg, ID, Type, Condition, Target, Params)

// A buff or a burden that a fighter carries for a while.
struct XBuffCfg {
    int ID{};
    std::string DesKey{};    // text key
    int Rate{};              // chance to land on a boss, of 10,000
    int BuffType{};          // 2: a burden
    int StatusType{};        // 1 poison, 2 fire, 3 corrosion
    int Interval{};          // ms between applications
    int ApplyTimes{};        // 0: unlimited
    int RemoveTime{};        // EBuffRemoveType
    Ints RemoveTimeParam{};  // [attribute, operator, value] or a count
    int DeathRemove{};       // 1: goes when its bearer dies
    int LifeTime{};          // ms; -1: endless
    int EffectType{};
    IntRows EffectParam{};  // [attribute, flag, value]
    Ints HelpParam{};       // attribute, flag, value
    int GroupID{};
    int OverlayType{};    // 1 only one, 2 side by side, 3 the new one
    int OverlayNum{};     // most side by side
    int DisEffType{};     // 1: who cannot attack sleeps
    int DisplayEffect{};  // EffectCfg
};
FIELDS(XBuffCfg, ID, DesKey, Rate, BuffType, StatusType, Interval, ApplyTimes, RemoveTime, RemoveTimeParam, DeathRemove,
       LifeTime, EffectType, EffectParam, HelpParam, GroupID, OverlayType, OverlayNum, DisEffType, DisplayEffect)

// Something that is only seen: a flash, a cloud, a warning on the ground.
struct EffectCfg {
    int ID{};
    std::string Path;  // object file
    int Type{};        // 1 point, 2 several points, 3 follows, 5 lightning
    int IsLoop{};      // 1: stays until stopped
    int IsCommon{};
};
FIELDS(EffectCfg, ID, Path, Type, IsLoop, IsCommon)

// A number that fighters have, such as attack or hit points.
struct AttributeCfg {
    int ID{};
    std::string Key;
    int EffectId{};     // EffectCfg shown while the value is not 0
    int Flag{};         // 0 a share, of 10,000; 1 a number
    int IfShow{};       // 1: listed in details, and can be drawn at random
    Ints range;         // least, most
    int DefaultNumb{};  // value before anybody sets it
    std::string Icon;
    std::string Text;  // text key
    std::string Des;   // text key
    int Sort{};
};
FIELDS(AttributeCfg, ID, Key, EffectId, Flag, IfShow, range, DefaultNumb, Icon, Text, Des, Sort)
}
