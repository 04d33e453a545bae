#pragma once

#include "data/DataBlock.h"
#include "engine/events.h"
#include "meta/common/Records.h"

#include <array>

// Numbers, events and records of features that rest: a trial tower, a dice board, pets, equipment, buildings, and what
// older windows went by. Stored data, tables and the numbers of events keep places for some of them. Nothing reads
// these today: whoever changes one changes nothing.
namespace ZavUroz {

enum class EPetType { Common = 1, Mechanical, Mutant };
enum class ECityRightTopBtn { Friend = 0, Setting = 10, Mail = 9 };
enum class ShopCurrencyType { Advertising, Gold, Diamond };
enum class FirstChargeType { Normal = 1, Middle, High };
namespace TaskDefine {
enum class ShowState { Completed = 1, UnCompleted, Lock, Receive };
}
enum class EInitMapBuildType { Building = 1 };
enum class EnemyType { MONSTER, BOSS };
enum class TrialTowerState { Current, Passed, Locked };
enum class RichCombatType { Normal, Elite, Boss };
enum class RichWinPopType { TurnTable, ChooseSkill, ChooseBuff };
enum class RichOpenViewType { Event, CombatSuccess, Buff };
enum class ERichMoveType { Start = 1, Pass, Stay, Round };
enum class ERichEventType {
    StartPoint = 1,
    Battle = 2,
    Turn = 3,
    AddBuff = 4,
    RemoveBuff = 5,
    ChooseSkill = 6,
    UpgradeSkillLevel = 7,
    Reward = 99,
    RandomSelectSkill = 100,
};

namespace GameConfig {
namespace TrialTower {
inline constexpr int SkillRandomTimes = 18, FixedTopSkillCount = 2, TopSkillCostTimes = 6, NormalBallCount = 15;
inline constexpr int ChallengeTimes = 2, TicketCost = 5, SweepCost = 10, ExtraTimes = 1, ExtraCost = 100;
inline constexpr int LeastSweepLayer = 1, SweepTimes = 2, PerfectPassLayer = 8, NormalPassLayer = 15;
inline constexpr const char* CombatBg = "img_bg_01";
inline constexpr std::array SkillResetTimes{30, 1, 50, 1};
inline constexpr std::array BoxIds{102036, 102037, 102038, 102039, 102040};
}
namespace BattleActivity {
inline constexpr int PeriodDuration = 14, HideHour = 24;
inline constexpr const char* RelicMapPrefix = "Relic";
inline constexpr const char* RelicSupplyEffect = "UpgradeEft";
inline constexpr std::array RelicSkillReplaceCost{0, 20, 40, 80, 160, 320, 400};
}
namespace Relic {
inline constexpr float BaseTileSize = 0.9f, EventTileSize = 0.3f;
inline constexpr std::array CameraYRange{0.2f, 4.5f};
}
namespace VirusHome {
inline constexpr int ChallengeTimesMax = 2;
}
namespace ActivitySwitch {
inline constexpr int RelicDuration = 30;  // days
}
namespace SeasonPass {
inline constexpr int SeasonDays = 28;
inline constexpr int BuyExpPrice = 100;
inline constexpr int DailyTaskExp = 10, WeeklyTaskExp = 20;
inline constexpr std::int64_t StartDateTime = 1711324800;  // 2024-03-25 00:00 UTC
}
namespace Turntable {  // the wheel's lights; seconds and times
inline constexpr int TurnStartFlashNum = 5;
inline constexpr float TurnStartFlashShowTime = 0.12f, TurnStartFlashHideTime = 0.12f;
inline constexpr int TurnStartRotateNum = 1;
inline constexpr float TurnStartMoveTime = 0.005f, TurnStartStayTime = 0.05f;
inline constexpr int IdleTurnFlashNum = 1;
inline constexpr float SelectingMoveTime = 0.005f, SelectingStayTime = 0.08f, SelectedStayTime = 0.5f;
inline constexpr int SelectedIdleNum = 1;
inline constexpr float FlyTime = 0.5f, FlyTimeDur = 0.1f;
inline constexpr float TurnResultIntervalTime = 0.3f, TurnResultShowTime = 0.3f;
}
namespace CityScene2 {  // the city's camera
inline constexpr float DefaultSize = 6, SpeedCoeffient = 0.1f;
}
namespace DailyChallengeConfig {
inline constexpr int RewardAddLayer = 5, RewardAddNum = 0;
}
namespace PlayerConfig {
inline constexpr int ReStartTime = 300;  // seconds
}
namespace Community {
inline constexpr int FacebookAward = 300;  // diamonds
}
namespace RewardLv {
inline constexpr int SettingFacebook = 10000;
}
namespace OldUser {  // the notice for players of the first releases
inline constexpr int RewardDropId = 10109;
inline constexpr const char* AnnouncementLanguageKey_Google = "Notice_text_Google";
inline constexpr const char* AnnouncementLanguageKey_Apple = "Notice_text_Apple";
inline constexpr const char* AnnouncementTitle = "Notice_title";
inline constexpr const char* AnnouncementBtnCaption = "Notice_obtain";
inline constexpr const char* Announcement = "Notice_tips";
inline constexpr int AnnouncementDalyTime = 1000;  // ms
}
namespace Purchase {
inline constexpr int MonthCardBaseId = 2, MonthCardHighId = 3;
}
namespace Ads {  // times a day, and what one gives
inline constexpr int AdDiamondCombatCoin = 30, AdGoldRewarded = 5000;
inline constexpr int AdNormalBox = 1, AdSuperiorBox = 1, AdPetBox = 1;
inline constexpr int TrialSweepAdTimes = 1, AFKADTimes = 1;
}
namespace PiggyBank {
inline constexpr int ConsumeDiamonds = 2000;
}
namespace TaskConfig {
inline constexpr float ArrowTime = 3;
inline constexpr int MinLv = 1, MaxLv = 500, ChapterLv = 2;
inline constexpr float NoOpsTime = 5, ClickInterval = 0.6f;
inline constexpr float ReceiveAnim = 0.2f, UpAnim = 0.2f, ResizeAnim = 0.1f;
}
namespace Equip {
inline constexpr std::array Init{206301, 209301};
inline constexpr std::array ShowValueSkillId{1, 2, 3, 4, 6201, 6202, 6203, 6204};
inline constexpr std::array RoleAnim{4, 6};
}
}

// An item as a preview shows it.
struct CommonItemsShow {
    int ID{};
    std::string IconPath;
    std::string BoardPath;
    int Num{};
    TipNeedType Type{TipNeedType::Items};
};

// What the information window beside an item says.
struct PopUpStruct {
    TipNeedType Type{};
    eng::Vec2 UiPos;
    bool IsPush{};
    int FromId{};
    std::function<void()> GoCallback;
    std::string Name;
    std::string Des;
    std::string From;
    std::vector<int> Obtain;
};

// A card that makes a battle harder or easier.
struct ChallengBuff {
    std::string Icon;
    std::string Name;
    std::string Des;
};

struct PeriodTask {
    int PeriodType{};  // 1 daily, 2 weekly
};
struct OnTaskBuildUpgrade {
    int BuildingCID{}, Lv{};
};
struct OnTaskBuildComplete {
    int BuildingCID{}, BuildingType{};
};
struct OnTecUpgrade {
    int Type{};
};
struct OnCollect {
    int BuildingCid{};
};
struct OnBuildingStartUpgrade {
    int BuildingCid{}, TargetLv{};
};
struct OnWearEquip {
    int Uid{};
    bool IsWear{};
};
struct OnWearPet {
    bool IsWear{};
};
struct OnRelicWin {
    int Layer{};
};
struct OnModEvent {
    int ModType{}, EventType{};
};
struct OnBattleActivityUpdate {
    int ActivityType{};
};
struct OnTaskRoleUpgrade {
    int RoleId{}, Level{};
};
struct ETurnTo {
    int EventId{}, NextTileID{};
};
struct EOpenEventView {
    int EventId{};
    RichOpenViewType OpenType{};
};
struct ESelectEvent {
    int EventId{};
    RichOpenViewType OpenType{};
    int Index{};
};
struct EOpenBuffView {
    std::vector<int> BuffsId;
    RichOpenViewType OpenType{};
};
struct ESelectBuff {
    std::vector<int> BuffsId;
    RichOpenViewType OpenType{};
    int Index{};
};
struct EOpenRandomChooseView {
    RichOpenViewType OpenType{};
};
struct ERandomChooseResult {
    int Result{};
    RichOpenViewType OpenType{};
};
struct EGetBigRichActivity {
    eng::Vec3 StartPos;
    int Activity{};
};

namespace EventConfig {
inline constexpr eng::Event<> StartGuide{101};
inline constexpr eng::Event<> ChangeEvent{201};
inline constexpr eng::Event<> DoubleClickEvent{306};
inline constexpr eng::Event<> ChangeStateEvent{401};
inline constexpr eng::Event<> WareHouseItemChange{503};
inline constexpr eng::Event<ZavUroz::OnBattleActivityUpdate> BattleActivityUpdate{505};
inline constexpr eng::Event<ZavUroz::EGetBigRichActivity> RichActivityGet{506};
inline constexpr eng::Event<> OnArenaTicketChange{705};
inline constexpr eng::Event<> SimLoadingBgm{801};
inline constexpr eng::Event<> BatLoadingBgm{802};
inline constexpr eng::Event<> ResumeSimBgm{803};
inline constexpr eng::Event<ZavUroz::OnTaskBuildUpgrade> OnTaskBuildUpgrade{901};
inline constexpr eng::Event<ZavUroz::OnTaskBuildComplete> OnTaskBuildComplete{902};
inline constexpr eng::Event<> OnMapUnlock{912};
inline constexpr eng::Event<ZavUroz::OnTaskRoleUpgrade> OnRoleUpgrade{918};
inline constexpr eng::Event<ZavUroz::OnCollect> OnCollect{919};
inline constexpr eng::Event<ZavUroz::OnWearEquip> OnWearEquip{920};
inline constexpr eng::Event<ZavUroz::OnBuildingStartUpgrade> OnBuildingStartUpgrade{921};
inline constexpr eng::Event<> OnReceiveLevelReward{922};
inline constexpr eng::Event<> OnWearChip{924};
inline constexpr eng::Event<> OnSyntheticChip{925};
inline constexpr eng::Event<> OnQuickReward{926};
inline constexpr eng::Event<ZavUroz::OnWearPet> OnWearPet{927};
inline constexpr eng::Event<> OnSyntheticPet{928};
inline constexpr eng::Event<> OnPetIntoBattle{929};
inline constexpr eng::Event<> OnPetUpgrade{930};
inline constexpr eng::Event<> OnTrialTowerWin{931};
inline constexpr eng::Event<ZavUroz::OnRelicWin> OnRelicWin{933};
inline constexpr eng::Event<ZavUroz::OnModEvent> OnModEvent{934};
inline constexpr eng::Event<> OnTeamUpSettle{944};
inline constexpr eng::Event<> Check{1501};
}

class TrialTowerData : public DataBlock {
public:
    TrialTowerData() : DataBlock("TrialTower_DB") {}
    void ResetData() {  // each day
        for (auto* today : {&SweepTimes, &IsConfirmSkill, &FailedTimes, &SkillRandomTimes, &RepetLayerTimesToday,
                            &InitLayerToday, &ExtraTimes})
            *today = 0;
        SweepAdTimes = 1;
        Skills = {};
    }

    Prop<int> SweepTimes{this, "SweepTimes"}, SweepAdTimes{this, "SweepAdTimes", 1};
    Prop<int> IsConfirmSkill{this, "IsConfirmSkill"}, FailedTimes{this, "FailedTimes"};
    Prop<int> SkillRandomTimes{this, "SkillRandomTimes"}, MaxLayer{this, "MaxLayer"};
    Prop<int> CurScore{this, "CurScore"}, CurboxLv{this, "CurboxLv", 1};
    Prop<std::vector<int>> Skills{this, "Skills"};
    Prop<int> RepetLayerTimesToday{this, "RepetLayerTimesToday"}, InitLayerToday{this, "InitLayerToday"};
    Prop<int> ExtraTimes{this, "ExtraTimes"};
};

class VirusHomeData : public DataBlock {
public:
    VirusHomeData() : DataBlock("VirusHome_DB") {}
    void ResetData() { CurDayTimes = 0; }  // each day

    Prop<int> LevelMax{this, "LevelMax", 1}, CurDayTimes{this, "CurDayTimes"};
};

class TConfigData : public DataBlock {
public:
    TConfigData() : DataBlock("ConfigDATA") {}
    Prop<int> BuildingMaxCnt{this, "BuildingMaxCnt"};
};
}
