#pragma once

#include "meta/common/Records.h"
#include "meta/tables/Cells.h"

// What grows outside of battle: divine trees, technologies and the garden.
namespace ZavUroz {

// A divine tree. Every tree has five places for fruits.
struct DivineTreeCfg {
    int ID{};
    std::string TreeName;  // text key
    std::string TreePicture;
    int FruitNum{};
    IntRows SkillUnlock;  // [least quality, fruits needed], for each of its skills
    Texts SkillUnlockIcon;
    IntRows SkillID;  // SkillListCfg for each of its skills
};
FIELDS(DivineTreeCfg, ID, TreeName, TreePicture, FruitNum, SkillUnlock, SkillUnlockIcon, SkillID)

// A fruit. A tree bears one of each skill type.
struct DivineTreeFruitCfg {
    int ID{};
    std::string FruitName;  // text key
    std::string FruitIcon;
    int Quality{};
    int TreeID{};  // DivineTreeCfg
    Ints SkillID;  // SkillListCfg
    int SkillType{};
    IdAndCount Refine;  // nothing: free
    Ints Influence;     // whom it helps: below 100 a group, else a hero
};
FIELDS(DivineTreeFruitCfg, ID, FruitName, FruitIcon, Quality, TreeID, SkillID, SkillType, Refine, Influence)

// A technology. Those of a kind are unlocked one after the other.
struct TechnologyCfg {
    int ID{};
    std::string Name;         // text key
    std::string Description;  // text key, filled with DescriptionParam
    Ints DescriptionParam;
    std::string Icon;
    int Sequence{};      // place in its line, from 1
    int Type{};          // 1 normal, 2 special
    int ValueType{};     // 1 heroes by size, 2 wall, 100 card
    IntRows ValueParam;  // size, attribute, value...; attribute, value; skill card
    IdAndCount Resource;
    int UnlockLevel{};  // player level, and that of its tier
};
FIELDS(TechnologyCfg, ID, Name, Description, DescriptionParam, Icon, Sequence, Type, ValueType, ValueParam, Resource,
       UnlockLevel)

// A plant of the garden.
struct GardenHeroCfg {
    int ID{};
    int HeroID{};  // HeroCfg
    std::string PlantHeroIcon;
    std::string MiniHeroPrefabs;  // object file under "Prefabs/Garden/Heros"
    float MatureFormScale{};      // size when ripe
    IdAndCount BasicReward;
    Ints ExtraRewardProbability;  // of 10,000, for each further reward
    std::vector<IdAndCount> ExtraReward;
};
FIELDS(GardenHeroCfg, ID, HeroID, PlantHeroIcon, MiniHeroPrefabs, MatureFormScale, BasicReward, ExtraRewardProbability,
       ExtraReward)
}
