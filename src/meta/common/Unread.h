#pragma once

#include "data/DataBlock.h"

#include <array>

// Numbers, events and records of features that rest: a trial tower, a dice board, pets, equipment, buildings. Stored
// data and tables keep their places for them, and nothing reads these today.
namespace ZavUroz {

enum class EPetType { Common = 1, Mechanical, Mutant };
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
namespace Equip {
inline constexpr std::array Init{206301, 209301};
inline constexpr std::array ShowValueSkillId{1, 2, 3, 4, 6201, 6202, 6203, 6204};
inline constexpr std::array RoleAnim{4, 6};
}
}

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
inline constexpr eng::Event<ZavUroz::OnBattleActivityUpdate> BattleActivityUpdate{505};
inline constexpr eng::Event<ZavUroz::EGetBigRichActivity> RichActivityGet{506};
inline constexpr eng::Event<ZavUroz::OnTaskBuildUpgrade> OnTaskBuildUpgrade{901};
inline constexpr eng::Event<ZavUroz::OnTaskBuildComplete> OnTaskBuildComplete{902};
inline constexpr eng::Event<> OnMapUnlock{912};
inline constexpr eng::Event<ZavUroz::OnTaskRoleUpgrade> OnRoleUpgrade{918};
inline constexpr eng::Event<ZavUroz::OnCollect> OnCollect{919};
inline constexpr eng::Event<ZavUroz::OnWearEquip> OnWearEquip{920};
inline constexpr eng::Event<ZavUroz::OnBuildingStartUpgrade> OnBuildingStartUpgrade{921};
inline constexpr eng::Event<> OnWearChip{924};
inline constexpr eng::Event<> OnSyntheticChip{925};
inline constexpr eng::Event<ZavUroz::OnWearPet> OnWearPet{927};
inline constexpr eng::Event<> OnSyntheticPet{928};
inline constexpr eng::Event<> OnPetIntoBattle{929};
inline constexpr eng::Event<> OnPetUpgrade{930};
inline constexpr eng::Event<> OnTrialTowerWin{931};
inline constexpr eng::Event<ZavUroz::OnRelicWin> OnRelicWin{933};
inline constexpr eng::Event<ZavUroz::OnModEvent> OnModEvent{934};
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
