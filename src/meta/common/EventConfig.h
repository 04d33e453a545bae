#pragma once

#include "engine/events.h"
#include "meta/common/Records.h"

// The numbered events of the whole game, sent and heard through ins<Events>(), and what they carry.
namespace ZavUroz {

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

namespace EventConfig {
// Loading
inline constexpr eng::Event<> LoadingEnd{50};
// Guide
inline constexpr eng::Event<> StartGuide{101};
inline constexpr eng::Event<> CompleteGuide{102};
// Language
inline constexpr eng::Event<> ChangeEvent{201};
// ZavUrozInput
inline constexpr eng::Event<ZavUroz::ScaleEvent> ScaleEvent{301};
inline constexpr eng::Event<ZavUroz::MoveEvent> MoveEvent{302};
inline constexpr eng::Event<ZavUroz::DownEvent> LongPressEvent{303};
inline constexpr eng::Event<ZavUroz::DownEvent> DownEvent{304};
inline constexpr eng::Event<ZavUroz::UpEvent> UpEvent{305};
inline constexpr eng::Event<> DoubleClickEvent{306};
inline constexpr eng::Event<ZavUroz::MoveUpInertance> MoveUpInertance{307};
inline constexpr eng::Event<> MultFingers{308};
// InputHandler
inline constexpr eng::Event<> ChangeStateEvent{401};
inline constexpr eng::Event<ZavUroz::AppFocusState> AppFocusState{402};
// City
inline constexpr eng::Event<> CityLvUp{501};
inline constexpr eng::Event<> EXPChange{502};
inline constexpr eng::Event<> WareHouseItemChange{503};
inline constexpr eng::Event<ZavUroz::OnTaskDataRefresh> OnTaskDataChanged{504};
// Resource
inline constexpr eng::Event<> OnResourceChange{701};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnGoldChange{702};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnDiamondChange{703};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnTicketChange{704};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnArenaTicketChange{705};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnWoodChange{706};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnFoodChange{707};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnStoneChange{708};
inline constexpr eng::Event<> OnSelectPropChange{709};
// Sound
inline constexpr eng::Event<> SimLoadingBgm{801};
inline constexpr eng::Event<> BatLoadingBgm{802};
inline constexpr eng::Event<> ResumeSimBgm{803};
// Task
inline constexpr eng::Event<ZavUroz::OnTaskLevelFinish> OnTaskLevelFinish{903};
inline constexpr eng::Event<ZavUroz::OnHeroUpgrade> OnHeroUpgrade{904};
inline constexpr eng::Event<ZavUroz::OnTaskItemsChanged> OnTaskGetItem{905};
inline constexpr eng::Event<> OnPowerUpgrade{906};
inline constexpr eng::Event<> OnTaskRedPointEvent{907};
inline constexpr eng::Event<> OnTaskChallenge{908};
inline constexpr eng::Event<> OnProsperityUpgrade{909};
inline constexpr eng::Event<> OnBuyShopGoods{910};
inline constexpr eng::Event<ZavUroz::OnOpenTreasureBox> OnOpenTreasureBox{911};
inline constexpr eng::Event<ZavUroz::OnTaskItemsChanged> OnResCost{913};
inline constexpr eng::Event<ZavUroz::OnKillMonster> OnKillMonster{914};
inline constexpr eng::Event<> OnLogin{915};
inline constexpr eng::Event<ZavUroz::OnConsumeTicket> OnConsumeTicket{916};
inline constexpr eng::Event<> OnWatchAdvertisement{917};
inline constexpr eng::Event<> OnReceiveLevelReward{922};
inline constexpr eng::Event<> OnDailyChallenge{923};
inline constexpr eng::Event<> OnQuickReward{926};
inline constexpr eng::Event<ZavUroz::OnPastWarsWin> OnPastWarsWin{932};
inline constexpr eng::Event<ZavUroz::OnRecharge> OnRecharge{935};
inline constexpr eng::Event<> OnPatrol{936};
inline constexpr eng::Event<> OnFruitChange{937};
inline constexpr eng::Event<ZavUroz::OnFruitCompose> OnFruitCompose{938};
inline constexpr eng::Event<> OnHeroChange{939};
inline constexpr eng::Event<ZavUroz::OnHeroCompose> OnHeroCompose{940};
inline constexpr eng::Event<> OnDevilsChallenge{941};
inline constexpr eng::Event<ZavUroz::OnDevilsDamage> OnDevilsSettle{942};
inline constexpr eng::Event<> OnTeamUpChallenge{943};
inline constexpr eng::Event<> OnTeamUpSettle{944};
inline constexpr eng::Event<> OnPlantHarvest{945};
inline constexpr eng::Event<> OnBeeAllocate{946};
// SkillMoveTo
inline constexpr eng::Event<> Sprint{1200};
inline constexpr eng::Event<> Runaway{1210};
// PiggyBank
inline constexpr eng::Event<> Check{1501};
// TimesEvent
inline constexpr eng::Event<> DailyChange{1601};
// Combat
inline constexpr eng::Event<> BagStartDrag{1801};
inline constexpr eng::Event<> BagEndDrag{1802};
inline constexpr eng::Event<ZavUroz::BondsSkillEvent> BondsSkillPlayerRelease{1803};
inline constexpr eng::Event<ZavUroz::BondsSkillEvent> BondsSkillOpponentRelease{1804};
// SystemUnlock
inline constexpr eng::Event<ZavUroz::SystemFirstUnlock> SystemUnlockFirst{1901};
// TalentSystem
inline constexpr eng::Event<> CityViewRedPoint{2001};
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
// Two events of the game's text bus: something happened that a story may hang on, and a story was told to its end.
namespace StoryTriggerEvent {
inline constexpr eng::TextEvent<StoryTriggered> StoryTrigger{"StoryTrigger"};
inline constexpr eng::TextEvent<StoryEnded> StoryEnd{"StoryEnd"};
}
}
