#include "garden/Bee.h"

#include "garden/GardenGamePlay.h"

#include <cmath>
#include <numbers>

namespace garden {
BEHAVIOUR(Bee)

using eng::Vec2;
using enum Bee::State;

namespace {

enum class Way { Stay, Pool, Warehouse, Pot, Rounds };

struct Step {
    Way way{};
    std::string_view load{};  // the part of the bee that shows it
    float seconds{};          // 0: until it is there
    Bee::State next{};
};
constexpr float fetching = 1, working = 15;  // seconds
constexpr Step steps[]{
    {.next = Idle},
    {.way = Way::Pool, .next = GetWater},
    {.seconds = fetching, .next = ComeBackSprinkling},
    {.way = Way::Pot, .load = "Water", .next = Sprinkling},
    {.way = Way::Rounds, .load = "Water", .seconds = working, .next = GoGetWater},
    {.way = Way::Warehouse, .next = GetFertilizer},
    {.seconds = fetching, .next = ComeBackFertilization},
    {.way = Way::Pot, .load = "Compost", .next = Fertilization},
    {.way = Way::Rounds, .load = "Compost", .seconds = working, .next = GoGetFertilizer},
    {.way = Way::Warehouse, .next = GetPollen},
    {.seconds = fetching, .next = ComeBackPollination},
    {.way = Way::Pot, .load = "Pollen", .next = Pollination},
    {.way = Way::Rounds, .load = "Pollen", .seconds = working, .next = GoGetPollen},
    {.way = Way::Warehouse, .next = AtHome},
    {.next = AtHome},
};
constexpr Bee::State first[]{GoGetWater, GoGetFertilizer, GoGetPollen, GoHome};  // by EPlantState

}

void Bee::Work(EPlantState plant) {
    if (std::size_t(plant) < std::size(first)) Begin(first[std::size_t(plant)]);
}

void Bee::Begin(State state) {
    auto& chance = eng::ins<eng::LookRandom>();
    state_ = state;
    time_ = 0;
    object->setActive(state != AtHome);
    const Step& step = steps[std::size_t(state)];
    isFlying_ = step.way != Way::Stay;
    Carry(step.load, step.way == Way::Rounds);
    switch (step.way) {
    case Way::Stay: break;
    case Way::Pool: target_ = Garden->GetPoolPoint(); break;
    case Way::Warehouse: target_ = Garden->GetWarehousePoint(); break;
    case Way::Pot: target_ = Pot + Vec2{chance.real(-.5f, .5f), chance.real(0, 1)}; break;
    case Way::Rounds: {
        target_ = Pot + Vec2{chance.real(-.2f, .2f), chance.real(.2f, .5f)};
        const Vec2 from = object->worldAt().xy() - target_;
        angle_ = std::atan2(from.y, from.x);
        sense_ = chance.real(0, 1) > .5f ? 1.f : -1.f;
    }
    }
}

void Bee::Carry(std::string_view load, bool isWorking) {
    for (auto* part : object->children()) {
        part->setActive(part->name == load);
        if (auto* work = part->child("Work")) work->setActive(isWorking);
    }
}

void Bee::onMotion(float dt) {
    const Step& step = steps[std::size_t(state_)];
    time_ += dt;
    if (isFlying_)
        isFlying_ = !FlyTo(step.way == Way::Rounds ? OnRound(0) : target_, dt);
    else if (step.way == Way::Rounds) {
        const Vec2 at = OnRound(dt);
        Face(at.x - object->worldAt().x);
        object->setWorldAt({at.x, at.y, object->at.z});
    }
    const bool isOver = step.seconds > 0 ? time_ >= step.seconds : !isFlying_;
    if (isOver && step.next != state_) Begin(step.next);
}

bool Bee::FlyTo(Vec2 place, float dt) {
    constexpr float near = .2f, speed = 1;
    const eng::Vec3 at = object->worldAt();
    const Vec2 way = place - at.xy();
    Face(way.x);
    if (way.length() <= near) return true;
    const Vec2 next = at.xy() + way.unit() * speed * dt;
    object->setWorldAt({next.x, next.y, at.z});
    return false;
}

Vec2 Bee::OnRound(float dt) {
    angle_ = std::remainder(angle_ + dt * sense_, 2 * std::numbers::pi_v<float>);
    return target_ + Vec2{.3f * std::cos(angle_), .1f * std::sin(angle_)};
}

// The picture looks to the left.
void Bee::Face(float way) {
    if (way != 0) object->scale.x = way > 0 ? -1 : 1;
}

}
