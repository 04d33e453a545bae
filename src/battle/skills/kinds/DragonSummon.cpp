#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "framework/TesselLog.h"

#include <cmath>

// Monsters that come down at markers of the scene.
namespace DAded {
namespace {
constexpr int shadow = 94, thud = 97;      // EffectCfg
constexpr int gapMs = 200, fallMs = 1000;  // between two shadows; from the shadow to the monster
constexpr int crowd = 29;                  // so many on the field are enough, bosses aside

void Complain() { Debugger::LogError(LogKey::DEV5, "召唤技能参数错误 (whom to call, or how many?)"); }

bool IsCrowded(const BaseBattle& battle) {
    return std::ranges::count_if(battle.fighters.All(Group::Monsters), &Fighter::isActive) >= crowd;
}

eng::Task<> Fall(BaseBattle& battle, const SkillRow& skill, int kind, Vec2 place) {
    co_await eng::delay(fallMs);
    std::vector<int> pool;
    for (const auto& row : TableManager::Ins().Rows<XMonsterCfg>())
        if (row.MonsterType == kind && std::ranges::find(skill.ExcludeType, row.SpecialType) == skill.ExcludeType.end())
            pool.push_back(row.ID);
    if (pool.empty() || !battle.InBattle()) co_return;
    const int drawn = pool[std::size_t(eng::ins<eng::Random>().number(0, int(pool.size())))];
    CreateMonster(battle, drawn, place, battle.GetBattlePowerUp());
}

// Tasks of the wall: they also come when their caller has fallen meanwhile.
eng::Task<> Drop(BaseBattle& battle, Fighter& wall, const SkillRow& skill) {
    const auto& counts = skill.TypeParams;  // ordinary ones, elites, ordinary ones…
    for (std::size_t i = 0; i < counts.size(); i++) {
        std::vector<Vec2> places;
        battle.targets.GetPositions(battle, {wall.id}, skill.SkillPosition, int(std::lrint(counts[i])), places);
        const auto kind = i == 1 ? EntityType::Elite : EntityType::Monster;
        for (Vec2 place : places) {
            if (!battle.InBattle()) co_return;
            battle.effects.ShowEffect(battle, shadow, place);
            if (!IsCrowded(battle)) battle.fighters.Start(wall, Fall(battle, skill, int(kind), place));
            co_await eng::delay(gapMs);
        }
    }
}

eng::Task<> DropMonsters(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast, false);
    if (cast.skill->TypeParams.size() < 2)
        Complain();
    else if (Fighter* wall = battle.fighters.Wall())
        battle.fighters.Start(*wall, Drop(battle, *wall, *cast.skill));  // the cast is over earlier
    const auto& effect = cast.skill->StartEffect;
    if (!effect.empty()) battle.effects.ShowEffect(battle, std::atoi(effect[0].c_str()), {0, 3}, &cast);
}

eng::Task<> CallAtMarkers(BaseBattle& battle, Cast cast) {
    BeginAttack(battle, cast);
    co_await Prepare(battle, cast, false);
    const auto& params = cast.skill->TypeParams;  // whom
    if (params.size() < 2) {
        Complain();
    } else if (battle.fighters.Get(cast.by)->IsMonster()) {
        std::vector<Vec2> places;
        battle.targets.GetPositions(battle, cast, cast.skill->SkillPosition, 1, places);
        for (Vec2 place : places) {
            CreateMonster(battle, int(std::lrint(params[0])), place, battle.GetBattlePowerUp());
            battle.effects.ShowEffect(battle, thud, place);
        }
    }
    ShowReleaseEffects(battle, cast);
}

const Listed drop{SkillKind{.type = ESkillType::DropMonster, .body = DropMonsters}};
const Listed multi{SkillKind{.type = ESkillType::SummonMulti, .body = CallAtMarkers, .needsTarget = false}};
}

}
