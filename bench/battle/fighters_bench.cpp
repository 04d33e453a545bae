#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "data/TableManager.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <malloc.h>

using namespace DAded;

namespace {

struct Meadow {
    eng::App app{{.data = std::filesystem::temp_directory_path() / "bramble-fighters/device", .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main, .MapId = 1}, {}};

    Meadow() {
        eng::make<Tessel::LocalDataManager>();
        battle.BattleState = EBattleState::Battle;
        CreateWall(battle, {0, -3});
    }
    RoleEntity Role(int hero, int star) {
        RoleEntity role;
        role.Item.Star = star;
        role.HeroData.Cid = ZavUroz::HeroCid{hero};
        role.Hero = role.HeroData.Config();
        role.HeroFightCfg = Tessel::TableManager::Ins().Row<ZavUroz::HeroFightCfg>(role.Hero->HeroFightStarID);
        return role;
    }
};

// All heroes of a wave, from nothing: at most 5 ms.
void HeroesOfAWave(benchmark::State& state) {
    Meadow meadow;
    std::vector<RoleEntity> roles;
    for (int i = 0; i < 20; i++)
        roles.push_back(meadow.Role(std::array{506001, 501001, 502001, 507001}[i % 4], i % 4 + 1));
    for (auto _ : state) {
        for (const auto& role : roles)
            if (CreateHero(meadow.battle, role, {0, -5})->skills.empty()) state.SkipWithError("a hero has no skills");
        meadow.battle.fighters.ReleaseAll(Group::Heroes);
        meadow.battle.fighters.Sweep();
    }
}
BENCHMARK(HeroesOfAWave)->Unit(benchmark::kMicrosecond);

// Ten thousand pests come and go, and the memory stays as it was after the first thousand.
void TenThousandDeaths(benchmark::State& state) {
    Meadow meadow;
    auto& battle = meadow.battle;
    const auto kill = [&](int count) {
        for (int i = 0; i < count; i += 50) {
            for (int pest = 0; pest < 50; pest++) CreateMonster(battle, 10003, {0, 5}, {});
            for (Fighter* each : battle.fighters.All(Group::Monsters))
                Set(battle, *each, AttrType::HP, 0), Die(battle, *each);
            for (int step = 0; step < 60; step++) meadow.app.step(.02f);
            battle.fighters.Sweep();
        }
    };
    kill(1000);
    for (auto _ : state) {
        const auto before = mallinfo2().uordblks;
        kill(10000);
        state.counters["bytes grown"] = double(mallinfo2().uordblks) - double(before);
    }
}
BENCHMARK(TenThousandDeaths)->Unit(benchmark::kMillisecond)->Iterations(1);

void OfferOfCards(benchmark::State& state) {
    Meadow meadow;
    meadow.battle.cards.InitSkillPool(meadow.battle);
    for (auto _ : state) benchmark::DoNotOptimize(meadow.battle.cards.CalSelectableSkills(meadow.battle));
}
BENCHMARK(OfferOfCards)->Unit(benchmark::kMicrosecond);

// 300 pests, 20 or 40 heroes who never stop, and 2,000 shots, at speed 1.8 and 60 frames a second: at most 4 ms without
// drawing.
void WholeFrame(benchmark::State& state) {
    Meadow meadow;
    auto& battle = meadow.battle;
    auto& chance = eng::ins<eng::Random>();
    std::vector<RoleEntity> roles;
    const int heroes = int(state.range(0));
    for (int i = 0; i < heroes; i++) roles.push_back(meadow.Role(std::array{506001, 501001, 502001, 507001}[i % 4], 2));
    for (int i = 0; i < heroes; i++)
        CreateHero(battle, roles[std::size_t(i)], {float(i % 5) * 2 - 4, -5 - float(i / 5)});
    for (int i = 0; i < 300; i++) {
        Fighter& pest = *CreateMonster(battle, 10001 + i % 4, {chance.real(-4, 4), chance.real(0, 9)}, {});
        for (AttrType type : {AttrType::MaxHP, AttrType::HP}) pest.attributes.SetValue(type, 1e9);
    }
    Fighter& wall = *battle.fighters.Wall();
    const Blow blow{.by = battle.fighters.Hero()->id, .skill = battle.skills.Row(50701), .instance = 1};
    const auto fill = [&] {
        for (std::size_t i = battle.shots.All().size(); i < 2000; i++)
            battle.shots.Launch(battle, "Lance", blow, {chance.real(-5, 5), chance.real(-5, 0)},
                                eng::heading(chance.real(60, 120)), chance.real(3, 14));
    };
    double due = 0;
    const auto frame = [&] {
        constexpr float step = 1.8f / 60;
        for (due += step; due >= .02; due -= .02) battle.FixedStep(.02f);
        battle.Frame(step);
        meadow.app.step(step);
        wall.attributes.SetValue(AttrType::HP, 1e9);
    };
    wall.attributes.SetValue(AttrType::MaxHP, 1e9);
    for (int i = 0; i < 200; i++) fill(), frame();
    for (auto _ : state) {
        state.PauseTiming();
        fill();
        state.ResumeTiming();
        frame();
    }
    state.counters["shots"] = double(battle.shots.All().size());
}
BENCHMARK(WholeFrame)->Arg(20)->Arg(40)->Unit(benchmark::kMillisecond);

}
