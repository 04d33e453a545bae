#pragma once

#include "engine/fields.h"

namespace ZavUroz {

// The settings of the rules, one row of the table Global for each. Rows of a value stand in [], and its items after
// each other. Without a remark it is one number.
enum class GlobalConfig {
    // City, player and offers
    StartHero,              // heroes of a new player, one for each place of the formation
    PlayerExp,              // the experience item; not read, it is ItemId::Exp
    AFKRewardInterval,      // seconds for one idle reward
    AFKAccumulatedLimit,    // seconds
    AFKADTime,              // seconds that one advertisement gives
    AFKReddotTime,          // seconds
    ShopCoinTime,           // idle hours, for each level of the gold pack
    PotatoGift,             // hours, MoneyTemplateCfg, DropCfg
    PiggyTurntable,         // the eight factors printed on the wheel
    PiggyTurntableResult,   // the factors that come, in turn
    PiggyTurntableStage,    // rows of factors, one for each gear
    AllFirstMoneyId,        // MoneyTemplateCfg
    AD_SeasonPass,          // films for the first pass, for the second; 0: only for money
    AllDailyTaskReward,     // DropCfg for holders of the endless card
    DailyFreeTimes,         // so often a day the first daily pack costs nothing
    ShareReward,            // DropCfg, one for each network
    FacebookUrl,            // address
    DiscordUrl,             // address
    VersionUpdateRewards,   // [item, count]
    VersionPreviewRewards,  // [item, count]
    OfflineEnergyMax,       // most tickets of one compensation mail
    OfflineEnergyMin,       // least overflow that earns one
    RetainEnergyMax,        // only with fewer tickets than this
    GuideInitHeroId,        // hero of the hero tutorial
    GuideMonster,           // [monster, seconds, step]

    // Campaign and challenges
    PatrolTicketConsumption,  // item and count
    PatroCostAndReward,       // tickets...
    PatroFreeTimes,           // times a day
    DailyFightReward,         // [item, count], a preview, as the next three
    PastWarsReward,
    ArenaReward,
    PVPReward,
    ArenaRewardTime,          // seconds for one reward
    ArenaChallengeTimesDay,   // times a day
    PvPChallengeTimes,        // free, per purchase, purchases a day, first price, step
    DevilsChallengeTimes,     // the same
    ActiveMixChallengeTimes,  // the same
    DevilsRankReward,         // [group level, rank group]
    ActiveMixRankReward,      // [group level, rank group]
    DynamicDifficulty,        // [battles lost, hit points taken away, of 10,000], rising

    // Backpack grid and its shop
    LevelGrid,       // [width, height] at first, and at most
    DailyLevelGrid,  // the same
    ArenaGrid,       // the same
    PvPGrid,         // the same
    FightPassGrid,   // "width,height" twice, for each stage
    HeroMaxStar,
    GridBagAnimTime,           // seconds: a card comes, closed beds light up, a card leaves, one of the last does
    FightShopRefreshPlantNum,  // heroes offered
    FightShopRefreshPrice,     // price, step
    GuaranteedCellTimes,       // rolls until a cell is certain; with advertisements
    BackpackFixs,              // further weight of 10,000, rolls
    BackpackCountCheck,        // cells wanted by each wave
    BackpackRefresh,           // weight added after 1, 2... rolls
    NUGrid,                    // [level, period], one for every level
    NUPlant,                   // [hero, level, first wave, last wave, rolls]
    GridAdRefreshMaxTimes,     // times a battle
    DevilsShovelCoin,          // [star, coins]

    // Fighters and coins
    WallHp,                // hit points
    LevelStartSilverCoin,  // coins, as the next seven
    DailyLevelStartSilverCoin,
    ArenaLevelStartSilverCoin,
    PvPStartSilverCoin,
    WaveSilverCoin,
    PvPWaveSilverCoin,
    ResurrectSilverCoin,
    FightPassSliver,         // by stage
    MonsterDeathGetCoinMax,  // most coins from kills in one wave
    RampageBuff,             // SkillCfg that the wall gets
    GarlicEffChange,         // SkillListCfg, 0: none
    PeachEffChange,          // SkillListCfg, 0: none
    ShockWaveSkillId,        // SkillCfg
    HeroYOffset,             // units
    ReliveDimond,            // diamonds
    BossAtkPara,             // two factors
    MonsterAtkPara,          // two factors
    MonsterHpPara,           // of 10,000
    GardenItemsBeeID,        // item

    // Skill cards
    XSelectSkillTimes,  // refreshes, times to take all
    WeightAddInBag,     // [level, weight], level 0 for all others
    WeightAddTwoStar,   // the same by stars; not read, as the next three
    WeightAddThreeStar,
    WeightAddFourStar,
    WeightAddRedStar,
    FirstIgnore,  // cards, as the next four
    GuideSkills,
    FightPassDeleteSkill,
    PvPPassSkilllist,
    DevilsMoveOutSkill,
    PickUpReferenceBuffId,  // XBuffCfg; not read

    // Duel and past wars
    PVPDefaultTimes,     // lives
    PVPWinningTimes,     // waves to win
    PVPSkillChooseNumb,  // cards by wave
    PVPHpBonus,          // factor of the wall
    PVPQuality,          // least quality
    PVPLevel,            // least level
    PVPHP,               // least hit points of the wall
    PvPBattleTime,       // seconds
    PvPPowerUpTime,      // seconds
    PvPPowerUp,
    PastSelectCountDown,  // seconds

    // Devils
    DevilsBuyPrice,         // [price, step] for heroes, for cards
    DevilsStartMoney,       // coins
    DevilsStartMoneyGuide,  // coins
    DevilsLimitTime,        // seconds
    DevilsLandNum,          // width and height in cells
    DevilsMonsterPowerUp,   // [factor of hit points, factor of attack] by group
    DevilsPlantPowerUp,     // four factors by size of hero
    DevilsHpFix,            // of 10,000

    // Garden
    GardenPlantGrowthProgressEach,       // size of each growing period
    GardenPlantGrowthIncreasedProgress,  // of 10,000
    GardenPlantGrowthSpeedUpCost,        // diamonds
    GardenOnePlantSpeedUpNum,            // times
    GardenOnePlantMaxBee,
    GardenPlanterMax,

    // Weapons in battle
    AddMoneyDropId,  // DropCfg
    ReliveItem,      // items
    GuideBuyEquip,   // XEquipCfg
    LuckyValueEquip,
    OwnWeaponWeighUp,   // of 10,000
    XEquipBoxPropRate,  // [quality, weight]
    XShopLuckyPreset,   // [level, wave, XEquipCfg...]
};
NAMES(GlobalConfig, StartHero, PlayerExp, AFKRewardInterval, AFKAccumulatedLimit, AFKADTime, AFKReddotTime,
      ShopCoinTime, PotatoGift, PiggyTurntable, PiggyTurntableResult, PiggyTurntableStage, AllFirstMoneyId,
      AD_SeasonPass, AllDailyTaskReward, DailyFreeTimes, ShareReward, FacebookUrl, DiscordUrl, VersionUpdateRewards,
      VersionPreviewRewards, OfflineEnergyMax, OfflineEnergyMin, RetainEnergyMax, GuideInitHeroId, GuideMonster,
      PatrolTicketConsumption, PatroCostAndReward, PatroFreeTimes, DailyFightReward, PastWarsReward, ArenaReward,
      PVPReward, ArenaRewardTime, ArenaChallengeTimesDay, PvPChallengeTimes, DevilsChallengeTimes,
      ActiveMixChallengeTimes, DevilsRankReward, ActiveMixRankReward, DynamicDifficulty, LevelGrid, DailyLevelGrid,
      ArenaGrid, PvPGrid, FightPassGrid, HeroMaxStar, GridBagAnimTime, FightShopRefreshPlantNum, FightShopRefreshPrice,
      GuaranteedCellTimes, BackpackFixs, BackpackCountCheck, BackpackRefresh, NUGrid, NUPlant, GridAdRefreshMaxTimes,
      DevilsShovelCoin, WallHp, LevelStartSilverCoin, DailyLevelStartSilverCoin, ArenaLevelStartSilverCoin,
      PvPStartSilverCoin, WaveSilverCoin, PvPWaveSilverCoin, ResurrectSilverCoin, FightPassSliver,
      MonsterDeathGetCoinMax, RampageBuff, GarlicEffChange, PeachEffChange, ShockWaveSkillId, HeroYOffset, ReliveDimond,
      BossAtkPara, MonsterAtkPara, MonsterHpPara, GardenItemsBeeID, XSelectSkillTimes, WeightAddInBag, WeightAddTwoStar,
      WeightAddThreeStar, WeightAddFourStar, WeightAddRedStar, FirstIgnore, GuideSkills, FightPassDeleteSkill,
      PvPPassSkilllist, DevilsMoveOutSkill, PickUpReferenceBuffId, PVPDefaultTimes, PVPWinningTimes, PVPSkillChooseNumb,
      PVPHpBonus, PVPQuality, PVPLevel, PVPHP, PvPBattleTime, PvPPowerUpTime, PvPPowerUp, PastSelectCountDown,
      DevilsBuyPrice, DevilsStartMoney, DevilsStartMoneyGuide, DevilsLimitTime, DevilsLandNum, DevilsMonsterPowerUp,
      DevilsPlantPowerUp, DevilsHpFix, GardenPlantGrowthProgressEach, GardenPlantGrowthIncreasedProgress,
      GardenPlantGrowthSpeedUpCost, GardenOnePlantSpeedUpNum, GardenOnePlantMaxBee, GardenPlanterMax, AddMoneyDropId,
      ReliveItem, GuideBuyEquip, LuckyValueEquip, OwnWeaponWeighUp, XEquipBoxPropRate, XShopLuckyPreset)
}
