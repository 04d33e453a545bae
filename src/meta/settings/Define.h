#pragma once

#include "engine/fields.h"

// Settings: the sounds by name.
namespace ZavUroz {

// The keys of SoundTableCfg
enum class SoundNameDefine {
    Loading = 1,
    BackgroundMusic,
    BattleBackgroundMusic,
    ResourcesForSale,
    OrderCompleted,
    ClickTheButton,
    BattleVictory,
    BattleLost,
    ClickOnOpenSpace,
    LevelUp,
    HeroHit,
    HeroCure,
    BossWarning,
    Bosswave,
    BossBrith,
    ExpAdd,
    CityLevelUp,
    EquipUpgrade,
    ShopBuy,
    StorySound,
    RewardItem,
    BattleBagGroundMusic,
    BattleStartDrag,
    BattleEndDrag,
    BattleMix,
    GetCoins,
    TurnAnim,
    TurnSelect,
};
NAMES(SoundNameDefine, Loading, BackgroundMusic, BattleBackgroundMusic, ResourcesForSale, OrderCompleted,
      ClickTheButton, BattleVictory, BattleLost, ClickOnOpenSpace, LevelUp, HeroHit, HeroCure, BossWarning, Bosswave,
      BossBrith, ExpAdd, CityLevelUp, EquipUpgrade, ShopBuy, StorySound, RewardItem, BattleBagGroundMusic,
      BattleStartDrag, BattleEndDrag, BattleMix, GetCoins, TurnAnim, TurnSelect)
}
