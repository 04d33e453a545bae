#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"

namespace DAded {

Fighter* CreateSummon(BaseBattle& battle, int id, Vec2 at, const Fighter& summoner) {
    const auto* row = TableManager::Ins().Row<XMonsterCfg>(id);
    if (!row) return nullptr;
    Fighter& summon = battle.fighters.Create(Group::Summons, PathConfig::GetMonsterPath(row->MonsterModel), at);
    summon.type = EntityType::Summon;
    summon.monster = row;
    summon.camp = summoner.camp;
    summon.isAssistant = summoner.isAssistant;
    summon.summoner = summoner.id;
    summon.credit = summoner.credit;
    if (row->Scale > 0) summon.size = row->Scale;
    summon.state = StateType::Idle;
    if (summon.camp == ECamp::Opponent && summon.body->object) summon.body->object->layer = eng::layerNamed("Enemy");
    summon.attributes.SetValue(AttrType::CritDmg, 0);  // heroes begin with some, helpers with none
    for (const auto& own : row->Attribute)
        if (own.size() >= 2) summon.attributes.SetValue(AttrType(own[0]), own[1]);
    Move(battle, summon, 0);  // the rest he has from his hero
    summon.attributes.UpdateAllCur2BaseAttr();
    for (int skill : row->SkillID) AddSkill(battle, summon, skill);
    if (row->BornEffect) battle.effects.Show({.kind = Cue::Effect, .id = row->BornEffect, .at = at});
    return &summon;
}

Fighter* CreateMapEntity(BaseBattle& battle, int id, Vec2 at) {
    const auto* row = TableManager::Ins().Row<XMonsterCfg>(id);
    if (!row) return nullptr;
    Fighter& thing =
        battle.fighters.Create(Group::MapElements, "Prefabs/X_Prefab/BattleElements/" + row->MonsterModel, at);
    thing.type = EntityType::MapEntity;
    thing.monster = row;
    thing.state = StateType::Idle;
    if (!row->SkillID.empty()) AddSkill(battle, thing, row->SkillID[0]);
    return &thing;
}

}
