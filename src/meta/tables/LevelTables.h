#pragma once

#include "meta/tables/Cells.h"

// Who attacks, when and where: monsters, waves, levels, maps and chapters.
namespace ZavUroz {

// A monster, boss or summon.
struct XMonsterCfg {
    int ID{};
    int MonsterType{};         // 1 ordinary, 2 elite, 3 boss, 4 summon, 5 thing of the map
    int SpecialType{};         // kind that some skills leave out
    std::string MonsterName;   // text key
    std::string MonsterDes;    // text key
    std::string MonsterModel;  // object file under "Prefabs/X_Prefab/Monsters"
    int AnimType{};            // 0: a hit flashes as long as on a hero
    float Scale{};
    Ints SkillID;         // SkillCfg
    Ints SpecialSkillID;  // SkillCfg
    IntRows NewSkill;     // [share of its hit points of 10000, SkillCfg gained, SkillCfg lost]
    IntRows Violent;
    Floats BornPos;        // x, y, z; empty: a random place
    int InFightExpDrop{};  // battle experience for killing it
    int Drop{};            // DropCfg: what it leaves behind
    IntRows Attribute;     // [AttributeCfg, value]
    float MoveAnim{};      // speed of its walk clip
    float AttackAnim{};
    std::string HeadIcon;
    Floats RootOffset;
    int BornEffect{};  // EffectCfg
    int DieEffect{};   // EffectCfg
    Ints MoveType;     // EMoveType, least and greatest distance it keeps
    Ints Snake;
    int SummonEffect{};  // EffectCfg
};
FIELDS(XMonsterCfg, ID, MonsterType, SpecialType, MonsterName, MonsterDes, MonsterModel, AnimType, Scale, SkillID,
       SpecialSkillID, NewSkill, Violent, BornPos, InFightExpDrop, Drop, Attribute, MoveAnim, AttackAnim, HeadIcon,
       RootOffset, BornEffect, DieEffect, MoveType, Snake, SummonEffect)

// One wave of a level.
struct XWaveCfg {
    int ID{};
    int WaveID{};               // the wave set that a level names
    int Layer{};                // number of the wave in its set, from 1
    IntRows PowerUp;            // [attribute, flag, value] for every monster of the wave
    IntRows CreatRate;          // [second, place in the level's monsters from 1, ms between two, count]
    IntRows FormationCreat;     // [second, place in the level's monsters from 1, formation, x choices...]
    IntRows HeroTypeWeigh;      // [EBagItemType, weight] of the offers
    IntRows HeroStarWeight;     // [star, weight] of the offers
    IntRows SkillTypeWeigh;     // [card type, weight]
    IntRows SkillQualityWeigh;  // [card quality, weight]
};
FIELDS(XWaveCfg, ID, WaveID, Layer, PowerUp, CreatRate, FormationCreat, HeroTypeWeigh, HeroStarWeight, SkillTypeWeigh,
       SkillQualityWeigh)

// A level of the campaign.
struct XLevelCfg {
    int ID{};
    std::string Title;       // text key
    std::string LevelDes;    // text key: what the chapter says while it is closed
    int MapID{};             // XMapCfg
    int WaveId{};            // XWaveCfg.WaveID
    Floats PowerUp;          // factors of hit points and attack
    Ints LevelBuff;          // SkillListCfg
    Ints MonsterID;          // XMonsterCfg; waves count from 1 into this list
    Ints BossID;             // XMonsterCfg
    int WaveReward{};        // DropCfg for each wave won and each idle basket
    IntRows PassReward;      // [waves won, DropCfg] for each of the three boxes
    int FirstReward{};       // DropCfg
    int BossShow{};          // XMonsterCfg
    int PatrolReward{};      // DropCfg
    IntRows InitUnlockGrid;  // [x, y]: holes in the grid
};
FIELDS(XLevelCfg, ID, Title, LevelDes, MapID, WaveId, PowerUp, LevelBuff, MonsterID, BossID, WaveReward, PassReward,
       FirstReward, BossShow, PatrolReward, InitUnlockGrid)

// The ground of a battle.
struct XMapCfg {
    int ID{};
    std::string Name;  // object file under "Prefabs/Grounds"
    std::string Icon;
    Texts FloorRandomPool;  // pictures of the heroes' beds on the field
    IntRows MapElement;     // [place from 101 to 109, XMonsterCfg]
    Floats MapSize;
    float Scale{};  // of that file
    Floats Pos;
    int GridShow{};     // look of the beds: 1 wood, 2 tin, 3 stone
    std::string BagBg;  // picture behind the backpack; empty: that of the ground's lawn
};
FIELDS(XMapCfg, ID, Name, Icon, FloorRandomPool, MapElement, MapSize, Scale, Pos, GridShow, BagBg)

// A chapter of the campaign. A chapter has one level, and that has the chapter's id.
struct MapTitleCfg {
    int ID{};
    std::string Title;  // text key
    std::string Picture;
    Ints leveltype;     // XLevelCfg
    int LevelReward{};  // DropCfg
};
FIELDS(MapTitleCfg, ID, Title, Picture, leveltype, LevelReward)

// A battle level: how much experience leads to the next one.
struct FightLvCfg {
    int ID{};  // battle level
    int Exp{};
};
FIELDS(FightLvCfg, ID, Exp)
}
