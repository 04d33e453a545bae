#include "garden/Flowerpot.h"

#include "data/TableManager.h"
#include "engine/draw/draw.h"
#include "engine/scene/physics.h"
#include "engine/tween.h"
#include "engine/ui/root.h"
#include "framework/PathConfig.h"
#include "framework/Scenery.h"
#include "garden/Bee.h"
#include "garden/GardenGamePlay.h"
#include "meta/garden/GardenManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/ItemTables.h"

#include <fmt/format.h>

namespace garden {
BEHAVIOUR(Flowerpot)
BEHAVIOUR(PotPart)
BEHAVIOUR(GardenBubble)

namespace {

eng::Object& Spawn(const std::string& file, eng::Object* parent) {
    return eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(file), parent);
}

eng::Object& SpawnRipe(const GardenHeroCfg& row, int quality, eng::Object* parent) {
    const auto look = LookOfRipe(row.HeroID, quality);
    auto& model = Spawn(PathConfig::GetHeroModelPath(look.Model), parent);
    model.scale = {row.MatureFormScale, row.MatureFormScale};
    if (auto* gaze = model.getDown<Gaze>()) gaze->mood = std::to_string(look.Star);
    return model;
}

}

void Flowerpot::Begin(GardenGamePlay& garden, int pot, bool isNew) {
    garden_ = &garden;
    ID = pot;
    object->child(pot % 2 ? "Pot/Clay" : "Pot/Blue")->setActive(false);
    object->child("Effect")->setActive(false);
    isBubbleLate_ = isNew;
    if (isNew) tasks.start(Welcome(this));
    Refresh();
}

eng::Task<> Flowerpot::Welcome(Flowerpot* pot) {
    constexpr int untilBubble = 800;  // ms
    pot->object->scale = {};
    eng::scaleTo(*pot->object, {1, 1}, .5f).ease(eng::Ease::BackOut);
    co_await eng::delay(untilBubble);
    pot->isBubbleLate_ = false;
    pot->Refresh();
}

void Flowerpot::Refresh() {
    const auto* now = GardenManager::Ins().GetPlantData(ID);
    if (!now) return;
    if (now->PlantID != plant_ || now->Period != period_) ShowPlant(*now);
    ShowBees(now->BeeCount);
    ShowBubble();
}

void Flowerpot::ShowPlant(const PlantData& now) {
    const bool hasGrown = plant_ == now.PlantID;
    plant_ = now.PlantID;
    period_ = now.Period;
    if (model_) model_->destroy();
    const auto state = EPlantState(std::clamp(period_, 0, int(EPlantState::Ripe)));
    object->child("Glow")->setActive(plant_ && state == EPlantState::Ripe);
    const auto* row = plant_ ? TableManager::Ins().Row<GardenHeroCfg>(plant_) : nullptr;
    if (!row) return;

    auto* earth = object->child("SeedlingRoot");
    switch (state) {
    case EPlantState::Seed: model_ = &Spawn(PathConfig::SeedSpinePath, earth); break;
    case EPlantState::Seedling: model_ = &Spawn(PathConfig::SeedlingSpinePath, earth); break;
    case EPlantState::MiniRipe:
        model_ = &Spawn(fmt::format(fmt::runtime(PathConfig::GardenHeroSpinePath), row->MiniHeroPrefabs), earth);
        break;
    case EPlantState::Ripe: model_ = &SpawnRipe(*row, now.Quality, earth); break;
    }
    if (model_->get<eng::Collider>()) model_->getOrAdd<PotPart>();
    if (hasGrown) {
        auto* effect = object->child("Effect");
        effect->setActive(false);
        effect->setActive(true);
        const eng::Vec2 size = model_->scale;
        model_->scale = size * .8f;
        eng::scaleTo(*model_, size, .4f).ease(eng::Ease::BackOut);
    }
    for (auto* bee : bees_) bee->Work(state);
}

void Flowerpot::ShowBees(int count) {
    for (; std::ssize(bees_) > std::max(0, count); bees_.pop_back()) garden_->ReleaseBee(*bees_.back());
    while (std::ssize(bees_) < count) {
        auto& bee = *bees_.emplace_back(&garden_->NewBee(object->worldAt().xy()));
        if (plant_ > 0) bee.Work(EPlantState(period_));
    }
}

void Flowerpot::ShowBubble() {
    const auto& garden = GardenManager::Ins();
    const bool isRipe = plant_ && period_ == int(EPlantState::Ripe);
    const bool wantsBee = !isRipe && garden.CanAllocateBee(ID, true);
    const std::string_view wish = isRipe ? "Harvest" : wantsBee ? "Bee" : plant_ || isBubbleLate_ ? "" : "Seed";
    const std::string_view above = isRipe                             ? "RipePopRoot"
                                   : period_ > int(EPlantState::Seed) ? "PlantPopRoot"
                                                                      : "GardenPopRoot";
    for (const auto* each : {"GardenPopRoot", "PlantPopRoot", "RipePopRoot"}) {
        auto* root = object->child(each);
        root->setActive(!wish.empty() && root->name == above);
        if (!root->active()) continue;
        if (root->children().empty()) Spawn(PathConfig::GardenBubblePath, root);
        auto& bubble = *root->children()[0];
        for (const std::string_view face : {"Seed", "Bee", "Harvest"}) bubble.child(face)->setActive(face == wish);
    }
    const auto* row = isRipe ? TableManager::Ins().Row<GardenHeroCfg>(plant_) : nullptr;
    const auto* reward = row && row->BasicReward.id ? TableManager::Ins().Row<ItemsCfg>(row->BasicReward.id) : nullptr;
    if (reward)
        object->child("RipePopRoot")->children()[0]->child("Harvest")->getDown<eng::Sprite>()->picture =
            eng::ins<eng::ui::Ui>().picture(PathDF::Common + reward->Icon);
}

void Flowerpot::onTap() { garden_->Click(ID); }

void PotPart::onTap() {
    if (auto* pot = object->getUp<Flowerpot>()) pot->onTap();
}

void GardenBubble::onLateUpdate(float) {
    constexpr float left = .2f, right = .3f;
    const auto* camera = eng::ins<eng::Scene>().camera();
    if (!camera) return;
    const eng::Rect view = camera->view();
    const eng::Vec3 home = object->parent()->worldAt();
    object->setWorldAt({std::clamp(home.x, view.x + left, view.x + view.width - right), home.y, home.z});
}

}
