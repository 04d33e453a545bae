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

}
