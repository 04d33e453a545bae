#include "battle/entities/Attributes.h"

#include "battle/scene/BaseBattle.h"
#include "meta/common/GameConfig.h"

#include <cmath>

namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
constexpr float healingSeconds = .999f;          // between two heals of who recovers: fifty steps make a second

bool HasResist(const Fighter& fighter, AttrType type) {
    switch (type) {
    case AttrType::Frozen: return fighter.Value(AttrType::FrozenResist) > 0;
    case AttrType::Repel: return fighter.Value(AttrType::RepelResist) > 0;
    case AttrType::Dizziness: return fighter.Value(AttrType::DizzinessResist) > 0;
    default: return false;
    }
}

// It has changed, or how much there can be. Buffs may wait for a certain share of it.
void TellOfLife(BaseBattle& battle, Fighter& fighter, double change) {
    if (fighter.type == EntityType::HERO && change < 0)
        Tell(battle, fighter, {.type = ConditionType::PlayerBeHit, .attacker = &fighter, .target = &fighter});
    const double most = fighter.Value(AttrType::MaxHP);
    const int share = most ? eng::clampInt(fighter.attributes.GetValueF(AttrType::HP) * whole / most) : 0;
    CheckRemove(battle, fighter, EBuffRemoveType::AttributeChange, AttrType::HP, share);
}

// More life comes healthy, but not to the fallen; with less, nobody keeps more than there is.
void LifeFollows(Fighter& fighter, double added) {
    auto& attributes = fighter.attributes;
    const double life = attributes.GetValueF(AttrType::HP);
    if (added > 0 && !fighter.IsDead()) attributes.SetValue(AttrType::HP, life + added);
    if (added < 0) attributes.SetValue(AttrType::HP, std::min(life, attributes.GetValueF(AttrType::MaxHP)));
}

// `added`: 0 when the value was set.
double Change(BaseBattle& battle, Fighter& fighter, AttrType type, double value, double added) {
    auto& attributes = fighter.attributes;
    if (type == AttrType::ShieldHP && fighter.type == EntityType::WALL)
        value = std::min(value, attributes.GetValueF(AttrType::MaxHP) * fighter.Value(AttrType::MaxSheildHP) / whole);
    const double before = attributes.GetValueF(type);
    attributes.SetValue(type, value);
    const double now = attributes.GetValueF(type);

    if (type == AttrType::MaxHP) LifeFollows(fighter, added);
    if (type == AttrType::HP) {
        if (fighter.type == EntityType::HERO && added > 0)
            battle.effects.Show({.kind = Cue::Number,
                                 .id = int(EHurtType::Hemophagia),
                                 .who = fighter.id,
                                 .at = fighter.HitPoint(),
                                 .number = added});
        if (fighter.type == EntityType::HERO || fighter.type == EntityType::Boss)
            battle.OnLifeChanged(fighter, now - before);
    }
    if (type == AttrType::HP || type == AttrType::MaxHP) TellOfLife(battle, fighter, now - before);
    for (auto* follow = Listed<OnAttribute>::first; follow; follow = follow->next)
        if (follow->type == type) follow->run(battle, fighter, before, now);
    return now - before;
}
}

double Add(BaseBattle& battle, Fighter& fighter, AttrType type, double amount, bool takesBack) {
    if (!takesBack && HasResist(fighter, type)) return 0;
    const auto& attributes = fighter.attributes;
    const double before = attributes.GetValueF(type);
    if (type == AttrType::HP && amount > 0) {
        if (fighter.IsDead()) return 0;  // nothing heals the fallen
        amount = std::min(amount * std::max(1 + attributes.GetValueF(AttrType::HealAdd) / whole, 0.),
                          attributes.GetValueF(AttrType::MaxHP) - before);
    }
    return Change(battle, fighter, type, before + amount, amount);
}

double Set(BaseBattle& battle, Fighter& fighter, AttrType type, double value) {
    return HasResist(fighter, type) ? 0 : Change(battle, fighter, type, value, 0);
}

double AddValue(BaseBattle& battle, Fighter& fighter, const KFValue& more) {
    return Add(battle, fighter, more.key, fighter.attributes.Amount(more));
}

void TakeHurt(BaseBattle& battle, Fighter& fighter, int damage) {
    const int shield = fighter.Value(AttrType::ShieldHP), life = fighter.Value(AttrType::HP);
    if (damage < shield) {
        Add(battle, fighter, AttrType::ShieldHP, -damage);
        return;
    }
    if (shield > 0) Set(battle, fighter, AttrType::ShieldHP, 0);
    Set(battle, fighter, AttrType::HP, std::max(life - (damage - shield), 0));
    HasBeenHurt(battle, fighter);
}

int MissingLife(const Fighter& fighter) {
    const auto& attributes = fighter.attributes;
    return eng::clampInt(std::floor(attributes.GetValueF(AttrType::MaxHP) - attributes.GetValueF(AttrType::HP)));
}

int BloodReturn(BaseBattle& battle, Fighter& fighter, int most) {
    const int heal = std::min(MissingLife(fighter), most);
    if (heal < 1) return 0;
    Add(battle, fighter, AttrType::HP, heal);
    return heal;
}

// ---- What follows some changes ----

// How much comes back each second is fixed when the rate changes.
static const Listed recovery{OnAttribute{AttrType::RecoverValue, [](BaseBattle&, Fighter& fighter, double, double) {
                                             const int rate = fighter.Value(AttrType::RecoverValue);
                                             const bool wasOn = fighter.regeneration >= 1;
                                             fighter.regeneration = float(std::floor(
                                                 double(std::max(rate, 0)) * fighter.Value(AttrType::MaxHP) / whole));
                                             if (fighter.type == EntityType::Summon) fighter.regeneration = 0;
                                             if (!wasOn) fighter.sinceHealed = 0;
                                         }}};

void TickAttributes(BaseBattle& battle, Fighter& fighter, float dt) {
    if (fighter.regeneration < 1) return;
    fighter.sinceHealed += dt;
    if (fighter.sinceHealed < healingSeconds) return;
    fighter.sinceHealed = 0;
    BloodReturn(battle, fighter, int(fighter.regeneration));
}

static const Listed size{
    OnAttribute{AttrType::PlayerSize, [](BaseBattle&, Fighter& fighter, double before, double now) {
                    fighter.size *= float((1 + now / whole) / (1 + before / whole));
                }}};

static const Listed night{OnAttribute{
    AttrType::GhostNight, [](BaseBattle& battle, Fighter&, double, double now) { battle.isPumpkinNight = now >= 1; }}};

static const Listed irrlichts{OnAttribute{
    AttrType::SpeBulletNum, [](BaseBattle& battle, Fighter& fighter, double, double now) {
        const double before = std::exchange(battle.counts.wisps, now);
        if (before != now)
            Tell(battle, fighter, {ConditionType::CheckIrrlichtFromNumToNum, &fighter, nullptr, now, before});
    }}};

}
