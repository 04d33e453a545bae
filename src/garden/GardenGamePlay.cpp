#include "garden/GardenGamePlay.h"

#include "engine/draw/draw.h"
#include "engine/text.h"
#include "engine/ui/root.h"
#include "framework/GameFacade.h"
#include "framework/PathConfig.h"
#include "garden/Bee.h"
#include "garden/Cameras.h"
#include "garden/Flowerpot.h"
#include "meta/garden/GardenManager.h"
#include "meta/guide/GuideManager.h"
#include "meta/player/PlayerManager.h"

#include <fmt/format.h>

namespace garden {
BEHAVIOUR(GardenGamePlay)

using eng::Vec2;

void GardenGamePlay::onStart() {
    auto& scene = eng::ins<eng::Scene>();
    view_ = object->getDown<TouchCameraControl>();
    camera_ = scene.camera() ? scene.camera()->object->get<FollowCamera>() : nullptr;
    auto& garden = GardenManager::Ins();
    for (const auto& [pot, plant] : *garden.Data.Plants) Create(pot, false);

    auto& guide = GuideManager::Ins();
    subs_.push_back(garden.Changed.on([this] {
        for (auto* pot : pots_) pot->Refresh();
    }));
    subs_.push_back(garden.NewPots.on([this] { WelcomeNewPots(); }));
    subs_.push_back(guide.OnPlace(GuidePlace::EmptyFlowerpot, [this] { return ShowEmptyPot(); }));
    subs_.push_back(EventController::Ins().on(eng::TextEvent<>{GuideAct::OpenPlants}, [] {
        if (const auto& show = GardenDisplays::Ins().Pots) show();
    }));
}

// ---- Pots ----

Flowerpot* GardenGamePlay::Find(int pot) const {
    const auto found = std::ranges::find(pots_, pot, &Flowerpot::ID);
    return found == pots_.end() ? nullptr : *found;
}

bool GardenGamePlay::Create(int pot, bool isNew) {
    auto* place = object->child("Flowerpots/" + std::to_string(pot));
    if (!place) {
        eng::log(eng::Level::Error, fmt::format("{}位无花盆点位 (the garden has no place for this pot)", pot));
        return false;
    }
    if (isNew && view_) view_->CameraMoveTo(place->worldAt());
    auto& made = eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(PathConfig::FlowerpotSpinePath), place);
    pots_.push_back(made.get<Flowerpot>());
    pots_.back()->Begin(*this, pot, isNew);
    ShowPlaces();
    return true;
}

// Where pots can come: a few places at first, and more of them once those are taken.
void GardenGamePlay::ShowPlaces() {
    const int pots = int(pots_.size()), end = pots < 7 ? 7 : pots < 12 ? 12 : 100;
    for (auto* place : object->child("Flowerpots")->children())
        if (auto* ground = place->child("Ground")) ground->setActive(eng::parseInt(place->name) < end);
}

void GardenGamePlay::WelcomeNewPots() {
    for (const auto& [pot, plant] : *GardenManager::Ins().Data.Plants)
        if (!Find(pot)) Create(pot, true);
}

void GardenGamePlay::Click(int pot) {
    auto& player = PlayerManager::Ins();
    SystemUnlockStruct why;
    if (!player.CheckSystemUnlock(PlayerSystemUnlock::Garden, &why, true))
        return void(player.SystemUnlockHud(why, true, true));
    auto& garden = GardenManager::Ins();
    const auto* plant = garden.GetPlantData(pot);
    if (plant && plant->Period == int(EPlantState::Ripe))
        garden.HarvestPlant(pot);
    else if (const auto& show = GardenDisplays::Ins().Pots)
        show();
}

std::optional<Vec2> GardenGamePlay::ShowEmptyPot() {
    const auto empty = std::ranges::find_if(pots_, &Flowerpot::IsEmpty);
    if (empty == pots_.end()) return {};
    const eng::Vec3 place = (*empty)->object->worldAt();
    if (view_) view_->CameraMoveTo(place);
    if (camera_ && !camera_->IsThere()) return {};
    return eng::ins<eng::ui::Ui>().root().fromWorld(place);
}

// ---- Bees ----

Bee& GardenGamePlay::NewBee(Vec2 pot) {
    auto& chance = eng::ins<eng::LookRandom>();
    Bee* bee{};
    if (resting_.empty()) {
        auto& made = eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(PathConfig::BeeSpinePath), object);
        bee = made.get<Bee>();
        bee->Garden = this;
    } else {
        bee = resting_.back();
        resting_.pop_back();
    }
    bee->Pot = pot;
    bee->Rest();
    bee->object->setWorldAt({pot.x + chance.real(-.2f, .2f), pot.y + chance.real(-.2f, .2f), 1});
    return *bee;
}

void GardenGamePlay::ReleaseBee(Bee& bee) {
    bee.object->setActive(false);
    resting_.push_back(&bee);
}

Vec2 GardenGamePlay::AnyOf(std::string_view points) const {
    const auto* all = object->child(points);
    if (!all || all->children().empty()) return {};
    const int count = int(all->children().size());
    return all->children()[std::size_t(eng::ins<eng::LookRandom>().number(0, count))]->worldAt().xy();
}

}
