#include "battle/skills/Conditions.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"

#include <cmath>
#include <fmt/format.h>

// What passive skills wait for, and how they answer.
namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
constexpr int deepest = 16;                      // answers inside answers
constexpr int readsAttacker = 2;                 // SkillConditionCfg.Target

bool IsMultiple(double number, int of) { return of ? std::fmod(number, of) == 0 : number == 0; }

bool HasState(BaseBattle& battle, const Fighter* fighter, const SkillConditionCfg& row) {
    if (!fighter || row.Params.empty()) return false;
    const int least = row.Params[0];
    switch (ConditionType(row.Condition)) {
    case ConditionType::ComparePoisoningAndBurning: {
        const int fire = fighter->Value(AttrType::Burning), poison = fighter->Value(AttrType::Poisoning);
        return least == (fire > poison ? 0 : poison > fire ? 2 : 1);
    }
    case ConditionType::WallDistanceLessEqual:
    case ConditionType::WallDistanceMore: {
        const Fighter* wall = battle.fighters.Wall(fighter->camp);
        const bool isNear = wall && std::abs(wall->at.y - fighter->at.y) <= least;
        return wall && isNear == (row.Condition == int(ConditionType::WallDistanceLessEqual));
    }
    default: return fighter->Value(AttrType(row.Condition)) >= least;
    }
}

bool Answers(BaseBattle& battle, const SkillRow& skill, const SkillConditionCfg& row, const Happening& event) {
    if (row.Condition != int(event.type)) return false;
    const auto param = [&](std::size_t i) { return i < row.Params.size() ? row.Params[i] : 0; };
    const double limit = param(0), share = limit / whole;
    switch (event.type) {
    case ConditionType::PickUpDrop:
        return std::isnan(event.now) || std::ranges::find(row.Params, int(event.now)) != row.Params.end();
    case ConditionType::AttackerHPLow:
    case ConditionType::BeAttackerHPLow: return !row.Params.empty() && event.before > share && event.now <= share;
    case ConditionType::AttackerHPHig:
    case ConditionType::BeAttackerHPHig: return event.before < share && event.now >= share;
    case ConditionType::OnAddSkillSelf: return event.now == skill.ID;
    case ConditionType::KillMonsterNum:
    case ConditionType::ShopRefresh: return IsMultiple(event.now, param(0));
    case ConditionType::MoveDistance:
        return limit > 0 &&
               (event.now - event.before > limit || std::fmod(event.now, limit) < std::fmod(event.before, limit));
    case ConditionType::WeaponDamage: return event.now == limit && Chance(param(1));
    case ConditionType::GetQualityItem:
    case ConditionType::WallBeAttackCount: return event.now == limit;
    case ConditionType::StandTenSec:
    case ConditionType::AttackCount:
    case ConditionType::PoisoningReach: return event.now >= limit;
    case ConditionType::DeathBlow: return event.now > 0;
    case ConditionType::SkillTargetHPValueRate:
        return !event.targets.empty() && std::ranges::all_of(event.targets, [&](FighterId id) {
            const Fighter* target = battle.fighters.Get(id);
            const double most = target ? target->Value(AttrType::MaxHP) : 0;
            return !most || target->Value(AttrType::HP) / most <= share;
        });
    case ConditionType::MonsterCreateEndByTime:
        if (event.now != limit) return false;
        battle.effects.Show({.kind = Cue::MonsterFrenzy});
        return true;
    case ConditionType::WallDistanceLessThan: return event.before > limit && event.now <= limit;
    case ConditionType::CheckIrrlichtFromNumToNum: return event.before == limit && event.now == param(1);
    default: return true;
    }
}

bool AllHold(BaseBattle& battle, const SkillRow& skill, std::span<const int> conditions, const Happening& event) {
    return !conditions.empty() && std::ranges::all_of(conditions, [&](int condition) {
        return !condition || CheckCondition(battle, skill, condition, event);
    });
}

// Its own cast, and each of its buffs whose conditions hold.
bool Answer(BaseBattle& battle, Fighter& owner, const Skill& skill, const Happening& event) {
    const SkillRow& row = *skill.row;
    bool hasAnswered = false;
    if (AllHold(battle, row, row.Condition, event)) {
        Cast cast{{owner.id, &row, skill.instance, skill.isBonding}};
        if (event.target) cast.target = event.target->id;
        cast.targets = skill.targets;
        battle.fighters.Start(owner, DoSkill(battle, cast));
        hasAnswered = true;
    }
    for (const Ints& buff : row.Buff) {
        if (buff.empty() || !AllHold(battle, row, std::span(buff).first(buff.size() - 1), event)) continue;
        hasAnswered = true;
        Blow blow{owner.id, &row, skill.instance, skill.isBonding};
        const Chosen receivers(battle.targets);
        battle.targets.GetTarget(battle, blow, event.target ? event.target->id : FighterId{}, *receivers);
        blow.by = event.attacker->id;
        for (FighterId id : *receivers)
            if (Fighter* receiver = battle.fighters.Get(id)) AddBuff(battle, *receiver, buff.back(), blow);
    }
    return hasAnswered;
}
}

bool Chance(double ofTenThousand) {
    return ofTenThousand > 0 && eng::ins<eng::Random>().real(0, float(whole)) < ofTenThousand;
}

bool IsHaveMissCondition(const SkillCfg& skill, int condition) {
    const auto has = [condition](const Ints& list) { return std::ranges::find(list, condition) != list.end(); };
    return has(skill.Condition) || (!skill.Buff.empty() && has(skill.Buff[0]));
}

bool CheckCondition(BaseBattle& battle, const SkillRow& skill, int condition, const Happening& event) {
    const auto* row = TableManager::Ins().Row<SkillConditionCfg>(condition);
    if (!row) return false;
    switch (ConditionSort(row->Type)) {
    case ConditionSort::Chance: return !row->Params.empty() && Chance(row->Params[0]);
    case ConditionSort::State:
        return HasState(battle, row->Target == readsAttacker ? event.attacker : event.target, *row);
    case ConditionSort::Event: return Answers(battle, skill, *row, event);
    }
    return false;
}

bool Tell(BaseBattle& battle, Fighter& listener, const Happening& event) {
    if (!(listener.hears >> int(event.type) & 1)) return false;
    const bool isCarried = listener.type == EntityType::HERO && !listener.mayCast;
    if (isCarried || listener.Value(AttrType::CanNotAttack) > 0) return false;
    if (battle.counts.depth >= deepest) {
        eng::log(eng::Level::Warning, fmt::format("skills answer event {} without an end", int(event.type)));
        return false;
    }
    battle.counts.depth++;
    const eng::Defer rise{[&battle] { battle.counts.depth--; }};
    Happening own = event;
    if (!own.attacker) own.attacker = &listener;
    bool hasAnswered = false;
    for (std::size_t i = 0; i < listener.skills.size(); i++) {  // what is gained meanwhile hears of it, too
        const Skill& skill = listener.skills[i];
        const auto kind = skill.row->kind->type;
        if (skill.source == ESkillSourceType::Passive && !skill.isRemoved &&
            (skill.row->hears >> int(event.type) & 1) && kind != ESkillType::SpecialFlag &&
            kind != ESkillType::SpecialFlag_AddWeapon)
            hasAnswered |= Answer(battle, listener, skill, own);
    }
    return hasAnswered;
}

void TellHeroes(BaseBattle& battle, Happening event, bool wallToo) {
    for (Fighter* hero : battle.fighters.All(Group::Heroes))
        if (hero->isActive) Tell(battle, *hero, event);
    if (Fighter* wall = wallToo ? battle.fighters.Wall() : nullptr) Tell(battle, *wall, event);
}

void TriggerAtOnce(BaseBattle& battle, Fighter& owner, const Skill& skill) {
    const Blow blow{owner.id, skill.row, skill.instance, skill.isBonding};
    for (const Ints& buff : skill.row->Buff) {
        if (buff.size() < 2) return;
        for (std::size_t i = 0; i + 1 < buff.size(); i++) {
            const auto* row = TableManager::Ins().Row<SkillConditionCfg>(buff[i]);
            if (!row || (row->Target && row->Target != readsAttacker)) return;
            const bool isChance = row->Type == int(ConditionSort::Chance);
            if (isChance && (row->Params.empty() || row->Params[0] != int(whole))) return;
            const Happening now{.type = ConditionType(row->Condition), .attacker = &owner, .target = &owner};
            if (!CheckCondition(battle, *skill.row, buff[i], now)) return;
        }
        AddBuff(battle, owner, buff.back(), blow);
    }
}

const Ints* CheckSpecialSkill(BaseBattle& battle, Fighter& fighter, const Happening& event) {
    for (const Skill& skill : fighter.skills)
        if (skill.source == ESkillSourceType::Passive && !skill.isRemoved &&
            skill.row->kind->type == ESkillType::SpecialFlag &&
            AllHold(battle, *skill.row, skill.row->Condition, event))
            return &skill.row->AttrDamage;
    return nullptr;
}

}
