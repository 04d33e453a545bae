#include "battle/skills/Damage.h"

#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"

#include <cmath>

// What a hit does, from "a blow is about to land" to the news of a death.
namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
enum EHitAction { Repel = 1, StrikeToFly };
enum EReceiver { Enemy = 1, Self, Hero = 5 };  // SkillCfg.TargetType

// What the skill takes as a share of an attribute, or as it stands. Without a number it takes all, or one.
double BaseOf(const Ints& damage, const Fighter& attacker) {
    if (damage.size() < 2) return 0;
    const auto type = AttrType(damage[0]);
    const auto flag = AttrParamFlag(damage[1]);
    const bool isNamed = damage.size() > 2;
    if (flag != AttrParamFlag::CurPercent && flag != AttrParamFlag::Percent) return isNamed ? damage[2] : 1;
    const double value =
        flag == AttrParamFlag::CurPercent ? attacker.Value(type) : attacker.attributes.GetBaseValueF(type);
    const double share = isNamed ? damage[2] : whole, base = std::floor(share * value / whole);
    return base < 1 && share != 0 ? 1 : base;
}

// All that makes the blow harder or softer, summed up, of ten thousand: whole numbers, so nothing is lost by rounding.
double Additions(const BaseBattle& battle, const Blow& blow, const Fighter& attacker, Fighter& target) {
    double sum = 0;
    if (!blow.isBonding) sum += BonusAgainst(battle, attacker, target);
    const auto forEach = [&](AttrType more, AttrType state) {  // never softer
        return double(std::max(attacker.Value(more), 0)) * target.Value(state);
    };
    sum += forEach(AttrType::EnemyBurningHurtAdd, AttrType::Burning);
    sum += forEach(AttrType::EnemyPoisoningHurtAdd, AttrType::Poisoning);
    if (const int* ramp = FindCount(target, blow.skill->ID, hurtRamp)) sum += *ramp;
    if (!target.IsDead()) sum += target.Value(AttrType::InjuredHurtRate) - target.Value(AttrType::Shield);
    return sum;
}

int Lifesteal(BaseBattle& battle, Fighter& attacker, Fighter& target, int hurt) {
    if (!hurt || attacker.Value(AttrType::HP) >= attacker.Value(AttrType::MaxHP) ||
        !Chance(attacker.Value(AttrType::BloodSuckRate)))
        return 0;
    double heal = attacker.Value(AttrType::BloodSuckHealRate) * double(hurt) / whole;
    const Ints* mark = CheckSpecialSkill(battle, attacker,
                                         {.type = ConditionType::SuckBlood, .attacker = &attacker, .target = &target});
    if (mark && mark->size() >= 3 && (*mark)[0] == int(AttrType::BloodSuckHealRate))
        heal = heal * (whole + (*mark)[2]) / whole;
    return std::max(1, int(std::floor(heal)));
}

void ShowNumber(BaseBattle& battle, const Fighter& on, double number, EHurtType type) {
    battle.effects.Show({.kind = Cue::Number, .id = int(type), .who = on.id, .at = on.HitPoint(), .number = number});
}

// Another skill may follow because of the state of the struck one, or of how he was struck.
void FollowUp(BaseBattle& battle, const Blow& blow, Fighter& attacker, Fighter& target, const Damage& damage) {
    const Ints& next = blow.skill->NextId;
    if (next.size() >= 2 && next[0]) {
        const auto* row = TableManager::Ins().Row<SkillConditionCfg>(next[0]);
        const Vec2 place = target.AnchorPosition();
        const auto follow = [&](ConditionSort sort, int condition) {
            if (row && row->Type == int(sort) && row->Condition == condition)
                OnDoNextSkill(battle, blow, next[1], target.id, {&place, 1});
        };
        for (const AttrType state :
             {AttrType::Bleeding, AttrType::Frozen, AttrType::Burning, AttrType::Poisoning, AttrType::ShieldHP})
            if (target.Value(state) > 0) follow(ConditionSort::State, int(state));
        if (damage.type == EHurtType::Crit) follow(ConditionSort::Event, int(ConditionType::Crit));
    }
    if (damage.type == EHurtType::Crit && damage.hurt >= target.Value(AttrType::HP))
        Tell(battle, attacker, {.type = ConditionType::CritKill, .attacker = &attacker, .target = &target});
}

// A passive skill may let somebody survive a skill that would kill him, once for each skill.
bool Survives(BaseBattle& battle, const Blow& blow, Fighter& attacker, Fighter& target, int hurt) {
    constexpr int key = int(ConditionType::DeathBlow);
    if (target.Value(AttrType::HP) < 1 || hurt < target.Value(AttrType::HP) || FindCount(target, blow.skill->ID, key) ||
        !Tell(battle, target, {.type = ConditionType::DeathBlow, .attacker = &attacker, .target = &target, .now = 1}))
        return false;
    CountOf(target, blow.skill->ID, key) = 1;
    return true;
}

bool AllHold(BaseBattle& battle, const Blow& blow, Fighter* struck, std::span<const int> conditions,
             std::span<const FighterId> receivers) {
    for (int id : conditions) {
        const auto* row = TableManager::Ins().Row<SkillConditionCfg>(id);
        if (!row ||
            !CheckCondition(
                battle, *blow.skill, id,
                {.type = ConditionType(row->Condition), .attacker = struck, .target = struck, .targets = receivers}))
            return false;
    }
    return !conditions.empty();
}

void TellLife(BaseBattle& battle, Fighter& listener, Fighter& attacker, Fighter* target, ConditionType low,
              ConditionType high, double most, double before, double now) {
    if (most < 1 || before == now) return;
    for (const ConditionType type : {low, high})
        Tell(battle, listener,
             {.type = type, .attacker = &attacker, .target = target, .now = now / most, .before = before / most});
}
}

double BonusAgainst(const BaseBattle& battle, const Fighter& attacker, const Fighter& target) {
    double sum = attacker.Value(AttrType::DmgInc);
    if (target.IsMonster()) {
        const auto kind = EntityType(target.monster->MonsterType);
        if (kind == EntityType::Boss) sum += attacker.Value(AttrType::BossDamage);
        if (kind == EntityType::Monster) sum += attacker.Value(AttrType::NormalMonsterDamage);
    }
    if (attacker.camp == ECamp::Player) sum += double(attacker.Value(AttrType::DmgByPlayerLV)) * battle.player.Lv;
    return sum;
}

Damage Process(BaseBattle& battle, const Blow& blow, Fighter& attacker, Fighter& target, float addition,
               ESkillCrit crit) {
    if (battle.IsFinished()) return {};
    const SkillRow& skill = *blow.skill;
    if ((attacker.type == EntityType::Monster || attacker.type == EntityType::Boss) && skill.TargetType == Hero)
        return {.type = EHurtType::Damage};
    if (const int charges = target.Value(AttrType::ShieldNumb); charges >= 1) {
        Set(battle, target, AttrType::ShieldNumb, charges - 1);
        return {.type = EHurtType::ShieldNumb};
    }
    if (Chance(target.Value(AttrType::Dodge))) {
        Tell(battle, attacker, {.type = ConditionType::Dodge, .attacker = &attacker, .target = &target});
        battle.effects.Show({.kind = Cue::Word, .who = target.id, .at = target.HitPoint(), .text = "Miss"});
        return {.type = EHurtType::Dodge};
    }
    if (target.IsMonster() && !blow.isBonding && target.Value(AttrType::SeckillResist) < 1 &&
        Chance(attacker.Value(AttrType::OneHitKillRate)))
        return {.hurt = target.Value(AttrType::HP), .type = EHurtType::Seckill};

    const double base = BaseOf(skill.AttrDamage, attacker);
    bool isCrit =
        crit == ESkillCrit::Crit || (crit == ESkillCrit::Common && Chance(attacker.Value(AttrType::CritRate)));
    if (isCrit &= !blow.isBonding)
        Tell(battle, attacker, {.type = ConditionType::Crit, .attacker = &attacker, .target = &target});
    const double factor = whole + (isCrit ? attacker.Value(AttrType::CritDmg) : 0);

    Damage damage{.type = isCrit ? EHurtType::Crit : EHurtType::Damage};
    const double rate = whole + std::round(addition * whole) + Additions(battle, blow, attacker, target);
    const double raw = factor * base * rate / (whole * whole);
    if (target.Value(AttrType::Unbeatable) >= 1)
        damage.type = EHurtType::Unbeatable;
    else if (base != 0)
        damage.hurt = std::max(1, eng::clampInt(std::floor(raw)));
    if (damage.hurt) Count(battle, attacker.credit, target, damage.hurt, 0, attacker.type == EntityType::Summon);
    damage.heal = Lifesteal(battle, attacker, target, damage.hurt);
    damage.fightBack = eng::clampInt(double(target.Value(AttrType::FightBack)) * damage.hurt / whole);
    return damage;
}

double WeaponAddition(const SkillRow& skill, const AttributeSet& ofWeapon, double damage) {
    double share = 0;
    for (const Ints& row : skill.AddType)
        if (row.size() == 2) share += ofWeapon.GetValueF(AttrType(row[0])) / whole * row[1];
    return share * damage;
}

void Hurt(BaseBattle& battle, const Blow& blow, Fighter& target, int damage, EHurtType type) {
    if (target.IsDead()) return;
    if (target.type == EntityType::Monster) {
        auto& meter = eng::ins<DamageMeter>();
        const int wound = std::max(damage - target.Value(AttrType::ShieldHP), 0);
        meter.dealt += std::min(wound, target.Value(AttrType::HP));
        meter.withOverkill += wound;
    }
    TakeHurt(battle, target, damage);
    ShowNumber(battle, target, -damage, type);
    if (!blow.skill->SoundID.empty())
        battle.effects.Show({.kind = Cue::Sound, .who = target.id, .at = target.at, .text = blow.skill->SoundID});
}

void Count(BaseBattle& battle, const Credit& credit, const Fighter& target, double damage, double heal, bool isSummon) {
    if (!credit.hero) return;
    const auto kind = battle.BattleData.BattleType;
    const bool isBoss = target.type == EntityType::Boss;
    if (damage > 0 && isBoss && ((kind == CombatType::PPVE && !isSummon) || kind == CombatType::Arena)) {
        battle.result.points += std::int64_t(damage);
        if (credit.isAssistant) battle.result.ofFriend += damage;
    }
    if (credit.isAssistant) return;
    auto& heroes = battle.result.heroes;
    const auto own = std::ranges::find(heroes, credit.hero, &BattleResult::Hero::id);
    if (own == heroes.end()) return;
    if (kind != CombatType::Arena || isBoss) own->damage += std::int64_t(damage);
    own->heal += std::int64_t(heal);
}

void Settle(BaseBattle& battle, const Blow& blow, Fighter& target, float addition, ESkillCrit crit) {
    Fighter& attacker = *battle.fighters.Get(blow.by);
    Damage damage = Process(battle, blow, attacker, target, addition, crit);
    FollowUp(battle, blow, attacker, target, damage);
    if (damage.heal >= 1) {
        BloodReturn(battle, attacker, damage.heal);
        Tell(battle, attacker, {.type = ConditionType::SuckBlood, .attacker = &attacker, .target = &target});
        damage.type = EHurtType::Hemophagia;
    }
    if (Survives(battle, blow, attacker, target, damage.hurt)) {
        damage.hurt = target.Value(AttrType::HP) - 1;
        damage.type = EHurtType::DeathBlow;
    }
    if (blow.skill->SkillActionType == int(ESkillAction::Initiative)) GiveBuffs(battle, blow, &target);
    if (attacker.monster && target.type == EntityType::WALL)
        battle.result.bites[attacker.monster->ID] += std::min(damage.hurt, target.Value(AttrType::HP));
    if (damage.hurt >= 1)
        Hurt(battle, blow, target, damage.hurt, damage.type);
    else
        ShowNumber(battle, target, 0, damage.type);
    if (damage.fightBack > 0) Hurt(battle, blow, attacker, damage.fightBack, EHurtType::FightBack);

    const Ints& action = blow.skill->HitAction;
    if (battle.targets.IsDuel || action.size() < 2) return;
    if (action[0] == Repel) PushBack(battle, attacker, target, action[1]);
    if (action[0] == StrikeToFly) ThrowUp(battle, target, action[1]);
}

void Strike(BaseBattle& battle, const Blow& blow, Fighter& target, float addition, ESkillCrit crit) {
    Fighter* const attacker = battle.fighters.Get(blow.by);
    if (!attacker || target.IsDead()) return;
    const SkillRow& skill = *blow.skill;
    const int ownLife = attacker->Value(AttrType::HP), life = target.Value(AttrType::HP);
    const int ownMost = attacker->Value(AttrType::MaxHP), most = target.Value(AttrType::MaxHP);

    const auto tell = [&](ConditionType type) {
        Tell(battle, *attacker, {.type = type, .attacker = attacker, .target = &target});
    };
    if (blow.isIrrlicht) tell(ConditionType::WhenHitEnemyByIrrlicht);
    tell(ConditionType::BeforePlayerAttackSettlement);
    if (!target.IsDead()) skill.kind->hit(battle, blow, target, addition, crit);  // an answer may have been enough
    if (const int effect = std::atoi(skill.HitEffect.c_str()))
        battle.effects.ShowEffect(battle, effect, target.HitPoint());
    if (!target.IsDead()) tell(ConditionType::WhenHitEnemy);

    TellLife(battle, *attacker, *attacker, nullptr, ConditionType::AttackerHPLow, ConditionType::AttackerHPHig, ownMost,
             ownLife, attacker->Value(AttrType::HP));
    TellWound(battle, *attacker, target, most, life);
    CountOf(*attacker, skill.ID, int(ConditionType::AttackCount))++;
    CheckRemove(battle, *attacker, EBuffRemoveType::AfterHit);
    if (target.IsDead()) TellDeath(battle, attacker, target);
}

void GiveBuffs(BaseBattle& battle, const Blow& blow, Fighter* struck) {
    for (const Ints& buff : blow.skill->Buff) {
        if (buff.empty()) continue;
        const auto conditions = std::span(buff).first(buff.size() - 1);
        const Chosen receivers(battle.targets);
        battle.targets.GetTarget(battle, blow, struck ? struck->id : FighterId{}, *receivers);
        if (blow.skill->kind->buffsTheStruck) {
            if (struck && AllHold(battle, blow, struck, conditions, *receivers))
                AddBuff(battle, *struck, buff.back(), blow);
            continue;
        }
        for (FighterId id : *receivers)
            if (Fighter* receiver = battle.fighters.Get(id);
                receiver && AllHold(battle, blow, struck, conditions, *receivers))
                AddBuff(battle, *receiver, buff.back(), blow);
    }
}

void GiveBuffsAfterCast(BaseBattle& battle, const Blow& blow, FighterId target) {
    if (blow.skill->Buff.empty()) return;
    const int receiver = blow.skill->TargetType;
    if (blow.skill->kind->type == ESkillType::SelectTargets && receiver == Enemy) return;
    GiveBuffs(battle, blow, battle.fighters.Get(receiver == Self ? blow.by : target));
}

void LeaveArea(BaseBattle& battle, const Blow& blow, Fighter& target) {
    for (const Ints& buff : blow.skill->Buff) {
        const auto* row = buff.empty() ? nullptr : TableManager::Ins().Find<XBuffCfg>(buff.back());
        if (!row || row->RemoveTime != int(EBuffRemoveType::LeavArea)) continue;
        RemoveBuffs(battle, target,
                    [&](const Buff& own) { return own.row == row && own.from.instance == blow.instance; });
    }
}

void TellWound(BaseBattle& battle, Fighter& attacker, Fighter& target, int mostLife, int lifeBefore) {
    TellLife(battle, target, attacker, &target, ConditionType::BeAttackerHPLow, ConditionType::BeAttackerHPHig,
             mostLife, lifeBefore, target.Value(AttrType::HP));
}

void TellDeath(BaseBattle& battle, Fighter* killer, Fighter& dead) {
    if (std::exchange(dead.isDeathTold, true)) return;
    if (killer) Tell(battle, *killer, {.type = ConditionType::Dead, .attacker = killer, .target = &dead});
    Tell(battle, dead, {.type = ConditionType::Dead, .attacker = &dead, .target = &dead});
    TellHeroes(battle, {.type = ConditionType::MonsterDead, .target = &dead});
}

}
