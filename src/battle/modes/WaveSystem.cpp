#include "battle/modes/WaveSystem.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"

#include <fmt/format.h>

namespace DAded {
namespace {
constexpr float stuckFrom = 5;      // who cannot walk above this height is out of reach for the heroes,
constexpr int stuckFor = 3000;      // and comes down after so many ms
constexpr double runAgain = 10000;  // at an ordinary speed

// Monsters that are placed side by side: "Maps/MonsterGroups/7.json".
struct MonsterInfo {
    float X{}, Y{}, Z{};
};
FIELDS(MonsterInfo, X, Y, Z)
struct MonsterGroup {
    int Id{};
    std::vector<MonsterInfo> Monsters{};
};
FIELDS(MonsterGroup, Id, Monsters)

// Somebody who was stopped far away would keep the wave going for ever.
void FreeStuck(BaseBattle& battle, Fighter& monster) {
    if (monster.at.y <= stuckFrom || monster.Value(AttrType::Speed) >= 1) return;
    if (!monster.stuckSince) monster.stuckSince = battle.now;
    if (battle.now - monster.stuckSince < stuckFor) return;
    monster.march.isAllowed = true;
    Set(battle, monster, AttrType::Frozen, 0);
    Set(battle, monster, AttrType::Speed, runAgain);
    monster.stuckSince = 0;
    eng::log(eng::Level::Log, fmt::format("CheckSpawn and reset mosterID:{}", monster.monster->ID));
}

bool IsAnybodyLeft(BaseBattle& battle) {
    bool isLeft = false;
    for (Group group : {Group::Monsters, Group::Bosses})
        for (Fighter* each : battle.fighters.All(group)) {
            if (!each->isActive || each->IsDead()) continue;
            isLeft = true;
            if (group == Group::Monsters) FreeStuck(battle, *each);
        }
    return isLeft;
}
}

int Wave::Milliseconds() const {
    int last = 0;
    for (const auto& entry : creatRate)
        if (entry.size() >= 4) last = std::max(last, entry[0] * 1000 + entry[2] * entry[3]);
    return last;
}

void WaveSystem::Load(int waveId, const Ints& monsters) {
    All.clear();
    for (const auto& row : TableManager::Ins().Rows<XWaveCfg>())
        if (row.WaveID == waveId) All.push_back({.row = &row, .monsters = monsters, .creatRate = row.CreatRate});
    std::ranges::stable_sort(All, {}, [](const Wave& wave) { return wave.row->Layer; });
    for (const Wave& wave : All) allTake_ += wave.Milliseconds();
    for (int layer = 1; const Wave& wave : All)
        if (wave.row->Layer != layer++)
            return eng::log(eng::Level::Error, fmt::format("A wave of the set {} is missing, or there twice", waveId));
}

void WaveSystem::Start(int wave) {
    CurrentWaveIndex = wave;
    Time = -1;
    sinceTick_ = 0;
    isEnd_ = isCalledOff_ = false;
    coming_.clear();
    if (wave < std::ssize(All)) All[std::size_t(wave)].time = -1;
}

bool WaveSystem::IsSent() const {
    const Wave& wave = All.at(std::size_t(CurrentWaveIndex));
    return isCalledOff_ || wave.creatRate.empty() || Time > wave.Seconds();
}

void WaveSystem::End() {
    coming_.clear();
    isCalledOff_ = true;
}

void WaveSystem::Frame(BaseBattle& battle, float dt) {
    if (!battle.InBattle() || CurrentWaveIndex >= std::ssize(All)) return;
    for (std::size_t i = 0; i < coming_.size();) {
        if (coming_[i].due > battle.now) {
            i++;
            continue;
        }
        const Newcomer next = coming_[i];
        coming_.erase(coming_.begin() + std::ptrdiff_t(i));
        Create(battle, next);
    }
    if (IsIdle) return;
    sinceTick_ += dt;
    if (sinceTick_ < 1) return;
    sinceTick_ = 0;
    Tick(battle);
    isEnd_ = !IsAnybodyLeft(battle);
}

void WaveSystem::Tick(BaseBattle& battle) {
    Wave& wave = All[std::size_t(CurrentWaveIndex)];
    wave.time = ++Time;
    ticks_++;
    for (const auto& entry : wave.creatRate) {
        if (entry.size() < 4 || entry[0] != Time) continue;
        const int monster = entry[1];
        const auto* row = monster >= 1 && monster <= std::ssize(wave.monsters)
                              ? TableManager::Ins().Find<XMonsterCfg>(wave.monsters[std::size_t(monster) - 1])
                              : nullptr;
        if (row && row->MonsterType == int(EntityType::Boss)) battle.effects.Announce(row->ID);
        for (int i = 0; i < entry[3]; i++) Send(battle, monster, entry[2] * i);
    }
    const auto& formations = wave.row->FormationCreat;
    for (std::size_t i = 0; i < formations.size(); i++)
        if (formations[i].size() >= 4 && formations[i][0] == Time) SendFormation(battle, formations[i], int(i) * 10);

    const int last = (wave.Milliseconds() + 999) / 1000;
    Fighter* wall = battle.fighters.Wall();
    if (Time >= last && wall)
        Tell(battle, *wall, {ConditionType::MonsterCreateEndByTime, wall, {}, double(Time - last)});
}

void WaveSystem::SendFormation(BaseBattle& battle, const Ints& entry, int ms) {
    const auto text = eng::load<std::string>(fmt::format("Maps/MonsterGroups/{}.json", entry[2]));
    MonsterGroup group;
    if (!text || !eng::fromJson(*text, group)) return;
    const int choice = eng::ins<eng::Random>().number(3, int(entry.size()));
    const Vec2 from{float(entry[std::size_t(choice)]) / 100, battle.map.GetMonsterPoint().y};
    for (const auto& each : group.Monsters) Send(battle, entry[1], ms, from + Vec2{each.X, each.Y});
}

void WaveSystem::Send(BaseBattle& battle, int monster, int ms, std::optional<Vec2> at) {
    const Newcomer next{battle.now + ms, monster, at};
    if (ms < 1)
        Create(battle, next);
    else
        coming_.push_back(next);
}

void WaveSystem::Create(BaseBattle& battle, const Newcomer& next) {
    const Wave& wave = All[std::size_t(CurrentWaveIndex)];
    const std::size_t place = std::size_t(next.monster) - 1;
    if (place >= wave.monsters.size())
        return eng::log(eng::Level::Error,
                        fmt::format("The wave {} names monster {} of its list", wave.row->ID, next.monster));
    const Vec2 at = next.at ? *next.at : battle.map.GetMonsterPoint();
    Fighter* monster = CreateMonster(battle, wave.monsters[place], at, battle.GetBattlePowerUp());
    if (!monster) return;
    if (place < wave.coins.size()) monster->coins = wave.coins[place];
    if (place < wave.scores.size()) monster->score = wave.scores[place];
}

bool WaveSystem::IsBossWave() const {
    if (CurrentWaveIndex >= std::ssize(All)) return false;
    const Wave& wave = All[std::size_t(CurrentWaveIndex)];
    return std::ranges::any_of(wave.creatRate, [&](const auto& entry) {
        if (entry.size() < 2 || entry[1] < 1 || entry[1] > std::ssize(wave.monsters)) return false;
        const auto* row = TableManager::Ins().Find<XMonsterCfg>(wave.monsters[std::size_t(entry[1]) - 1]);
        return row && row->MonsterType == int(EntityType::Boss);
    });
}

int WaveSystem::TimeLeft() const { return std::max(allTake_ / 1000 - std::max(ticks_ - 1, 0), 0); }

}
