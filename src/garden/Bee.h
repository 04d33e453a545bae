#pragma once

#include "engine/scene/scene.h"
#include "meta/garden/Define.h"

namespace garden {
class GardenGamePlay;

// Fetches water for a seed, compost for a seedling and pollen for a small hero, and brings it to the pot, over and
// over. When he is ripe it flies into its house, and comes out for the next plant. It only looks busy: growth goes by
// the clock.
class Bee : public eng::Behaviour {
public:
    GardenGamePlay* Garden{};
    eng::Vec2 Pot;  // where it works

    void Work(EPlantState);  // it leaves whatever it does
    void Rest() { Begin(State::Idle); }
    void onMotion(float dt) override;

    enum class State {
        Idle,
        GoGetWater,
        GetWater,
        ComeBackSprinkling,
        Sprinkling,
        GoGetFertilizer,
        GetFertilizer,
        ComeBackFertilization,
        Fertilization,
        GoGetPollen,
        GetPollen,
        ComeBackPollination,
        Pollination,
        GoHome,
        AtHome,
    };

private:
    void Begin(State);
    void Carry(std::string_view load, bool isWorking);
    bool FlyTo(eng::Vec2, float dt);  // true: it is there
    eng::Vec2 OnRound(float dt);
    void Face(float way);

    State state_{};
    float time_{};  // seconds in this state
    eng::Vec2 target_;
    bool isFlying_{};
    float angle_{}, sense_{1};  // of its rounds about the target, and which way
};
}
