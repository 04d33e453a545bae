#include "../Allocations.h"
#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace DAded;

namespace {
// 20 heroes before 300 pests that nothing can sweep away.
struct Crowd {
    eng::App app{{.data = std::filesystem::temp_directory_path() / "bramble-crowd/device", .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    std::vector<Fighter*> heroes, pests;

    Crowd() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        battle.BattleState = EBattleState::Battle;
        CreateWall(battle, {0, -3});
        for (int i = 0; i < 20; i++) {
            Fighter& hero = battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/hero_Chilli_1", {0, -4});
            hero.type = EntityType::HERO;
            hero.state = StateType::Idle;
            hero.credit = {502001};
            for (const AttrType type : {AttrType::HP, AttrType::MaxHP, AttrType::BasicAtk})
                hero.attributes.SetValue(type, 100);
            heroes.push_back(&hero);
        }
        for (int i = 0; i < 300; i++) {
            Fighter& pest = *CreateMonster(battle, 10001, {float(i % 20) - 10, 2 + float(i / 20)}, {});
            pest.canBeAttacked = true;
            for (const AttrType type : {AttrType::MaxHP, AttrType::HP}) pest.attributes.SetValue(type, 1e9);
            pests.push_back(&pest);
        }
        battle.targets.UpdateTargetSource(battle);
    }
};
}

// Aim: 20 ms, and no allocation. passives: how many skills of the hero answer each of them.
void TenThousandHits(benchmark::State& state) {
    Crowd crowd;
    for (int i = 0; i < state.range(0); i++) AddSkill(crowd.battle, *crowd.heroes[0], 50202);
    const Blow blow{crowd.heroes[0]->id, crowd.battle.skills.Row(50201), 1};
    const auto round = [&] {
        for (int i = 0; i < 10000; i++) Strike(crowd.battle, blow, *crowd.pests[std::size_t(i) % 300]);
    };
    const auto tick = [&] {
        for (Fighter* pest : crowd.pests) TickBuffs(crowd.battle, *pest, .02f);
        crowd.app.step(.02f);  // what is shown once is gone with its frame
    };
    round(), tick(), round(), tick();
    long before = 0, made = 0;
    for (auto _ : state) {
        before = allocations;
        round();
        made += allocations - before;
        state.PauseTiming();
        tick();
        state.ResumeTiming();
    }
    state.counters["allocations"] = double(made) / double(state.iterations());
}
BENCHMARK(TenThousandHits)->ArgName("passives")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// Aim: 0.1 ms.
void TargetsAmong300(benchmark::State& state) {
    Crowd crowd;
    for (auto _ : state) crowd.battle.targets.UpdateTargetSource(crowd.battle);
}
BENCHMARK(TargetsAmong300)->Unit(benchmark::kMicrosecond);

// Aim: 0.3 ms. All have their skills, and each pest four buffs.
void FixedStepOf320(benchmark::State& state) {
    Crowd crowd;
    for (Fighter* hero : crowd.heroes)
        for (int skill : {50201, 50202}) AddSkill(crowd.battle, *hero, skill);
    const Blow blow{crowd.heroes[0]->id, crowd.battle.skills.Row(50201), 1};
    for (Fighter* pest : crowd.pests)
        for (int buff : {212, 225, 226, 227}) AddBuff(crowd.battle, *pest, buff, blow);
    for (auto _ : state) {
        state.PauseTiming();
        crowd.app.step(.02f);
        state.ResumeTiming();
        crowd.battle.now += 20;
        crowd.battle.fighters.Each([&](Fighter& each) {
            TickBuffs(crowd.battle, each, .02f);
            TickAttributes(crowd.battle, each, .02f);
            ProcessSkill(crowd.battle, each);
        });
    }
}
BENCHMARK(FixedStepOf320)->Unit(benchmark::kMicrosecond);
