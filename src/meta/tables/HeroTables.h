#pragma once

#include "meta/common/Records.h"
#include "meta/tables/Cells.h"

// Heroes of the roster and what they grow by.
namespace ZavUroz {

// Enough heroes of one form, grown enough, have a great skill together.
struct HeroBond {
    int Heroes{}, Star{};  // so many, with at least so many stars
    int Card{};            // SkillListCfg
    bool IsInUse{};
};
FIELDS(HeroBond, Heroes, Star, Card, IsInUse)

// A hero at one quality and one number of stars. Composing moves a hero to another row.
struct HeroCfg {
    int ID{};
    std::string HeroName;  // text key
    std::string HeroDes;   // text key
    std::string HeroIcon;
    int HeroType{};         // one of each may be carried
    int HeroFightStarID{};  // HeroFightCfg
    int CampType{};         // family, from 1
    int GridType{};         // shape on the grid, from 1
    int GridNumb{};         // cells of that shape
    int Quality{};          // EQuality
    int QualityLv{};        // stars
    int HeroLv{};           // highest level
    int UpID{};             // EquipLvCfg.UpID
    IntRows Attribute;      // [AttributeCfg, value at level 1, growth per level]
    Ints SkillID;           // SkillListCfg that windows show as his own: he has those of SkilledID
    IntRows SkilledText;    // what windows show besides: all passive cards, then those of this row
    Ints SkilledProp;       // SkillListCfg for the whole formation
    Ints SkilledID;         // SkillListCfg that he has in battle
    HeroBond LinkSkilledID;
    IntRows FightSkillID;  // [quality needed, SkillListCfg] that the battle offers him
    int Sort{};
    int FirstShow{};  // SeniorRewardShowType
    int Rarity{};     // 100: the rarest
};
FIELDS(HeroCfg, ID, HeroName, HeroDes, HeroIcon, HeroType, HeroFightStarID, CampType, GridType, GridNumb, Quality,
       QualityLv, HeroLv, UpID, Attribute, SkillID, SkilledText, SkilledProp, SkilledID, LinkSkilledID, FightSkillID,
       Sort, FirstShow, Rarity)

// What one level costs.
struct EquipLvCfg {
    int ID{};
    int UpID{};   // cost group of the hero
    int Level{};  // level at which it is paid
    std::vector<IdAndCount> UpUse;
};
FIELDS(EquipLvCfg, ID, UpID, Level, UpUse)

// A recipe for a better hero, or for a fruit of the next quality.
struct EquipSynthesisCfg {
    int ID{};
    std::string Type;  // "Hero" or "Fruit"
    int TargetID{};    // the better hero, or quality of the new fruit
    int MainCostID{};  // the hero that grows, or quality of the fruits used
    IntRows CostID;    // [1, hero, count], [2, family, quality, rarity, count]; fruits: [count]
};
FIELDS(EquipSynthesisCfg, ID, Type, TargetID, MainCostID, CostID)

// A pet. Only its name and texts are shown.
struct PetCfg {
    int ID{};
    std::string PetName;  // text key
    std::string PetDes;   // text key
    std::string Icon;
    int PetLv{};
    std::string PetModel;
    int Quality{};
    int QualityLv{};
    int UpID{};
    IntRows Attribute;  // [attribute, value, growth]
    Ints SkillText;
    Ints SkillID;
    IntRows SkilledText;
    Ints SkilledID;
    int Sort{};
    int FirstShow{};
    int PetType{};
    int Rarity{};
};
FIELDS(PetCfg, ID, PetName, PetDes, Icon, PetLv, PetModel, Quality, QualityLv, UpID, Attribute, SkillText, SkillID,
       SkilledText, SkilledID, Sort, FirstShow, PetType, Rarity)

// A chip. Only its name and texts are shown.
struct ChipCfg {
    int ID{};
    std::string NameKey;  // text key
    std::string TipsKey;  // text key
    std::string Icon;
    int Quality{};
    int QualityLv{};
    int Type{};
    Ints Attribute;
    IntRows SkillShow;
    Ints SkillUnlock;
    int Sort{};
    int FirstShow{};
};
FIELDS(ChipCfg, ID, NameKey, TipsKey, Icon, Quality, QualityLv, Type, Attribute, SkillShow, SkillUnlock, Sort,
       FirstShow)

// A piece of equipment. Only its label is shown.
struct EquipCfg {
    int ID{};
    int xEquiq{};         // XEquipCfg
    std::string NameKey;  // text key
    std::string TipsKey;  // text key
    std::string Icon;
    int Quality{};
    int QualityLv{};
    int Body_part{};
    int UpID{};
    Ints Attribute;
    IntRows SkillText;
    Ints SkillID;
    int ForEquipGroup{};
    int FirstShow{};
    int Rarity{};
};
FIELDS(EquipCfg, ID, xEquiq, NameKey, TipsKey, Icon, Quality, QualityLv, Body_part, UpID, Attribute, SkillText, SkillID,
       ForEquipGroup, FirstShow, Rarity)
}
