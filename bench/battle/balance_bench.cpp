#include "battle/BattleGame.h"
#include "engine/device/sim_sdk.h"
#include "meta/activities/RankedBoss.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/TechnologyData.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/modes/PastWarsManager.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <fmt/ranges.h>
#include <malloc.h>
#include <numeric>

// How hard the levels are: whoever plays when nobody does, with the heroes that an ordinary player has by then. Each
// level is fought with fifty seeds. The line says how many battles were won, and how much of the wall stood after each
// wave, where it held.
using namespace DAded;

namespace {
constexpr int battles = 50;
constexpr float frame = 1.f / 60;  // seconds, as on a phone: the late chapters are decided by little

// Who has come so far, and how far each has grown: the first so many are a form ahead of the others. From the seventh
// chapter on it counts what the garden adds: so many technologies, half as many special ones, and pears.
struct Team {
    int heroes, level, form, ahead, technologies{}, pears{};
};
constexpr Team teams[]{
    {4, 1, 1, 0},       {4, 2, 1, 0},       {4, 3, 1, 0},        {5, 5, 1, 2},         // the first two days
    {6, 7, 2, 0},       {7, 8, 2, 2},       {7, 6, 1, 4, 3},     {7, 7, 1, 5, 4},      // the first week
    {7, 7, 2, 1, 4},    {7, 7, 2, 2, 4},    {7, 8, 2, 3, 4, 1},  {7, 9, 2, 3, 5, 3},   // days 7, 8, 9, 11
    {7, 9, 2, 4, 5, 3}, {7, 9, 2, 4, 6, 3}, {7, 10, 2, 5, 6, 3}, {7, 10, 2, 5, 6, 3},  // days 12, 13, 14, 15
};

void Grow(int technologies, int pears) {
    auto& known = Tessel::LocalDataManager::Ins().GetData<ZavUroz::TechnologyData>();
    for (int i = 0; i < technologies; i++) known.UnLockNormalTechs.Edit()[known.GetNormalReddotId()] = true;
    for (int i = 0; i < technologies / 2; i++) known.UnLockSpecialTechs.Edit()[known.GetSpecialReddotId()] = true;
    known.UpdateAttr();
    static constexpr int kinds[]{1000002, 1000003, 1000021};
    auto& trees = ZavUroz::DivineTreeManager::Ins();
    for (int i = 0; i < pears; i++) {
        ZavUroz::SimDataManager::Ins().Add(kinds[i], 1, {"bench"});
        trees.AttachFruit(1, kinds[i], trees.GetPositionFor(kinds[i]));
    }
}

void Enlist(const Team& team) {
    auto& roster = ZavUroz::HeroSystemData::Ins();
    for (auto& [uid, hero] : roster.AllHeros.Edit()) hero.DressedIndex = -1;
    static constexpr int kinds[]{506, 501, 502, 507, 511, 503, 505};  // in the order in which they come
    for (int i = 0; i < team.heroes; i++) {
        const int kind = kinds[i] == 511 && team.technologies > 3 ? 504 : kinds[i];  // Tulip takes Pip's place
        const int form = kind == 511 ? 1 : team.form + (i < team.ahead);
        auto* hero = roster.EditHero(roster.CreateHero(ZavUroz::HeroCid{kind * 1000 + form}));
        hero->Lv = team.level;
        hero->DressedIndex = i;
    }
    Grow(team.technologies, team.pears);
}

void Level(benchmark::State& state) {
    const int level = int(state.range(0));
    const auto folder = std::filesystem::temp_directory_path() / "bramble-balance";
    int won = 0;
    double fought = 0;
    std::vector<double> wallAfter, held;
    for (auto _ : state)
        for (int seed = 1; seed <= battles; seed++) {
            std::filesystem::remove_all(folder);
            BattleGame game{folder, std::uint64_t(seed)};
            Enlist(teams[level - 1]);
            MainGame::PlayerManager::Ins().PlayerData.ChallengeTimes =
                level - 1;  // only the first one is the tutorial's
            ZavUroz::SimDataManager::Ins().LevelDB.CurrentLevel = level;
            BaseBattle& battle = game.Load(CombatType::Main, level);
            wallAfter.resize(battle.waves.All.size());
            held.resize(battle.waves.All.size());
            const auto note = [&](const BaseBattle& battle, int wave) {
                const Fighter* wall = battle.fighters.Wall();
                wallAfter[std::size_t(wave)] += 100. * wall->Value(AttrType::HP) / wall->Value(AttrType::MaxHP);
                held[std::size_t(wave)]++;
            };
            BattlePrompts::Ins().Backpack = [&](BaseBattle& battle, OpenBagMode mode) {
                if (mode == OpenBagMode::WaveEnd) note(battle, battle.waves.CurrentWaveIndex - 1);
                return SomebodySimple().Backpack(battle, mode);
            };
            if (!game.Play(battle, 1200, frame)) state.SkipWithError("a battle does not end");
            if (battle.BattleState == EBattleState::Win) {
                won++;
                note(battle, battle.waves.CurrentWaveIndex);
            }
            fought += double(battle.now) / 1000;
            game.Leave();
        }
    for (std::size_t i = 0; i < held.size(); i++) wallAfter[i] /= std::max(held[i], 1.);
    state.SetLabel(fmt::format("won {} %, wall {:.0f} %", won * 100 / battles, fmt::join(wallAfter, " ")));
    state.counters["times_real"] = benchmark::Counter(fought, benchmark::Counter::kIsRate);
    state.counters["minutes"] = fought / 60 / battles;
}

// The other battles, by the days that an ordinary player has played: the wave that he reaches in the daily challenge,
// and how often he wins each level of each old war.
constexpr std::pair<int, Team> days[]{
    {3, {6, 5, 1, 2}}, {7, {7, 7, 2, 0}}, {14, {7, 8, 2, 2}}, {30, {7, 10, 2, 5}}, {60, {7, 14, 3, 0}}};
void EachDay(benchmark::internal::Benchmark* bench) {
    bench->DenseRange(0, int(std::size(days)) - 1)->Iterations(1)->Unit(benchmark::kMillisecond);
}

// Of so many battles, each with another seed
template <class Prepare>
void PlayMode(benchmark::State& state, CombatType kind, Prepare prepare, auto note, int level = 0) {
    const auto folder = std::filesystem::temp_directory_path() / "bramble-modes";
    for (int seed = 1; seed <= battles; seed++) {
        std::filesystem::remove_all(folder);
        BattleGame game{folder, std::uint64_t(seed)};
        Enlist(days[state.range(0)].second);
        MainGame::PlayerManager::Ins().PlayerData.ChallengeTimes = 1;
        prepare();
        BaseBattle& battle = game.Load(kind, level);
        if (!game.Play(battle)) state.SkipWithError("a battle does not end");
        note(battle);
        game.Leave();
    }
}

void DailyChallenge(benchmark::State& state) {
    std::vector<int> waves;
    double seconds = 0;
    const auto rollCards = [] {
        auto& daily = ZavUroz::DailyChallengeManager::Ins();
        const auto& row = daily.GetCurDifficultyCfg();
        auto& chance = eng::ins<eng::Random>();
        daily.Data.BuffList = {row.BuffGood[std::size_t(chance.number(0, int(row.BuffGood.size())))],
                               row.BuffBad[std::size_t(chance.number(0, int(row.BuffBad.size())))]};
    };
    for (auto _ : state)
        PlayMode(state, CombatType::DailyChallenge, rollCards, [&](const BaseBattle& battle) {
            waves.push_back(battle.result.WinWaveCount);
            seconds += double(battle.now) / 1000;
        });
    std::ranges::sort(waves);
    state.SetLabel(fmt::format("day {}: wave {:.1f} ({} to {}), {:.0f} s", days[state.range(0)].first,
                               double(std::accumulate(waves.begin(), waves.end(), 0)) / battles, waves[battles / 10],
                               waves[battles * 9 / 10], seconds / battles));
}
BENCHMARK(DailyChallenge)->Apply(EachDay);

void PastWars(benchmark::State& state) {
    std::vector<int> won;
    double seconds = 0;
    for (auto _ : state)
        for (int war = 1; war <= 3; war++)
            for (int level = 0; level < 3; level++) {
                won.push_back(0);
                PlayMode(
                    state, CombatType::PastWars, [=] { ZavUroz::PastWarsManager::Ins().StartCombat(war, level); },
                    [&](const BaseBattle& battle) {
                        won.back() += battle.BattleState == EBattleState::Win;
                        seconds += double(battle.now) / 1000;
                    });
            }
    for (int& each : won) each = each * 100 / battles;
    state.SetLabel(fmt::format("day {}: won {} %, {:.0f} s", days[state.range(0)].first, fmt::join(won, " "),
                               seconds / battles / double(won.size())));
}
BENCHMARK(PastWars)->Apply(EachDay);

// The guests of the arena, and Big Bernard without a friend
void Boss(benchmark::State& state, CombatType kind, int guest) {
    double damage = 0;
    int held = 0;
    for (auto _ : state)
        PlayMode(
            state, kind, [] {},
            [&](const BaseBattle& battle) {
                damage += double(battle.result.points);
                held += battle.BattleState == EBattleState::Win;
            },
            guest);
    state.SetLabel(fmt::format("day {}: damage {:.0f}, holds {} %", days[state.range(0)].first, damage / battles,
                               held * 100 / battles));
}
BENCHMARK_CAPTURE(Boss, Boar, CombatType::Arena, 1001)->Apply(EachDay);
BENCHMARK_CAPTURE(Boss, Gertrude, CombatType::Arena, 1002)->Apply(EachDay);
BENCHMARK_CAPTURE(Boss, Bernard, CombatType::PPVE, 0)->Apply(EachDay);

// In the group in which such a player is: a new one after the first week, the third week and the sixth
void NightOfTheImps(benchmark::State& state) {
    double points = 0, seconds = 0;
    int held = 0;
    for (auto _ : state)
        PlayMode(
            state, CombatType::Devils,
            [&] { ZavUroz::ActiveDevilManager::Ins().Data.GroupLevel = int(state.range(0)); },
            [&](const BaseBattle& battle) {
                points += double(battle.result.points);
                seconds += double(battle.now) / 1000;
                held += battle.BattleState == EBattleState::Win;
            });
    state.SetLabel(fmt::format("day {}: {:.0f} points, {:.0f} s, holds {} %", days[state.range(0)].first,
                               points / battles, seconds / battles, held * 100 / battles));
}
BENCHMARK(NightOfTheImps)->DenseRange(1, int(std::size(days)) - 1)->Iterations(1)->Unit(benchmark::kMillisecond);

// What is in use after 2 whole battles and after 10.
void MemoryOfBattles(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "bramble-balance";
    std::filesystem::remove_all(folder);
    BattleGame game{folder};
    for (auto _ : state)
        for (int i = 1; i <= 10; i++) {
            if (!game.Play(game.Load())) state.SkipWithError("a battle does not end");
            game.Leave();
            std::exchange(eng::ins<eng::SimSdk>().calls, {});  // notes for tests
            const auto memory = mallinfo2();
            if (i == 2 || i == 10)
                state.counters[i == 2 ? "kilobytesAfter2" : "kilobytesAfter10"] =
                    double(memory.uordblks + memory.hblkhd) / 1024;
        }
}
BENCHMARK(MemoryOfBattles)->Unit(benchmark::kMillisecond)->Iterations(1);

BENCHMARK(Level)->DenseRange(1, int(std::size(teams)))->Iterations(1)->Unit(benchmark::kMillisecond);
}
