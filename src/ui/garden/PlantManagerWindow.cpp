#include "ui/garden/PlantManagerWindow.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/GameRules.h"
#include "meta/common/Times.h"
#include "meta/garden/GardenManager.h"
#include "meta/guide/Define.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(PlantManager, "PlantManagerWin", UILayer::PopWin, CacheTime::Max)
static const Listed garden{CityEntry{.System = PlayerSystemUnlock::Garden,
                                     .Open = [] { UIManager::Ins().ShowWindow<PlantManagerPresenter>(); }}};

namespace {

constexpr int guidePlant = 1;  // GardenHeroCfg
constexpr float packetHeight = 366, aroundPackets = 402;

GardenManager& Garden() { return GardenManager::Ins(); }

void DrawPlant(eng::ui::Component& picture, int pot) {
    const auto& plant = *Garden().GetPlantData(pot);
    const auto* row = plant.IsHasPlant() ? TableManager::Ins().Row<GardenHeroCfg>(plant.PlantID) : nullptr;
    const bool isRipe = row && Garden().CanHarvest(pot);
    const int period = std::min(plant.Period, int(EPlantState::MiniRipe));
    picture.set({{"colour", pot % 2}, {"stage", !row ? 0 : isRipe ? 1 + int(EPlantState::Ripe) : 1 + period}});
    if (!row) return;
    const auto look = LookOfRipe(row->HeroID, plant.Quality);
    picture.set("icon", isRipe ? fmt::format("{}@{}", look.Model, look.Star) : row->PlantHeroIcon);
}

// How much it gives shows at the harvest.
void DrawReward(eng::ui::Component& around, const GardenHeroCfg& plant) {
    const int reward = plant.BasicReward.id ? plant.BasicReward.id : ItemId::Gold;
    around.set("gives/reward_loader", RewardTools::GetRewardShowById(reward).Icon);
}

void DrawHero(eng::ui::Component& around, const HeroCfg& hero) {
    around.set({{"rare", hero.Rarity > 0},
                {"part/type", hero.CampType},
                {"part/icon", CommonTools::GetFamilyIcon(hero.CampType)}});
}

}

void PlantManagerPresenter::OnCreated() {
    view->sort->click.set([this] {
        byProgress_ = !byProgress_;
        Sort();
        Refresh();
    });
    view->uproot->click.set([this] {
        auto& mode = view->content->pages("uproot");
        mode.set(1 - mode.page());
        Refresh();
    });
    for (auto* panel : {&*view->seeds, &*view->water, &*view->sure}) {
        panel->get("close_btn").click.set([this] { ClosePanels(); });
    }
    view->sure->get("cancel_btn").click.set([this] { ClosePanels(); });
    view->sure->get("confirm_btn").click.set([this] {
        view->content->pages("uproot").set(0);
        Garden().UprootPlant(pot_);
        ClosePanels();
    });
    view->water->get("diamond_btn").click.set([this] {
        ClosePanels();
        Garden().BuyWater(pot_);
    });
    PrepareGuide();
}

void PlantManagerPresenter::OnOpened() {
    before_.clear();
    for (const auto& [pot, plant] : *Garden().Data.Plants) before_[pot] = {plant.PlantID, plant.BeeCount};
    guideProgress_ = -1;
    view->content->pages("uproot").set(0);
    OnTap(view->water->get("ad_btn"), [this] { return Watch(); });
    ClosePanels();
    Sort();
    Refresh();
    changed_ = Garden().Changed.on([this] { Refresh(); });
}

void PlantManagerPresenter::OnClosed() {
    changed_.off();
    ta::FarmPlantChange report{.garden_list = {}};
    bool isChanged = false;
    for (const int pot : pots_) {
        const auto& plant = *Garden().GetPlantData(pot);
        const auto before = before_.find(pot);
        isChanged |= before != before_.end() && before->second != std::pair(plant.PlantID, plant.BeeCount);
        report.garden_list.push_back({.pot_id = pot, .gardenplant_id = plant.PlantID, .bee_plan = plant.BeeCount});
    }
    if (isChanged) TASDK::Ins().Track(report);
}

void PlantManagerPresenter::OnUpdate(float dt) {
    timer_ += dt;
    if (timer_ >= 1) {
        timer_ -= 1;
        for (int i = 0; i < std::ssize(pots_); i++)
            if (auto* row = view->pots->item(i)) DrawProgress(*row, pots_[std::size_t(i)]);
    }
    // The bar that the tutorial points at goes as soon as the plant is ripe.
    if (guideProgress_ < 0 || ((guideProgress_ -= dt) > 0 && !Garden().CanHarvest(pot_))) return;
    guideProgress_ = -1;
    if (!Garden().CanHarvest(pot_)) Garden().SetGuidePlantInfo(pot_, -1);  // nobody knows how late it is
    eng::ins<eng::Events>().send(EventConfig::CompleteGuide);
}

// ---- The pots ----

PlantManagerPresenter::EPotState PlantManagerPresenter::StateOf(const PlantData& plant) {
    if (!plant.IsHasPlant()) return EPotState::Empty;
    if (Garden().CanHarvest(plant.ID)) return EPotState::Finished;
    return plant.BeeCount ? EPotState::Growing : EPotState::Pause;
}

// Only when he asks for it: a pot that was harvested stays under his finger.
void PlantManagerPresenter::Sort() {
    pots_.clear();
    for (const auto& [pot, plant] : *Garden().Data.Plants) pots_.push_back(pot);
    std::ranges::sort(pots_);
    const auto grown = [](int pot) { return Garden().GetProgress(*Garden().GetPlantData(pot)); };
    if (byProgress_) std::ranges::stable_sort(pots_, std::greater{}, grown);
}

void PlantManagerPresenter::Refresh() {
    const auto& data = Garden().Data;
    const auto empty = std::ranges::count_if(*data.Plants, [](const auto& pot) { return !pot.value.IsHasPlant(); });
    const int idle = data.GetFreeBeeCount(), most = view->content->pages("idle").count - 1;
    const int allPots = DataManager::GlobalCfgs(GlobalConfig::GardenPlanterMax).Int();
    constexpr int few = 3;  // they leave room on the paper
    view->content->set({{"idle", std::min(idle, most)},
                        {"few", std::ssize(pots_) <= few},
                        {"act_com/pots/pot_num_text", fmt::format("{}/{}", empty, pots_.size())},
                        {"act_com/bees/bee_num_text", fmt::format("{}/{}", idle, *data.AllBeeCount)},
                        {"act_com/des_text", Text(std::ssize(pots_) == allPots ? "Garden_Management_PlanterTips_2"
                                                                               : "Garden_Management_PlanterTips_1")},
                        {"act_com/sort_btn",
                         Text(byProgress_ ? "Garden_Management_SortingRules_2" : "Garden_Management_SortingRules_1")}});
    view->pots->setItems(pots_, [this](eng::ui::Component& row, int pot) { DrawPot(row, pot); });
}

void PlantManagerPresenter::DrawPot(eng::ui::Component& row, int pot) {
    const auto& plant = *Garden().GetPlantData(pot);
    row.set({{"potstate", StateOf(plant)}, {"uproot", view->content->pages("uproot").page()}});
    DrawPlant(row.get<eng::ui::Component>("pot"), pot);
    for (const auto* name : {"btn_bg", "grow_btn"}) row.get(name).click.set([this, pot] { ShowPlantsCom(pot); });
    row.get("harvest_btn").click.set([pot] { Garden().HarvestPlant(pot); });
    row.get("delete_btn").click.set([this, pot] {
        if (!Garden().GetPlantData(pot)->IsHasPlant()) return;
        DrawPlant(view->sure->get<eng::ui::Component>("pot"), pot);
        OpenPanel(*view->sure, pot);
    });
    const auto* config = plant.IsHasPlant() ? TableManager::Ins().Row<GardenHeroCfg>(plant.PlantID) : nullptr;
    if (!config) return;

    DrawReward(row, *config);
    if (const auto* hero = TableManager::Ins().Row<HeroCfg>(config->HeroID)) DrawHero(row, *hero);
    auto& places = row.get<eng::ui::List>("bees");
    for (int i = 0; i < places.itemCount(); i++) places.item(i)->get("bee").visible = i < plant.BeeCount;
    for (const bool isAdd : {true, false}) {
        auto& button = row.get(isAdd ? "add_bee_btn" : "reduce_bee_btn");
        button.grey = !Garden().CanAllocateBee(pot, isAdd);
        button.click.set([pot, isAdd] {
            if (Garden().AllocateBee(pot, isAdd)) SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
        });
    }
    const int times = Garden().GetWaterTimesLeft(pot);
    row.set("fast_grow_btn/times_text", fmt::format("({}/{})", times, GardenManager::GetWaterTimes()));
    row.get("fast_grow_btn").grey = times == 0;
    row.get("fast_grow_btn").click.set([this, pot] { ShowWater(pot); });
    DrawProgress(row, pot);
}

void PlantManagerPresenter::DrawProgress(eng::ui::Component& row, int pot) {
    const auto growth = Garden().GetGrowth(pot);
    if (!growth.HasPlant) return;
    const bool isPaused = Garden().GetPlantData(pot)->BeeCount == 0;
    row.set({{"progress_bg_loader", growth.Part * 100},
             {"progress_bg_loader/title", isPaused ? Text("Garden_Management_Progress_1")
                                                   : Text("Garden_Management_HarvestTime") +
                                                         CommonTools::GetRemainFormatTimeSecond(growth.Seconds)}});
}

// ---- What opens over them ----

void PlantManagerPresenter::OpenPanel(eng::ui::Component& panel, int pot) {
    pot_ = pot;
    ClosePanels();
    view->mask->visible = panel.visible = true;
    view->content->transition("open_child").play();
    eng::ins<eng::ui::Ui>().dropEcho();  // it sows, pays or digs up where he has touched
}

void PlantManagerPresenter::ClosePanels() {
    view->mask->visible = view->seeds->visible = view->water->visible = view->sure->visible = false;
}

void PlantManagerPresenter::ShowPlantsCom(int pot) {
    OpenPanel(*view->seeds, pot);
    const auto plants = Garden().GetEnablePlants();
    view->seeds->height = aroundPackets + packetHeight * float((std::max<std::size_t>(plants.size(), 1) + 2) / 3);
    view->seeds->y = (view->content->height - view->seeds->height) / 2 + 26;  // the title stands above it
    auto& packets = view->seeds->get<eng::ui::List>("plant_list");
    packets.setItems(plants, [this](eng::ui::Component& packet, int plant) {
        const auto& config = *TableManager::Ins().Row<GardenHeroCfg>(plant);
        const auto* hero = TableManager::Ins().Row<HeroCfg>(config.HeroID);
        if (!hero) return;
        packet.set(
            {{"hero_loader", config.PlantHeroIcon}, {"name_text", Text(hero->HeroName)}, {"family", hero->CampType}});
        DrawHero(packet, *hero);
        DrawReward(packet, config);
        packet.click.set([this, plant] { Grow(plant, false); });
    });
    PopIn(packets, {.BetweenMs = 40});
}

void PlantManagerPresenter::Grow(int plant, bool isGuidePlant) {
    if (Garden().GrowPlant(pot_, plant, isGuidePlant)) SoundManager::Ins().PlayEft(SoundNameDefine::BattleMix);
    ClosePanels();
}

void PlantManagerPresenter::ShowWater(int pot) {
    if (!Garden().GetWaterTimesLeft(pot)) return;
    const int part = DataManager::GlobalCfgs(GlobalConfig::GardenPlantGrowthIncreasedProgress).Int();
    view->water->set("des_text", eng::fill(Text("Garden_Planting_SpeedUp_Tips"), eng::number(part / 100.) + "%"));
    ShowPrice(view->water->get<eng::ui::Component>("diamond_btn/price"), ItemId::Diamond,
              GardenManager::GetWaterPrice());
    DrawPlant(view->water->get<eng::ui::Component>("stage/pot"), pot);
    OpenPanel(*view->water, pot);
}

eng::Task<> PlantManagerPresenter::Watch() {
    ClosePanels();
    co_await Garden().WatchForWater(pot_);
}

// ---- The tutorial sows, sends a bee, watches the plant and harvests ----

eng::ui::Node* PlantManagerPresenter::PartOf(std::string_view name) {
    const auto place = std::ranges::find(pots_, pot_);
    auto* row = place == pots_.end() ? nullptr : view->pots->item(int(place - pots_.begin()));
    return row ? row->find(name) : nullptr;
}

void PlantManagerPresenter::PrepareGuide() {
    NamePart("GetGuideSowBtn", [this] {
        const auto isEmpty = [](int pot) { return !Garden().GetPlantData(pot)->IsHasPlant(); };
        const auto empty = std::ranges::find_if(pots_, isEmpty);
        pot_ = empty == pots_.end() ? 0 : *empty;
        return PartOf("grow_btn");
    });
    Expose("OnGuideSowBtnClick", [this] { ShowPlantsCom(pot_); });
    NamePart("GetGuidePeaSeedBtn", [this]() -> eng::ui::Node* {
        auto& packets = view->seeds->get<eng::ui::List>("plant_list");
        const auto plants = Garden().GetEnablePlants();
        const auto place = std::ranges::find(plants, guidePlant);
        auto* packet = packets.item(place == plants.end() ? 0 : int(place - plants.begin()));
        return packet ? packet->find("n8") : nullptr;
    });
    Expose("OnGuidePeaSeedClick", [this] { Grow(guidePlant, true); });
    NamePart("GetGuidePeaSeedAddBeeBtn", [this] { return PartOf("add_bee_btn"); });
    Expose("OnGuidePeaSeedAddBeeClick", [this] {
        constexpr int left = 2;  // points: one bee needs as many seconds
        if (auto* button = PartOf("add_bee_btn")) button->fireClick();
        Garden().SetGuidePlantInfo(pot_, left);
    });
    NamePart("GetGuidePeaSeedProBtn", [this] {
        constexpr float seconds = 3;
        if (guideProgress_ < 0) guideProgress_ = seconds;
        return PartOf("progress_bg_loader");
    });
    Expose("OnGuidePeaSeedProClick", [] {});
    NamePart("GetGuidePeaHarvestBtn", [this] { return PartOf("harvest_btn"); });
    Expose("OnGuidePeaHarvestClick", [this] {
        if (auto* button = PartOf("harvest_btn")) button->fireClick();
    });
    NamePart("GetGuideCloseBtn", [this]() -> eng::ui::Node* { return &*view->close; });
    Expose("OnGuideCloseClick", [this] { Close(); });
}

}
