#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"

#include <cmath>
#include <fmt/format.h>

// Buffs and burdens: what lands, what it changes, and when it ends.
namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
constexpr float everyStep = .01f;                // seconds; a shorter interval begins at once
constexpr float rounding = .001f;                // so that fifty steps make a second
constexpr int burden = 2;                        // XBuffCfg.BuffType
constexpr int shieldWord = 100420;               // this buff names itself with each application
enum EStatus { Poison = 1, Fire };
enum EOverlay { Only = 1, CoExist, Replace };
enum EGiver { Mounter, Caster, Wall };  // who is asked for the amount

double Share(const Fighter& fighter, AttrType type) { return fighter.Value(type) / whole; }
double RoundedDown(double amount) { return std::floor(amount + 1e-6); }  // −7.000001 is −7

// A burden bites harder on who burns or is poisoned already. Of ten thousand, like all of these.
int Special(const Fighter& caster, const Fighter& on, AttrType state, AttrType more, AttrType resistance) {
    if (on.Value(state) <= 0 || !caster.Value(more)) return 0;
    return std::max(0, caster.Value(more) - on.Value(resistance));
}

double HurtAddition(const BaseBattle& battle, const Fighter& caster, const Fighter& on) {
    return BonusAgainst(battle, caster, on) + caster.Value(AttrType::BuffHurtAdd) +
           on.Value(AttrType::InjuredHurtRate) - on.Value(AttrType::BuffResistance) - on.Value(AttrType::Shield) +
           Special(caster, on, AttrType::Poisoning, AttrType::EnemyPoisoningHurtAdd, AttrType::PoisoningResistance) +
           Special(caster, on, AttrType::Burning, AttrType::BurningAdd, AttrType::BurningResistance);
}

bool Changes(const XBuffCfg& row, AttrType type) {
    return std::ranges::any_of(row.EffectParam,
                               [&](const Ints& change) { return !change.empty() && change[0] == int(type); });
}

bool CanLand(const Fighter& on, const XBuffCfg& row) {
    if (on.type == EntityType::Boss && eng::ins<eng::Random>().number(0, int(whole)) >= row.Rate) return false;
    return !on.Value(AttrType::FrozenResist) || !Changes(row, AttrType::Frozen);
}

void End(BaseBattle& battle, Fighter& on, Buff& buff) {
    if (std::exchange(buff.isOver, true)) return;
    double stays = 0;
    if (buff.row->RemoveTime == int(EBuffRemoveType::WaveEnd))
        if (const Fighter* caster = battle.fighters.Get(buff.from.by))
            stays = std::max(0., Share(*caster, AttrType::AttrRetainRate));
    for (std::size_t i = 0; i < buff.changes.size(); i++)
        Add(battle, on, buff.changes[i].attribute, -buff.changes[i].amount * (1 - stays), true);
}

bool MayJoin(BaseBattle& battle, Fighter& on, const XBuffCfg& row) {
    const auto same = [&](const Buff& buff) { return buff.row == &row && !buff.isOver; };
    switch (row.OverlayType) {
    case Replace: RemoveBuffs(battle, on, same); return true;
    case Only: return on.isActive && std::ranges::none_of(on.buffs, same);
    case CoExist: return on.isActive && std::ranges::count_if(on.buffs, same) < row.OverlayNum;
    default:
        eng::log(eng::Level::Error, fmt::format("Invalid buffInfo.OverlayType:{} buffID:{}", row.OverlayType, row.ID));
        return false;
    }
}

// An attribute by chance, of those that players see.
KFValue Drawn(const Fighter& caster, const KFValue& asked) {
    std::vector<const AttributeCfg*> shown;
    for (const auto& row : TableManager::Ins().Rows<AttributeCfg>())
        if (row.IfShow == 1 && row.ID != int(AttrType::LuckyValue)) shown.push_back(&row);
    if (shown.empty()) return {};
    const auto& row = *shown[eng::ins<eng::Random>().number(0, int(shown.size()))];
    const auto type = AttrType(row.ID);
    const double amount = row.Flag == 0   ? asked.value
                          : row.Flag == 1 ? std::floor(asked.value * caster.Value(type) / whole)
                                          : 0;
    return {type, AttrParamFlag::Value, amount};
}

double AmountOf(BaseBattle& battle, const Fighter& on, Buff& buff, const KFValue& change) {
    if (change.flag == AttrParamFlag::Percent) return on.attributes.Amount(change);
    if (change.flag != AttrParamFlag::HelpValue) return change.value;
    const Ints& help = buff.row->HelpParam;
    if (help.empty()) return 0;
    if (help.size() != 3) {
        eng::log(eng::Level::Error, "ChangeAttribute:ID_KEY_FALG_VALUE_LEN");
        return -1;
    }
    const int giver = int(change.value);
    const Fighter* asked = giver == Mounter  ? &on
                           : giver == Caster ? battle.fighters.Get(buff.from.by)
                           : giver == Wall   ? battle.fighters.Wall()
                                             : nullptr;
    // Who is gone gives what he gave last
    if (asked) buff.given = asked->attributes.Amount({AttrType(help[0]), AttrParamFlag(help[1]), double(help[2])});
    return buff.given;
}

// What a wound by a burden leaves of itself once shields have had their share; 0 and below.
double ThroughShields(BaseBattle& battle, Fighter& on, double hurt, EHurtType& type) {
    if (on.Value(AttrType::Unbeatable) > 0) {
        type = EHurtType::Unbeatable;
        return 0;
    }
    if (const int charges = on.Value(AttrType::ShieldNumb); charges >= 1) {
        Set(battle, on, AttrType::ShieldNumb, charges - 1);
        type = EHurtType::ShieldNumb;
        return 0;
    }
    const double shield = on.Value(AttrType::ShieldHP);
    if (shield > 0) Set(battle, on, AttrType::ShieldHP, std::max(0., shield - hurt));
    return -std::max(0., hurt - shield);
}

void Show(BaseBattle& battle, Fighter& on, const Buff& buff, AttrType type, EHurtType hurt, double change,
          double requested) {
    if (buff.row->ID == shieldWord)
        battle.effects.Show({.kind = Cue::Word, .who = on.id, .at = on.HitPoint(), .text = "Tips_skill_5"});
    const bool isWord = hurt == EHurtType::Unbeatable || hurt == EHurtType::ShieldNumb;
    const bool isOwnWound = buff.from.by == on.id && change < 0;
    if (isWord || (type == AttrType::HP && change != 0 && !isOwnWound))
        battle.effects.Show(
            {.kind = Cue::Number, .id = int(hurt), .who = on.id, .at = on.HitPoint(), .number = change});
    if (requested >= 0 || (type != AttrType::HP && type != AttrType::ShieldHP && type != AttrType::ShieldNumb)) return;
    if (on.IsMonster() || on.type == EntityType::WALL) battle.effects.Show({.kind = Cue::Flash, .who = on.id});
    if (on.type == EntityType::WALL) HasBeenHurt(battle, on);
}

void ApplyOne(BaseBattle& battle, Fighter& on, Buff& buff, const KFValue& change) {
    Fighter* const caster = battle.fighters.Get(buff.from.by);
    const bool isLife = change.key == AttrType::HP, isShield = change.key == AttrType::ShieldHP;
    const bool wasDead = on.IsDead();
    const int life = on.Value(AttrType::HP), most = on.Value(AttrType::MaxHP);

    double requested = RoundedDown(AmountOf(battle, on, buff, change));
    if (isShield) requested *= 1 + Share(on, AttrType::ShieldIncRate);
    double amount = requested;
    EHurtType type = EHurtType::Damage;
    if (isLife) {
        if (buff.row->BuffType == burden) amount = amount * std::max(whole + buff.hurtAddition, 0.) / whole;
        amount = std::min(amount, double(MissingLife(on)));
        if (amount < 0) amount = ThroughShields(battle, on, -amount, type);
    }
    amount = RoundedDown(amount);
    if (isLife && amount > 0 && caster) amount *= 1 + Share(*caster, AttrType::HealAdd);
    if (isShield) amount *= 1 + Share(on, AttrType::ShieldIncRate);

    const double changed = change.flag == AttrParamFlag::SetValue ? Set(battle, on, change.key, amount)
                                                                  : Add(battle, on, change.key, amount);
    if (!isLife && !isShield && changed != 0) {
        const auto known = std::ranges::find(buff.changes, change.key, &Buff::Change::attribute);
        if (known != buff.changes.end())
            known->amount += changed;
        else
            buff.changes.push_back({change.key, changed});
    }
    if (isLife && changed > 0) type = EHurtType::Hemophagia;
    if (isLife) Count(battle, buff.credit, on, std::max(0., -changed), std::max(0., changed));
    if (isShield && changed > 0) Count(battle, buff.credit, on, 0, changed);
    if (isLife && changed != 0) {
        if (caster) TellWound(battle, *caster, on, most, life);
        if (!wasDead && on.IsDead()) {
            TellDeath(battle, caster, on);
            if (caster && (buff.row->StatusType == Poison || buff.row->StatusType == Fire))
                Tell(battle, *caster,
                     {.type = ConditionType::EnemyDiedByPoisoningOrBurning, .attacker = caster, .target = &on});
        }
    }
    Show(battle, on, buff, change.key, type, changed, requested);
}

void Apply(BaseBattle& battle, Fighter& on, Buff& buff) {
    const XBuffCfg& row = *buff.row;
    if (buff.applied++ >= row.ApplyTimes && row.ApplyTimes) return;
    for (const Ints& change : row.EffectParam) {
        if (!on.isActive || buff.isOver) return;
        if (change.size() < 3) continue;
        KFValue what{AttrType(change[0]), AttrParamFlag(change[1]), double(change[2])};
        if (what.key == AttrType::Frozen && on.Value(AttrType::FrozenResist)) return;
        if (what.key == AttrType::RandomAttr) {
            const Fighter* caster = battle.fighters.Get(buff.from.by);
            what = Drawn(caster ? *caster : on, what);
        }
        ApplyOne(battle, on, buff, what);
    }
}

// "attribute, operator, value"
bool IsReached(const XBuffCfg& row, AttrType type, int value) {
    const Ints& wanted = row.RemoveTimeParam;
    if (wanted.size() < 3) {
        eng::log(
            eng::Level::Error,
            fmt::format("XXXXXXXX,移除时机参数值没配或者配置的不对，buff id：{} (RemoveTimeParam needs three values)",
                        row.ID));
        return false;
    }
    if (int(type) != wanted[0]) return false;
    switch (wanted[1]) {
    case 0: return value <= wanted[2];
    case 1: return value < wanted[2];
    case 2: return value == wanted[2];
    case 3: return value > wanted[2];
    case 4: return value >= wanted[2];
    default: return false;
    }
}
}

void AddBuff(BaseBattle& battle, Fighter& on, int id, const Blow& from) {
    if (id <= 0) return eng::log(eng::Level::Warning, fmt::format("buffID:{} is invalid", id));
    const auto* row = TableManager::Ins().Find<XBuffCfg>(id);
    if (!row || !CanLand(on, *row) || !MayJoin(battle, on, *row)) return;

    Buff& buff = on.buffs.emplace_back();
    buff.row = row;
    buff.from = from;
    buff.lifeTime = row->LifeTime < 0 ? std::numeric_limits<float>::infinity() : row->LifeTime / 1000.f;
    if (const Fighter* caster = battle.fighters.Get(from.by)) {
        // What a summon does to its own side is nobody's merit
        if (caster->type != EntityType::Summon || IsFoe(*caster, on)) buff.credit = caster->credit;
        buff.hurtAddition = HurtAddition(battle, *caster, on);
        if (row->BuffType == burden && !caster->IsDead())
            buff.lifeTime *= float(1 + Share(*caster, AttrType::BuffDurationAdd));
    }
    if (row->Interval / 1000.f <= everyStep) Apply(battle, on, buff);
}

void TickBuffs(BaseBattle& battle, Fighter& fighter, float dt) {
    if (fighter.buffs.empty()) return;
    if (std::ranges::any_of(fighter.buffs, &Buff::isOver))
        std::erase_if(fighter.buffs, [](const Buff& buff) { return buff.isOver; });
    for (std::size_t i = 0, count = fighter.buffs.size(); i < count; i++) {
        Buff& buff = fighter.buffs[i];
        if (buff.isOver) continue;
        const float interval = buff.row->Interval / 1000.f;
        buff.sinceApplied += dt;
        if (interval > 0 && buff.sinceApplied + rounding >= interval) {
            Apply(battle, fighter, buff);
            buff.sinceApplied = 0;
        }
        buff.age += dt;
        if (buff.age + rounding >= buff.lifeTime && buff.row->RemoveTime == int(EBuffRemoveType::TimeOver))
            End(battle, fighter, buff);
    }
}

void CheckRemove(BaseBattle& battle, Fighter& fighter, EBuffRemoveType event, AttrType type, int value) {
    for (std::size_t i = fighter.buffs.size(); i-- > 0;) {
        Buff& buff = fighter.buffs[i];
        if (buff.isOver || buff.row->RemoveTime != int(event)) continue;
        const Ints& wanted = buff.row->RemoveTimeParam;
        if (event == EBuffRemoveType::AfterAttack && !wanted.empty() && ++buff.attacks < wanted[0]) continue;
        if (event == EBuffRemoveType::AttributeChange && !IsReached(*buff.row, type, value)) continue;
        End(battle, fighter, buff);
    }
}

void RemoveBuffs(BaseBattle& battle, Fighter& fighter, const std::function<bool(const Buff&)>& which) {
    for (std::size_t i = fighter.buffs.size(); i-- > 0;)
        if (!fighter.buffs[i].isOver && which(fighter.buffs[i])) End(battle, fighter, fighter.buffs[i]);
}

}
