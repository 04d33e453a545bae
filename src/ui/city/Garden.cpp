#include "ui/city/Garden.h"

#include "engine/scene/physics.h"
#include "engine/tween.h"
#include "framework/Scenery.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroTool.h"
#include "meta/player/PlayerManager.h"

#include <cmath>
#include <numbers>

namespace ZavUroz {
BEHAVIOUR(Jumper)
BEHAVIOUR(Garden)

namespace {

// A bed without a hero: its tuft shakes its head, and a closed one says what opens it.
class Tuft : public eng::Behaviour {
public:
    int location{};

    void onTap() override {
        if (!shake_.running())
            shake_ = eng::tween(*object, .4f, [this](float part) {
                         object->turn = 12 * std::sin(part * 6 * std::numbers::pi_v<float>) * (1 - part);
                     }).ease(eng::Ease::Linear);
        auto& player = PlayerManager::Ins();
        SystemUnlockStruct why;
        if (!player.CheckSystemUnlock(PlayerSystemUnlock(int(PlayerSystemUnlock::Hero1) + location), &why, true))
            player.SystemUnlockHud(why, true, true);
    }

private:
    eng::Tween shake_;
};

}

void Jumper::onTap() {
    if (jump_.running()) return;
    jump_ = eng::tween(*object, .45f, [this, ground = object->at.y](float part) {
                object->at.y = ground + .9f * std::sin(part * std::numbers::pi_v<float>);
            }).ease(eng::Ease::Linear);
}

void Garden::onStart() {
    changed_ = HeroRoleManager::Ins().Changed.on([this] { Plant(); });
    Plant();
}

void Garden::Plant() {
    const auto formation = HeroRoleManager::Ins().GetAllHeroWithLocation();
    const auto places = object->children();
    for (std::size_t i = 0; i < std::min(formation.size(), places.size()); i++) {
        if (auto* former = places[i]->find("Hero")) former->destroy();
        const std::string model = formation[i] ? HeroTool::GetModelPath(*formation[i]) : "";
        if (auto* empty = places[i]->child("Empty")) {
            empty->setActive(model.empty());
            empty->getOrAdd<eng::Collider>().size = {1.8f, 1.8f};
            empty->getOrAdd<Tuft>().location = int(i);
        }
        if (model.empty()) continue;
        auto& hero = eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(model), places[i]);
        hero.name = "Hero";
        hero.scale = {1.25f, 1.25f};
        hero.getOrAdd<eng::Collider>().size = {1.8f, 1.8f};
        hero.add<Jumper>();
        const int form = int(formation[i]->Cid) % 10;  // who has grown wears the hat of his form
        if (auto* gaze = hero.getDown<Gaze>()) gaze->mood = std::to_string(form);
    }
}

}
