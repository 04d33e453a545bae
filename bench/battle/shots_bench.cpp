#include "../Allocations.h"
#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"

#include <benchmark/benchmark.h>

using namespace DAded;

namespace {
// Three hundred pests who never fall, and heroes who never stop.
struct Barrage {
    eng::App app{{.scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    Fighter* hero{};
    std::vector<FighterId> pests;

    Barrage() {
        eng::make<Tessel::LocalDataManager>();
        battle.BattleState = EBattleState::Battle;
        hero = &battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/Carrot", {0, -5});
        hero->type = EntityType::HERO;
        hero->attributes.SetValue(AttrType::MaxHP, 1e6);
        hero->attributes.SetValue(AttrType::HP, 1e6);
        hero->attributes.SetValue(AttrType::BasicAtk, 10);
        for (int i = 0; i < 300; i++) {
            Fighter* pest = CreateMonster(battle, 10001, {float(i % 20) * .5f - 5, float(i / 20) * .6f}, {});
            pest->attributes.SetValue(AttrType::MaxHP, 1e9);
            pest->attributes.SetValue(AttrType::HP, 1e9);
            pest->canBeAttacked = true;
            pests.push_back(pest->id);
        }
        battle.fighters.PlaceBodies();
        battle.targets.UpdateTargetSource(battle);
        app.step();
    }
    Blow By(int skill) const {
        return {.by = hero->id, .skill = const_cast<BaseBattle&>(battle).skills.Row(skill), .instance = 1};
    }
};

// Aim: 4 ms with all that a frame does.
void frameOfShots(benchmark::State& state) {
    Barrage field;
    auto& chance = eng::ins<eng::Random>();
    const Blow seed = field.By(50601), lance = field.By(50701), pod = field.By(50201), jet = field.By(50801);
    const std::pair<const char*, const Blow*> kinds[]{{"Seed", &seed},     {"Lance", &lance}, {"Pod", &pod},
                                                      {"Worm", &seed},     {"Curve", &lance}, {"Wave", &lance},
                                                      {"Snowball", &lance}};
    const auto fill = [&] {
        auto all = field.battle.shots.All();
        const auto beams = std::ranges::count(all, ShotLook::Beam, [](const Shot& shot) { return shot.cfg->Look; });
        const auto pest = [&] { return field.pests[std::size_t(chance.number(0, 300))]; };
        for (long i = std::ssize(all) - beams; i < state.range(0); i++) {
            const auto& [file, blow] = kinds[std::size_t(i) % std::size(kinds)];
            field.battle.shots.Launch(field.battle, file, *blow, {chance.real(-5, 5), chance.real(-5, 0)},
                                      eng::heading(chance.real(60, 120)), chance.real(3, 14), pest());
        }
        for (long i = beams; i < state.range(1); i++)
            field.battle.shots.Launch(field.battle, "Jet", jet, field.hero->AtkPoint(), {0, 1}, 40, pest());
    };
    fill();
    for (int i = 0; i < 60; i++) fill(), field.battle.shots.Frame(field.battle, 1 / 60.f);
    long made = 0;
    for (auto _ : state) {
        state.PauseTiming();
        fill();
        state.ResumeTiming();
        const long before = allocations;
        field.battle.shots.Frame(field.battle, 1 / 60.f);
        made += allocations - before;
    }
    state.counters["shots"] = double(field.battle.shots.All().size());
    state.counters["allocations"] = double(made) / double(state.iterations());
}
}
BENCHMARK(frameOfShots)->ArgNames({"shots", "beams"})->Args({1900, 0})->Args({3000, 50})->Unit(benchmark::kMillisecond);
