#pragma once

#include "engine/events.h"
#include "engine/fields.h"

// Settings: the sounds by name, and what a change of language or music tells.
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

namespace EventConfig {
inline constexpr eng::Event<> ChangeEvent{201};
inline constexpr eng::Event<> SimLoadingBgm{801};
inline constexpr eng::Event<> BatLoadingBgm{802};
inline constexpr eng::Event<> ResumeSimBgm{803};
}
}
