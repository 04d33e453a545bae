#pragma once

#include "meta/common/Records.h"
#include "meta/tables/Cells.h"

// The other kinds of battle: daily challenge, past wars, team-up, arena, duel and devils.
namespace ZavUroz {

// A difficulty of the daily challenge.
struct FightDayCfg {
    int ID{};
    int Difficulty{};
    std::string DifficultyIcon;
    std::string DifficultyBg;
    std::string BoxIcon;
    int WaveID{};             // XWaveCfg.WaveID
    Ints Score;               // points for each wave won
    IntRows Monster;          // XMonsterCfg: groups to draw one from
    IntRows Boss;             // XMonsterCfg: to draw from, for each boss
    Ints AttributeParameter;  // growth of the monsters
    Ints BuffGood;            // SkillListCfg
    Ints BuffBad;             // SkillListCfg
    IntRows ClashSkill;       // cards that exclude each other
    float ExpDouble{};
    Ints RewardWave;  // points for each of the three boxes
    Ints Reward;      // DropCfg for each box
};
FIELDS(FightDayCfg, ID, Difficulty, DifficultyIcon, DifficultyBg, BoxIcon, WaveID, Score, Monster, Boss,
       AttributeParameter, BuffGood, BuffBad, ClashSkill, ExpDouble, RewardWave, Reward)

// A past war: lists have one entry for each of its levels.
struct FightPastChallengeCfg {
    int ID{};
    std::string Name;  // text key
    std::string LevelDes;
    int LockLv{};     // chapter that opens it
    int LevelDiff{};  // number of levels
    Texts LevelName;  // text keys
    Texts LevelBg;
    Texts LevelIcon;
    Ints FightBg;       // XMapCfg
    IntRows LevelBuff;  // SkillListCfg
    FloatRows PowerUp;  // [factor of hit points, factor of attack]
    Ints Wave;          // XWaveCfg.WaveID
    IntRows Monster;    // XMonsterCfg
    Ints Reward;        // DropCfg
    Ints BossShow;      // XMonsterCfg
};
FIELDS(FightPastChallengeCfg, ID, Name, LevelDes, LockLv, LevelDiff, LevelName, LevelBg, LevelIcon, FightBg, LevelBuff,
       PowerUp, Wave, Monster, Reward, BossShow)

// The boss that two players fight together.
struct FightGroupCfg {
    int ID{};
    Ints RewardShowTitle;  // ItemsCfg of the preview
    Ints RewardShow;       // ItemsCfg of the preview
    Ints ChallengeNum;     // free, per purchase, purchases a day, first price, step
    int StartSliver{};
    int FriendSliver{};
    TextRows StartBag;
    IntRows HeroTypeWeigh;   // [EBagItemType, weight]
    IntRows HeroStarWeight;  // [star, weight]
    int MapID{};             // XMapCfg
    int SkillSelect{};
    int BossID{};        // XMonsterCfg
    int FightTime{};     // seconds
    Ints FloorLayout;    // beds in each garden: rows, columns
    Ints TeamUpTypeNum;  // fewest, most
};
FIELDS(FightGroupCfg, ID, RewardShowTitle, RewardShow, ChallengeNum, StartSliver, FriendSliver, StartBag, HeroTypeWeigh,
       HeroStarWeight, MapID, SkillSelect, BossID, FightTime, FloorLayout, TeamUpTypeNum)

// One stage of that boss, in its order.
struct FightGroupStageCfg {
    int ID{};
    int StageHP{};  // hit points that end it
    std::string HPPicture;
    std::string StageChest;
    int StageReward{};      // DropCfg
    int FriendReward{};     // DropCfg
    int FriendEmail{};      // EmailCfg
    Ints BossSKill;         // SkillCfg
    float BossPowerUp{};    // factor of its attack
    Floats MonsterPowerUp;  // factors of hit points and attack
};
FIELDS(FightGroupStageCfg, ID, StageHP, HPPicture, StageChest, StageReward, FriendReward, FriendEmail, BossSKill,
       BossPowerUp, MonsterPowerUp)

// An arena boss, which grows from part to part.
struct ArenaLevelCfg {
    int ID{};
    std::string Name;           // text key
    int MapID{};                // XMapCfg
    int BossID{};               // XMonsterCfg
    int FightTime{};            // seconds
    Ints PartTime;              // second in which each part begins
    Floats PartBossGrow;        // factor of its attack, for each part
    FloatRows PartMonsterGrow;  // [factor of attack, factor of hit points] for each part
    IntRows PartBossSkill;      // SkillCfg for each part
    IntRows HeroTypeWeigh;      // [EBagItemType, weight]
    IntRows HeroStarWeight;     // [star, weight]
};
FIELDS(ArenaLevelCfg, ID, Name, MapID, BossID, FightTime, PartTime, PartBossGrow, PartMonsterGrow, PartBossSkill,
       HeroTypeWeigh, HeroStarWeight)

// The ground and offers of a duel.
struct PvPLevelCfg {
    int ID{};
    std::string Name;
    int MapId{};             // XMapCfg
    int FightTime{};         // seconds
    IntRows HeroTypeWeigh;   // [EBagItemType, weight]
    IntRows HeroStarWeight;  // [star, weight]
};
FIELDS(PvPLevelCfg, ID, Name, MapId, FightTime, HeroTypeWeigh, HeroStarWeight)

// One wave of the devils event.
struct ActiveDemonCfg {
    int ID{};
    int KillRange{};     // kills from which on it comes
    int WaveID{};        // XWaveCfg.WaveID
    int Layer{};         // number of the wave, from 1
    Ints MonsterID;      // XMonsterCfg
    Ints MonsterScore;   // points for each of them
    Ints MonsterReward;  // coins for each of them
};
FIELDS(ActiveDemonCfg, ID, KillRange, WaveID, Layer, MonsterID, MonsterScore, MonsterReward)
}
