#include "battle/projectiles/Paths.h"
#include "data/TableManager.h"
#include "framework/TesselLog.h"

#include <cmath>

namespace DAded {
namespace {
constexpr float fieldHalf = 4;         // nobody is called beyond it
constexpr float flight = 3, arch = 3;  // speed and height of its Arc
constexpr float longest = 3;           // seconds in the air

// Left and right of the caster by turns.
std::vector<Vec2> Places(BaseBattle& battle, const Cast& cast, int count, float spread) {
    std::vector<Vec2> places;
    if (cast.skill->SkillPosition >= 100) {
        battle.targets.GetPositions(battle, cast, cast.skill->SkillPosition, count, places);
        return places;
    }
    const Vec2 middle = battle.fighters.Get(cast.by)->at;
    for (int i = 0; i < count; i++) {
        const float away = eng::ins<eng::Random>().real(0, 2 * spread);
        places.push_back({std::clamp(middle.x + (i % 2 ? away : -away), -fieldHalf, fieldHalf), middle.y});
    }
    return places;
}

// Unseen until it lands.
eng::Task<> Land(Fighter& monster, float size, float seconds) {
    co_await eng::delay(int(seconds * 1000));
    monster.size = size;
    monster.march.isAllowed = true;
}

void Call(BaseBattle& battle, const Cast& cast, const XMonsterCfg& row, Vec2 place, bool flies) {
    const Vec2 from = battle.fighters.Get(cast.by)->at;
    Fighter* called = CreateMonster(battle, row.ID, place, battle.GetBattlePowerUp());
    if (!called || !flies || row.SummonEffect < 1) return;
    const Arc way{from, place, flight, arch};
    const float seconds = std::min(way.Seconds(), longest);
    battle.effects.Show({.kind = Cue::Effect,
                         .id = row.SummonEffect,
                         .at = from,
                         .to = place,
                         .number = seconds,
                         .height = way.At(way.Seconds() / 2).y - (from.y + place.y) / 2});
    called->march.isAllowed = false;
    battle.fighters.Start(*called, Land(*called, std::exchange(called->size, 0.f), seconds));
}

void Complain() { Debugger::LogError(LogKey::DEV5, "召唤技能参数错误 (whom to call, or how many?)"); }

void SummonSome(BaseBattle& battle, const Cast& cast) {
    const auto& params = cast.skill->TypeParams;  // whom, how many, how far from the caster
    if (params.size() < 3) return Complain();
    const auto* row = TableManager::Ins().Row<XMonsterCfg>(int(std::lrint(params[0])));
    const Fighter& caster = *battle.fighters.Get(cast.by);
    if (!row) return;
    for (Vec2 place : Places(battle, cast, int(std::lrint(params[1])), params[2]))
        if (row->MonsterType == int(EntityType::Summon) && caster.type == EntityType::HERO)
            CreateSummon(battle, row->ID, place, caster);
        else if (caster.IsMonster())
            Call(battle, cast, *row, place, params[2] > 0);
}

// So many ordinary ones, elites and bosses, whoever they are.
void SummonGroup(BaseBattle& battle, const Cast& cast) {
    const auto& params = cast.skill->TypeParams;
    if (!battle.fighters.Get(cast.by)->IsMonster()) return;
    if (params.size() < 4) return Complain();
    std::vector<const XMonsterCfg*> group;
    int count = 0;
    for (std::size_t i = 0; i + 1 < params.size(); i++) count += int(params[i]);
    for (int kind = 1; kind <= 3; kind++) {
        std::vector<const XMonsterCfg*> pool;
        for (const auto& row : TableManager::Ins().Rows<XMonsterCfg>())
            if (row.MonsterType == kind &&
                std::ranges::find(cast.skill->ExcludeType, row.SpecialType) == cast.skill->ExcludeType.end())
                pool.push_back(&row);
        for (int i = 0; !pool.empty() && i < params[std::size_t(kind) - 1]; i++)
            group.push_back(pool[std::size_t(eng::ins<eng::Random>().number(0, int(pool.size())))]);
    }
    const auto places = Places(battle, cast, count, params[3]);
    for (std::size_t i = 0; i < std::min(group.size(), places.size()); i++)
        Call(battle, cast, *group[i], places[i], params[3] > 0);
}

template <void (*summon)(BaseBattle&, const Cast&)> eng::Task<> Summon(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast, false);
    summon(battle, cast);
    ShowReleaseEffects(battle, cast);
    const Vec2 place = battle.fighters.Get(cast.by)->at;
    OnShootFinished(battle, cast, {&place, 1});
}

const Listed one{SkillKind{.type = ESkillType::Summon, .body = Summon<SummonSome>, .needsTarget = false}};
const Listed group{SkillKind{.type = ESkillType::FightGroupSummon, .body = Summon<SummonGroup>, .needsTarget = false}};
}

}
