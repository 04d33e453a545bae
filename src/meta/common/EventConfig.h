#pragma once

#include "meta/common/Records.h"

// The numbered events of the whole game, sent and heard through ins<Events>(), and what they carry. The groups are
// plain enumerations, because the bus knows its events by number.
namespace ZavUroz {
namespace EventConfig {
enum Loading { LoadingEnd = 50 };
enum Guide { StartGuide = 101, CompleteGuide };
enum Language { ChangeEvent = 201 };
enum ZavUrozInput {
    ScaleEvent = 301,
    MoveEvent,
    LongPressEvent,  // carries a DownEvent
    DownEvent,
    UpEvent,
    DoubleClickEvent,
    MoveUpInertance,
    MultFingers,
};
enum InputHandler { ChangeStateEvent = 401, AppFocusState };
enum City { CityLvUp = 501, EXPChange, WareHouseItemChange, OnTaskDataChanged, BattleActivityUpdate, RichActivityGet };
enum Resource {  // 701 after any change; those of one item carry ItemsFly
    OnResourceChange = 701,
    OnGoldChange,
    OnDiamondChange,
    OnTicketChange,
    OnArenaTicketChange,
    OnWoodChange,
    OnFoodChange,
    OnStoneChange,
    OnSelectPropChange,
};
enum Sound { SimLoadingBgm = 801, BatLoadingBgm, ResumeSimBgm };
enum Task {  // what tasks count
    OnTaskBuildUpgrade = 901,
    OnTaskBuildComplete,
    OnTaskLevelFinish,
    OnHeroUpgrade,
    OnTaskGetItem,
    OnPowerUpgrade,
    OnTaskRedPointEvent,
    OnTaskChallenge,
    OnProsperityUpgrade,
    OnBuyShopGoods,
    OnOpenTreasureBox,
    OnMapUnlock,
    OnResCost,
    OnKillMonster,
    OnLogin,
    OnConsumeTicket,
    OnWatchAdvertisement,
    OnRoleUpgrade,
    OnCollect,
    OnWearEquip,
    OnBuildingStartUpgrade,
    OnReceiveLevelReward,
    OnDailyChallenge,
    OnWearChip,
    OnSyntheticChip,
    OnQuickReward,
    OnWearPet,
    OnSyntheticPet,
    OnPetIntoBattle,
    OnPetUpgrade,
    OnTrialTowerWin,
    OnPastWarsWin,
    OnRelicWin,
    OnModEvent,
    OnRecharge,
    OnPatrol,
    OnFruitChange,
    OnFruitCompose,
    OnHeroChange,
    OnHeroCompose,
    OnDevilsChallenge,
    OnDevilsSettle,
    OnTeamUpChallenge,
    OnTeamUpSettle,
    OnPlantHarvest,
    OnBeeAllocate,
};
enum SkillMoveTo { Sprint = 1200, Runaway = 1210 };
enum PiggyBank { Check = 1501 };
enum TimesEvent { DailyChange = 1601 };
enum Combat { BagStartDrag = 1801, BagEndDrag, BondsSkillPlayerRelease, BondsSkillOpponentRelease };
enum SystemUnlock { SystemUnlockFirst = 1901 };
enum TalentSystem { CityViewRedPoint = 2001 };
}

// Two events of the game's text bus: something happened that a story may hang on, and a story was told to its end. They
// carry a StoryTriggered and a StoryEnded.
namespace StoryTriggerEvent {
inline constexpr const char* StoryTrigger = "StoryTrigger";
inline constexpr const char* StoryEnd = "StoryEnd";
}
enum class StoryTriggerType {  // StoryPointCfg.Point
    GUIDESTEP = 1,
    TASKSTEPBEGIN,
    TASKSTEPEND,
    BATTLELVBEGIN,
    BATTLELVEND,
    BUILDINGBEGIN,
    BUILDINGDONE,
    BUILDINGUPGRADE,
};

struct StoryTriggered {
    StoryTriggerType Type{};
    int Id{};  // of the step, task, level or building
    int Lv{};  // of the building
};
struct StoryEnded {
    int Point{};  // StoryPointCfg
};

// What the events carry. Places are in the world.
struct AppFocusState {
    bool IsFocus{};
};
struct ScaleEvent {
    float Dis{};
};  // change of the distance between two fingers
struct MoveEvent {
    eng::Vec3 OldWPos, NewWPos;
};
struct DownEvent {
    eng::Vec3 WPos;
};
struct UpEvent {
    eng::Vec3 Pos;
    int State{};
};
struct MoveUpInertance {
    eng::Vec3 Offset;
};
struct ItemsFly {
    int Num{};
};
struct SystemFirstUnlock {
    std::string Name;
};  // of PlayerSystemUnlock
struct BondsSkillEvent {
    int Index{};
};
struct OnTaskDataRefresh {
    TaskDefine::SubTaskType Type{};
};
struct OnTaskLevelFinish {
    int LevelID{}, Layer{}, IsWin{};
};  // Layer: the wave reached
struct OnHeroUpgrade {
    int CampType{}, Lv{}, Times{};
};
struct OnTaskItemsChanged {
    std::vector<ItemsStruct> resList;
};
struct OnKillMonster {
    int Num{};
};
struct OnOpenTreasureBox {
    int BoxType{}, OpenTimes{};
};
struct OnConsumeTicket {
    int TicketNum{};
};
struct OnFruitCompose {
    ItemCounts Result;
};
struct OnHeroCompose {
    ItemCounts Result;
};
struct OnDevilsDamage {
    int Damage{};
};
struct OnPastWarsWin {
    int Chpater{}, Level{};
};
struct OnRecharge {
    int Amount{};
};  // cents
struct PeriodTask {
    int PeriodType{};
};  // 1 daily, 2 weekly
}
