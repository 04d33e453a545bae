#pragma once

#include "meta/tables/Cells.h"

// What lies on the backpack grid and in the shop of a battle.
namespace ZavUroz {

// How a hero looks and fights at each star on the grid. Lists begin with the first star.
struct HeroFightCfg {
    int ID{};
    Texts HeroStarIcon;
    Texts HeroStarModel;  // object files
    Texts HeroStarSkin;
    Texts CombatModelScale;  // decimal numbers
    Texts InfoModelScale;    // decimal numbers, in his window
    IntRows HeroStarAtk;     // [AttributeCfg, rate of 10000]
    Ints BuyPrice;
    Ints RecoveryPrice;
};
FIELDS(HeroFightCfg, ID, HeroStarIcon, HeroStarModel, HeroStarSkin, CombatModelScale, InfoModelScale, HeroStarAtk,
       BuyPrice, RecoveryPrice)

// A thing on the grid that is no hero: a cell, a purse, a gem.
struct SpecialItemCfg {
    int ID{};
    std::string NameKey;  // text key
    std::string DescKey;  // text key
    std::string Icon;
    int Quality{};       // star it begins with
    int SynthesizeId{};  // what two of them become; 0: nothing
    int ItemSize{};      // shape on the grid
    Ints Type;           // kind and its parameters; 6, attribute, flag, value
    int Unlock{};        // chapter
    int RandomWave{};    // first wave that offers it, from 1
    int BuyPrice{};
    int RecoveryPrice{};
};
FIELDS(SpecialItemCfg, ID, NameKey, DescKey, Icon, Quality, SynthesizeId, ItemSize, Type, Unlock, RandomWave, BuyPrice,
       RecoveryPrice)

// A weapon or tool of the battle's shop.
struct XEquipCfg {
    int ID{};
    std::string NameKey;   // text key
    std::string TipsKey;   // text key
    std::string AwakeKey;  // text key
    Texts LinkIds;
    std::string Icon;
    int Body_part{};
    int Quality{};
    int DamageType{};
    int Type{};
    IntRows Attribute;  // [attribute, flag, value]
    Ints Skill;         // SkillCfg
    Ints Special;       // 1, coins; 2, chance of a critical hit, its factor
    Ints BuyPrice;
    int SoldPrice{};
    int MaxNum{};
    int Probability{};
    int Unlock{};
    int WeaponUnlock{};
    int UnlockShow{};
    int RandomWave{};
};
FIELDS(XEquipCfg, ID, NameKey, TipsKey, AwakeKey, LinkIds, Icon, Body_part, Quality, DamageType, Type, Attribute, Skill,
       Special, BuyPrice, SoldPrice, MaxNum, Probability, Unlock, WeaponUnlock, UnlockShow, RandomWave)

// Two equal weapons become a better one.
struct XEquipSynthesisCfg {
    int ID{};
    int TargetID{};    // XEquipCfg
    int MainCostID{};  // XEquipCfg
    IntRows CostID;    // [XEquipCfg, count]
};
FIELDS(XEquipSynthesisCfg, ID, TargetID, MainCostID, CostID)

// The picture of a weapon.
struct WeaponCfg {
    int ID{};
    std::string Name;
    int WeaponType{};
    std::string Icon;
    std::string WeaponModel;
    int MoveTime{};
    int DelayTime{};
    int BackTime{};
    float AttackPosRate{};
};
FIELDS(WeaponCfg, ID, Name, WeaponType, Icon, WeaponModel, MoveTime, DelayTime, BackTime, AttackPosRate)
}
