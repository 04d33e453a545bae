#include "meta/garden/GardenManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/common/Chance.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"
#include "meta/tasks/Define.h"
#include "meta/tasks/TaskManager.h"

#include <cmath>
#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr const char* harvested = "plant_harvest";  // reasons, for analytics
constexpr const char* watered = "SpeedUp";
constexpr int firstTime = 100000;  // Unix seconds: whatever is below is no time

GlobalValue Setting(GlobalConfig key) { return DataManager::GlobalCfgs(key); }
const GardenHeroCfg* RowOf(int plant) { return TableManager::Ins().Find<GardenHeroCfg>(plant); }

ItemCounts Open(IdAndCount reward) {
    ItemCounts items;
    if (reward.id) items[reward.id] = reward.count;
    return RewardTools::CalRandomItems(items);
}

}

int GetRewardQuality(const GardenHeroCfg& row, bool isGuidePlant) {
    const auto& chances = row.ExtraRewardProbability;
    if (isGuidePlant) return int(chances.size()) + 1;
    std::vector<int> weights{10000};
    for (const int chance : chances) {
        weights[0] -= chance;
        weights.push_back(chance);
    }
    return CommonTools::WeightRandom(weights) + 1;
}

RipeLook LookOfRipe(int heroId, int quality) {
    const auto* hero = TableManager::Ins().Row<HeroCfg>(heroId);
    const auto* look = hero ? TableManager::Ins().Row<HeroFightCfg>(hero->HeroFightStarID) : nullptr;
    if (!look || look->HeroStarModel.empty()) return {};
    const int star = std::clamp(quality, 1, int(look->HeroStarModel.size()));
    return {.Model = look->HeroStarModel[std::size_t(star) - 1], .Star = star};
}

GardenManager::GardenManager()
    : Data(LocalDataManager::Ins().GetData<GardenData>()),
      stages_(Setting(GlobalConfig::GardenPlantGrowthProgressEach).Ints()) {
    for (const int stage : stages_) total_ += stage;
    auto& ledger = SimDataManager::Ins();
    ledger.OnKind(RewardType::Bee, [this](int, int count) { AddBees(count); });
    ledger.OnKind(RewardType::Flowerpot, [this](int, int count) { AddPots(count); });
}

void GardenManager::Init() {
    ProcessOldUser();
    TimeManager::Ins().WhenSet([this] { Changed(); });  // before that no bee can be given other work
}

// ---- Growth ----

std::int64_t GardenManager::GetProgress(const PlantData& plant) const {
    std::int64_t grown = 0;
    const auto& time = TimeManager::Ins();
    if (time.IsSet() && plant.EventUTCTime >= firstTime)
        grown = std::max<std::int64_t>(0, time.GetCurSeconds() - plant.EventUTCTime) * plant.BeeCount;
    return std::max<std::int64_t>(plant.EventProgress + grown, plant.Progress);
}

// A plant that stands exactly at the end of a period is still in it: its bees bring the next point. Without any, water
// has done it all.
int GardenManager::GetPeriod(const PlantData& plant, std::int64_t progress) const {
    if (!total_) return plant.Period;  // without its periods it stands still
    if (progress >= total_ && !plant.BeeCount) return int(EPlantState::Ripe);
    std::int64_t end = 0;
    for (std::size_t i = 0; i < stages_.size(); i++)
        if ((end += stages_[i]) >= progress) return int(i);
    return int(EPlantState::Ripe);
}

Growth GardenManager::GetGrowth(int pot) const {
    const auto* plant = GetPlantData(pot);
    if (!plant || !plant->IsHasPlant()) return {.Seconds = eng::clampInt(double(total_))};
    if (!total_) return {.HasPlant = true};
    const std::int64_t progress = GetProgress(*plant);
    return {.Part = progress >= total_ ? 1 : std::min(float(progress) / float(total_), .999f),
            .Seconds = eng::clampInt(double((total_ - progress) / std::max(1, plant->BeeCount))),
            .HasPlant = true};
}

bool GardenManager::CanHarvest(int pot) const {
    const auto* plant = GetPlantData(pot);
    return plant && plant->Period == int(EPlantState::Ripe);
}

PlantData* GardenManager::Edit(int pot) { return Data.Plants->has(pot) ? Data.Plants.Edit().find(pot) : nullptr; }

// From now on it grows from here.
void GardenManager::SetProgress(PlantData& plant, std::int64_t progress) {
    plant.Progress = plant.EventProgress = eng::clampInt(double(progress));
    plant.Period = GetPeriod(plant, progress);
    if (TimeManager::Ins().IsSet()) plant.EventUTCTime = int(TimeManager::Ins().GetCurSeconds());
}

void GardenManager::Update(float) {
    const auto& time = TimeManager::Ins();
    if (!total_ || !time.IsSet() || std::exchange(checkedAt_, time.GetCurSeconds()) == time.GetCurSeconds()) return;
    std::vector<int> changed;
    for (const auto& [pot, plant] : *Data.Plants) {
        const bool isNews = GetPeriod(plant, GetProgress(plant)) > plant.Period || plant.EventUTCTime < firstTime ||
                            CommonTools::IsAhead(plant.EventUTCTime);
        if (plant.IsHasPlant() && isNews) changed.push_back(pot);
    }
    for (const int pot : changed) SetProgress(*Edit(pot), GetProgress(*GetPlantData(pot)));
    if (!changed.empty()) Changed();
}

// While he is out in a battle the bees work twice as hard: when he comes home, that time counts once more.
void GardenManager::EnterScene(BaseScene* scene) {
    if (scene->Name != SceneConfig::SimSceneName) return;
    const auto seconds = std::int64_t(eng::ins<eng::Time>().realNow - leftAt_);
    for (auto& [pot, plant] : Data.Plants.Edit())
        if (plant.IsHasPlant()) SetProgress(plant, GetProgress(plant) + seconds * plant.BeeCount);
    Changed();
}

void GardenManager::ExitScene(BaseScene* scene) {
    if (scene->Name == SceneConfig::SimSceneName) leftAt_ = eng::ins<eng::Time>().realNow;
}

// ---- What the player does ----

void GardenManager::Keep() {
    LocalDataManager::Ins().CheckSave();
    Changed();
}

bool GardenManager::HasEmptyPot() const {
    return std::ranges::any_of(*Data.Plants, [](const auto& pot) { return !pot.value.IsHasPlant(); });
}

bool GardenManager::GrowPlant(int pot, int plant, bool isGuidePlant) {
    const auto* now = GetPlantData(pot);
    const auto* row = RowOf(plant);
    if (!now || now->IsHasPlant() || !row) {
        eng::log(eng::Level::Error, fmt::format("AddPlant error: nothing can be sown in pot {}, id : {}", pot, plant));
        return false;
    }
    auto& sown = *Edit(pot);
    sown = {.ID = pot, .PlantID = plant, .BeeCount = sown.BeeCount, .Quality = GetRewardQuality(*row, isGuidePlant)};
    SetProgress(sown, 0);
    Keep();
    return true;
}

bool GardenManager::HarvestPlant(int pot) {
    if (!CanHarvest(pot)) {
        eng::log(eng::Level::Error, fmt::format("无此花盆数据 {} (nothing is ripe in this pot)", pot));
        return false;
    }
    const PlantData ripe = *GetPlantData(pot);
    const auto* row = TableManager::Ins().Row<GardenHeroCfg>(ripe.PlantID);
    if (!row || !row->BasicReward.id) return false;  // it stays ripe until its table is there again
    const int quality = std::max(1, ripe.Quality);
    ItemCounts basic = Open(row->BasicReward), extra;
    if (quality > 1 && std::size_t(quality) <= row->ExtraReward.size() + 1)
        extra = Open(row->ExtraReward[std::size_t(quality) - 2]);

    *Edit(pot) = {.ID = pot, .BeeCount = ripe.BeeCount};
    Changed();  // he has left his pot
    RewardTools::ReceiveCommonItemDict(extra, harvested);
    RewardTools::ReceiveCommonItemDict(basic, harvested);
    eng::ins<eng::Events>().send(EventConfig::OnPlantHarvest);
    Harvest harvest{.Pot = pot,
                    .Hero = row->HeroID,
                    .Quality = quality,
                    .Basic = RewardTools::CommonItemDict2RewardShowList(basic),
                    .Extra = RewardTools::CommonItemDict2RewardShowList(extra)};
    ta::FarmPlantGain gain{
        .gain_gardenplant_id = ripe.PlantID, .gain_gardenplant_quality = quality, .plant_gain_reward = {}};
    RewardTools::MergeIntDic(basic, extra);
    for (const auto& [item, count] : basic) gain.plant_gain_reward.push_back({item, count});
    TASDK::Ins().Track(gain);
    GrowPlant(pot, ripe.PlantID);
    Displays::Ins().AfterSave([harvest = std::move(harvest)] {
        if (const auto& show = GardenDisplays::Ins().Gathered) show(harvest);
    });
    return true;
}

bool GardenManager::UprootPlant(int pot) {
    const auto* plant = GetPlantData(pot);
    if (!plant || !plant->IsHasPlant()) return false;
    const bool hadBees = plant->BeeCount > 0;
    *Edit(pot) = {.ID = pot};
    Keep();
    if (hadBees) eng::ins<eng::Events>().send(EventConfig::OnBeeAllocate);
    return true;
}

// What has grown with the old number of bees can only be told by somebody who knows how late it is.
bool GardenManager::CanAllocateBee(int pot, bool isAdd) const {
    const auto* plant = GetPlantData(pot);
    if (!plant || !plant->IsHasPlant()) return false;
    if (!TimeManager::Ins().IsSet() && plant->EventUTCTime >= firstTime) return false;
    if (!isAdd) return plant->BeeCount > 0;
    return plant->BeeCount < Setting(GlobalConfig::GardenOnePlantMaxBee).Int() && Data.GetFreeBeeCount() > 0;
}

bool GardenManager::AllocateBee(int pot, bool isAdd) {
    if (!CanAllocateBee(pot, isAdd)) return false;
    auto& plant = *Edit(pot);
    SetProgress(plant, GetProgress(plant));
    plant.BeeCount += isAdd ? 1 : -1;
    Keep();
    eng::ins<eng::Events>().send(EventConfig::OnBeeAllocate);
    return true;
}

// The highest form of each kind of hero stands for all of them.
std::vector<int> GardenManager::GetEnablePlants() const {
    constexpr int heroOfStory = 511999;
    std::map<int, int> highest;  // by HeroType
    for (const auto& hero : TableManager::Ins().Rows<HeroCfg>())
        if (hero.ID != heroOfStory) highest[hero.HeroType] = std::max(highest[hero.HeroType], hero.ID);
    const auto grows = [this](int plant) {
        return std::ranges::any_of(*Data.Plants, [plant](const auto& pot) { return pot.value.PlantID == plant; });
    };
    std::vector<int> plants;
    for (const auto& [uid, hero] : *HeroSystemData::Ins().AllHeros) {
        const auto* config = hero.Config();
        if (!config || !highest.contains(config->HeroType)) continue;
        const int stands = std::exchange(highest[config->HeroType], 0);  // each kind once
        for (const auto& plant : TableManager::Ins().Rows<GardenHeroCfg>())
            if (stands && plant.HeroID == stands && !grows(plant.ID)) plants.push_back(plant.ID);
    }
    return plants;
}

// ---- Water ----

int GardenManager::GetWaterPrice() { return Setting(GlobalConfig::GardenPlantGrowthSpeedUpCost).Int(); }
int GardenManager::GetWaterTimes() { return Setting(GlobalConfig::GardenOnePlantSpeedUpNum).Int(); }

int GardenManager::GetWaterTimesLeft(int pot) const {
    const auto* plant = GetPlantData(pot);
    const bool isThirsty = plant && plant->IsHasPlant() && !CanHarvest(pot);
    return isThirsty ? std::max(0, GetWaterTimes() - plant->SpeedUpTimes) : 0;
}

void GardenManager::FastGrowPlant(int pot, bool isFilm) {
    auto* plant = Edit(pot);
    if (!plant || !plant->IsHasPlant()) return;
    const double more = double(total_) * Setting(GlobalConfig::GardenPlantGrowthIncreasedProgress).Int() / 10000;
    plant->SpeedUpTimes += 1;
    SetProgress(*plant, GetProgress(*plant) + std::int64_t(std::ceil(more)));
    TASDK::Ins().Track(ta::FarmPlantAccelerate{
        .accelerate_type = isFilm ? 0 : 1, .accelerate_pot_id = pot, .accelerate_gardenplant_id = plant->PlantID});
    Keep();
}

bool GardenManager::BuyWater(int pot) {
    if (!GetWaterTimesLeft(pot) || !SimTools::SpendOrExplain(ItemId::Diamond, GetWaterPrice(), watered)) return false;
    FastGrowPlant(pot, false);
    return true;
}

eng::Task<bool> GardenManager::WatchForWater(int pot) {
    if (!GetWaterTimesLeft(pot)) co_return false;
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_speedUp"});
    co_return co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("AD_WATCH_Planting"), [this, pot] { FastGrowPlant(pot, true); });
}

void GardenManager::SetGuidePlantInfo(int pot, int left) {
    auto* plant = Edit(pot);
    if (!plant || !plant->IsHasPlant()) return;
    SetProgress(*plant, total_ - left);
    Keep();
}

// ---- What he gets ----

void GardenManager::AddBees(int count) {
    Data.AllBeeCount += count;
    TASDK::Ins().Track(ta::FarmUnlockBee{.unlock_bee_num = count,
                                         .bee_num = Data.AllBeeCount,
                                         .pot_num = int(Data.Plants->size()),
                                         .main_level_id = SimDataManager::Ins().LevelDB.CurrentLevel});
    Changed();  // each plant could have it
}

void GardenManager::AddPots(int count) {
    for (int i = 0; i < count; i++) {
        const int pot = int(Data.Plants->size());
        Data.Plants.Edit()[pot] = {.ID = pot};
        TASDK::Ins().Track(ta::FarmUnlockPot{
            .pot_num = pot + 1, .task_main_chapter = TaskManager::Ins().Data.Chapter, .bee_num = Data.AllBeeCount});
    }
}

// Who has won levels before they gave bees gets them now.
void GardenManager::ProcessOldUser() {
    if (Data.OldUser == 1) return;
    const int level = SimDataManager::Ins().LevelDB.CurrentLevel;
    int owed = 0;
    for (const auto& row : TableManager::Ins().Rows<XLevelCfg>()) {
        if (row.ID >= level) break;
        const auto* drop = row.FirstReward > 0 ? TableManager::Ins().Find<DropCfg>(row.FirstReward) : nullptr;
        if (!drop) continue;
        for (const auto& [item, count] : drop->FixDrop)
            if (item == Setting(GlobalConfig::GardenItemsBeeID).Int()) owed += count;
    }
    if (owed > 0) Data.AllBeeCount = std::max<int>(Data.AllBeeCount, owed);
    Data.OldUser = 1;
    TASDK::Ins().Track(ta::FarmUnlockBee{.unlock_bee_num = owed,
                                         .bee_num = Data.AllBeeCount,
                                         .pot_num = int(Data.Plants->size()),
                                         .main_level_id = level});
}

}
