#pragma once

#include "meta/tables/Cells.h"

// Tables that belong to the data set and that no rule reads.
namespace ZavUroz {

struct SpecialSkillCfg {
    int ID{};
    std::string NameKey;
    std::string Icon;
    int Quality{};
    int SynthesizeId{};
    int ItemSize{};
    Ints Type;
    int Unlock{};
    int RandomWave{};
    int Probability{};
};
FIELDS(SpecialSkillCfg, ID, NameKey, Icon, Quality, SynthesizeId, ItemSize, Type, Unlock, RandomWave, Probability)

struct PlayerAttSkillCfg {
    int ID{};
    std::string NameKey;
    std::string Icon;
    int Quality{};
    Ints Skill;
    int Unlock{};
    int RandomWave{};
    int Probability{};
};
FIELDS(PlayerAttSkillCfg, ID, NameKey, Icon, Quality, Skill, Unlock, RandomWave, Probability)

struct RoleCfg {
    int ID{};
    std::string RoleNameKey;
    std::string Icon;
    std::string RoleModel;
    int StartWeapon{};
    IntRows SkillID;
    IntRows Attribute;
    Ints RoleUnlock;
    float MoveAnim{};
    float IdleAnim{};
};
FIELDS(RoleCfg, ID, RoleNameKey, Icon, RoleModel, StartWeapon, SkillID, Attribute, RoleUnlock, MoveAnim, IdleAnim)

struct RandomChooseCfg {
    int ID{};
    std::string NameKey;
    std::string DescriptionKey;
    std::string Img;
    IntRows StartNum;
    std::string SkillBg;
    int IsNew{};
    IntRows NewSkill;
    IntRows DeleteSkill;
    Ints BallSkill;
    Texts BallIcon;
    Texts BallPrefab;
    Ints BallCharacter;
    int Weight{};
    int Times{};
    int UnlockType{};
    Ints UnlockParam;
    int UnlockPlay{};
    Ints UnlockPlayParam;
    std::string SkillPoint;
    int Weights{};
};
FIELDS(RandomChooseCfg, ID, NameKey, DescriptionKey, Img, StartNum, SkillBg, IsNew, NewSkill, DeleteSkill, BallSkill,
       BallIcon, BallPrefab, BallCharacter, Weight, Times, UnlockType, UnlockParam, UnlockPlay, UnlockPlayParam,
       SkillPoint, Weights)

struct BattleTemplateCfg {
    int ID{};
    int TempId{};
    std::string Bg;
    IntRows Monsters;
    IntRows Obstacle;
    Ints MonstersID;
    IntRows MonsterCount;
    IntRows Item;
};
FIELDS(BattleTemplateCfg, ID, TempId, Bg, Monsters, Obstacle, MonstersID, MonsterCount, Item)

struct BattleTemplateLevelCfg {
    int ID{};
    int Level{};
    Floats PowerUp;
};
FIELDS(BattleTemplateLevelCfg, ID, Level, PowerUp)

struct FightTrialTowerCfg {
    int ID{};
    Floats PowerUp;
    Ints BossID;
    IntRows MonsterID;
    int WaveID{};
    Ints BuffID;
    int RegularReward{};
    int FirstReward{};
};
FIELDS(FightTrialTowerCfg, ID, PowerUp, BossID, MonsterID, WaveID, BuffID, RegularReward, FirstReward)

struct TowerChestCfg {
    int ID{};
    int TypeChest{};
    int TypePar{};
};
FIELDS(TowerChestCfg, ID, TypeChest, TypePar)

struct SupplyBoxRandomCfg {
    int ID{};
    int GroupId{};
    int ItemId{};
    std::string TableName;
    int Weight{};
    Texts BoxIcon;
};
FIELDS(SupplyBoxRandomCfg, ID, GroupId, ItemId, TableName, Weight, BoxIcon)

struct EquipGroupCfg {
    int ID{};
    std::string GroupText;
    Ints ShowSkill;
    IntRows UnlockSkill;
    IntRows TrueSkill;
    int IsShowNum{};
};
FIELDS(EquipGroupCfg, ID, GroupText, ShowSkill, UnlockSkill, TrueSkill, IsShowNum)

struct TalentCfg {
    int ID{};
    int Talentid{};
    std::string Icon;
    int Quality{};
    int Level{};
    std::string Name;
    std::string Description;
    Ints Consume;
    int Type{};
    IntRows Effect;
    int SortValue{};
};
FIELDS(TalentCfg, ID, Talentid, Icon, Quality, Level, Name, Description, Consume, Type, Effect, SortValue)

struct TalentRamdonConsumeCfg {
    int ID{};
    Ints FirstCost;
    Ints RandomCost;
};
FIELDS(TalentRamdonConsumeCfg, ID, FirstCost, RandomCost)

struct ArenaRankCfg {
    int ID{};
    std::string NameKey;
    std::string RankIcon;
    int UpRank{};
    int StayRank{};
    Ints RankInterval;
    Ints RankReward;
    int SeasonReward{};
    int SeasonRank{};
};
FIELDS(ArenaRankCfg, ID, NameKey, RankIcon, UpRank, StayRank, RankInterval, RankReward, SeasonReward, SeasonRank)

struct ArenaSeasonCfg {
    int ID{};
    std::string NameKey;
    std::string StartTime;
    int EndTime{};
    Ints ArenaLevel;
};
FIELDS(ArenaSeasonCfg, ID, NameKey, StartTime, EndTime, ArenaLevel)
}
