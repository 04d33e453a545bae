#include "ui/battle/Meadow.h"

#include "engine/draw/draw.h"
#include "engine/tween.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroTool.h"

using namespace eng;

namespace DAded {
namespace {
constexpr float kWall = -1.9f;  // how far pests come
constexpr float kTop = 12.8f;   // where they come from, just out of sight
constexpr int kPests = 32;

constexpr const char* kPestKinds[]{"Nibbler", "Slimer", "Marcher", "Shellback", "Hopper", "Grumble"};
}

// Comes down the meadow and gnaws at the wall until a seed hits it; then it begins anew at the top.
class Pest : public Behaviour {
public:
    float speed{1};
    bool beaten{};

    void onStart() override { object->getDown<Clips>()->loop("walk"); }

    void onUpdate(float dt) override {
        if (beaten) return;
        auto& clips = *object->getDown<Clips>();
        if (object->at.y > kWall)
            object->at.y -= speed * dt;
        else if (clips.current() != "attack")
            clips.loop("attack");
        object->at.z = object->at.y;
    }

    void hit() {
        beaten = true;
        tasks.start(comeAgain());
    }

private:
    Task<> comeAgain() {
        auto& clips = *object->getDown<Clips>();
        clips.play("dead", true);
        co_await delay(900);
        object->at = {ins<LookRandom>().real(-4.6f, 4.6f), kTop + ins<LookRandom>().real(0, 3)};
        clips.loop("walk");
        clips.play("born");
        beaten = false;
    }
};
BEHAVIOUR(Pest, speed)

// Throws a seed at the pest that has come nearest to the wall.
class Thrower : public Behaviour {
public:
    void onStart() override { tasks.start(defend()); }

private:
    Task<> defend() {
        while (true) {
            co_await delay(ins<LookRandom>().number(1200, 3400));
            Pest* nearest = nullptr;
            for (auto* object : ins<Scene>().tagged("Monster")) {
                auto* pest = object->get<Pest>();
                if (!pest || pest->beaten || object->at.y > 6) continue;
                if (!nearest || distance(*object) < distance(*nearest->object)) nearest = pest;
            }
            if (nearest) throwAt(*nearest);
        }
    }
    float distance(const Object& pest) const { return (pest.worldAt() - object->worldAt()).length(); }

    void throwAt(Pest& pest) {
        object->getDown<Clips>()->play("attack");
        auto& seed = ins<Scene>().create("Seed");
        auto& sprite = seed.add<Sprite>();
        sprite.picture = load<Picture>("seed");
        sprite.size = {.5f, .5f};
        sprite.sort.layer = sortLayer("PlayerBullet");
        auto from = object->worldAt() + Vec3{0, .8f};
        Ref<Pest> target = pest;
        tween(seed, .45f,
              [&seed, from, target](float part) {
                  if (!target) return;
                  auto to = target->object->worldAt() + Vec3{0, .5f};
                  seed.at = from + (to - from) * part + Vec3{0, 6 * part * (1 - part)};
                  seed.turn = part * 720;
              })
            .ease(Ease::Linear)
            .onDone([&seed, target] {
                if (target && !target->beaten) target->hit();
                seed.destroy();
            });
    }
};
BEHAVIOUR(Thrower)

namespace {

Object& Place(const std::string& location, std::string_view under, Vec2 at) {
    auto& scene = ins<Scene>();
    auto& object = scene.spawn(load<Template>(location), scene.find(under));
    object.at = {at, at.y};
    return object;
}

}

void FillMeadow() {
    for (int i = 0; const auto* hero : ZavUroz::HeroRoleManager::Ins().GetAllHeroWithLocation()) {
        Vec2 at{-3.9f + 2.6f * static_cast<float>(i % 4), i < 4 ? -4.6f : -6.4f};
        if (hero) Place(ZavUroz::HeroTool::GetModelPath(*hero), "Heroes", at).add<Thrower>();
        i++;
    }
    auto& random = ins<LookRandom>();
    for (int i = 0; i < kPests; i++) {
        auto* kind = kPestKinds[random.number(0, std::size(kPestKinds))];
        auto& pest = Place(std::string("Prefabs/X_Prefab/Monsters/") + kind, "Pests",
                           {random.real(-4.6f, 4.6f), random.real(-1, kTop)});
        float size = random.real(.75f, 1.05f);
        pest.scale = {size, size};
        pest.add<Pest>().speed = random.real(.4f, 1.1f);
    }
}

}
