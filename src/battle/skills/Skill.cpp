#include "battle/scene/BaseBattle.h"
#include "meta/common/GameConfig.h"
#include "meta/tables/DataManager.h"

#include <cmath>

// Skills as fighters have them, and when the next one begins: cooldown, targets, order.
namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
constexpr int shortestCooldown = 50;             // ms
constexpr int heroGap = 100;                     // ms within which heroes begin who are ready at once
constexpr double slowest = 1;                    // a share, too: nobody is slowed down to nothing

bool IsOrdinary(const Skill& skill) {
    return skill.source == ESkillSourceType::Initiative || skill.source == ESkillSourceType::Equip;
}

bool IsActive(const Skill& skill) { return IsOrdinary(skill) || skill.source == ESkillSourceType::SpecialSkill; }

int CooldownOf(const Fighter& fighter, const Skill& skill) {
    const SkillRow& row = *skill.row;
    const int table = !skill.wasCast && row.InitCD >= 1 ? row.InitCD : row.SkillCD;
    const int base = table - row.DelayShotTime - row.ChargeTime;
    return std::max(shortestCooldown, skill.isBonding ? base : Hastened(fighter, base));
}

void CoolDown(const BaseBattle& battle, const Fighter& fighter, Skill& skill) {
    if (!skill.since) skill.since = battle.now;
    skill.cooldown = CooldownOf(fighter, skill);
    if (skill.isReady || battle.now - skill.since < skill.cooldown) return;
    skill.isReady = true;
    skill.since = battle.now;
}

bool IsUpForIt(const Fighter& fighter) {
    switch (fighter.type) {
    case EntityType::MapEntity: return true;
    case EntityType::WALL:
    case EntityType::Player: return false;
    default:
        return fighter.state != StateType::Prepare && fighter.state != StateType::Death &&
               fighter.state != StateType::Waiting && !fighter.IsDead();
    }
}

Cast CastOf(const Fighter& fighter, const Skill& skill) {
    return {{.by = fighter.id,
             .skill = skill.row,
             .instance = skill.instance,
             .isBonding = skill.isBonding,
             .isOfWeapon = skill.source == ESkillSourceType::Equip}};
}

// Looks for targets, too.
bool CanRelease(BaseBattle& battle, Fighter& fighter, Skill& skill) {
    const SkillKind& kind = *skill.row->kind;
    if (!skill.isReady || skill.isRemoved || !IsUpForIt(fighter)) return false;
    if (!kind.beginsItself(fighter, *skill.row)) return false;
    if (!kind.needsTarget) return true;
    battle.targets.GetAttackTargets(battle, CastOf(fighter, skill), skill.targets);
    return !skill.targets.empty() && battle.fighters.Get(skill.targets.front());
}

void TellOfBond(BaseBattle& battle, const Fighter& caster, const SkillRow& row) {
    for (BondsSkill& bond : battle.bonds[int(caster.camp)]) {
        if (!bond.skill || bond.skill->ID != row.ID) continue;
        bond.since = bond.released = battle.now;
        bond.elapsed = 0;
        battle.effects.Show({.kind = Cue::BondReleased, .id = row.ID, .who = caster.id, .at = caster.at});
    }
}

eng::Task<> Release(BaseBattle& battle, Fighter& caster, int instance) {
    const bool isHero = caster.type == EntityType::HERO;
    caster.isAttacking = true;
    const eng::Defer end{[&caster] { caster.isAttacking = false; }};
    battle.counts.releases += isHero;
    const eng::Defer giveBack{[&battle, isHero] { battle.counts.releases -= isHero; }};
    const bool waits = isHero && battle.counts.releases > 1;
    if (waits) co_await eng::delay(eng::ins<eng::Random>().number(0, heroGap));

    Skill* skill = FindSkill(caster, instance);
    if (!skill || !battle.InBattle()) co_return;
    if (waits) CanRelease(battle, caster, *skill);  // another one may have beaten whom he had chosen
    Cast cast = CastOf(caster, *skill);
    cast.targets = skill->targets;
    TellOfBond(battle, caster, *skill->row);
    co_await DoSkill(battle, cast);

    if (!cast.targets.empty()) cast.target = cast.targets.front();
    skill = FindSkill(caster, instance);
    if (skill) Restart(battle, *skill);
    if (battle.InBattle()) EndAttack(battle, caster, cast);
    caster.lastCast = cast;
}

// All that were ready, one after the other: who has died or was frozen meanwhile stops.
eng::Task<> ReleaseAll(BaseBattle& battle, Fighter& caster, std::vector<int> instances) {
    for (std::size_t i = 0; i < instances.size(); i++) {
        Skill* skill = FindSkill(caster, instances[i]);
        if (!skill || caster.isAttacking || !battle.InBattle()) continue;
        if (caster.Value(AttrType::CanNotAttack) > 0 && skill->row->ArmsSkill != 1) continue;
        if (i > 0 && (!CanAttack(caster) || !CanRelease(battle, caster, *skill))) continue;
        co_await Release(battle, caster, instances[i]);
    }
}

void LoseWhatIsRemoved(Fighter& fighter) {
    if (std::ranges::any_of(fighter.skills, &Skill::isRemoved))
        std::erase_if(fighter.skills, [](const Skill& skill) { return skill.isRemoved; });
    fighter.hears = 0;  // cards may have changed what they answer
    for (const Skill& skill : fighter.skills)
        if (skill.source == ESkillSourceType::Passive) fighter.hears |= skill.row->hears;
}
}

// The first hero may answer to a rest that is longer than a day.
static void Rest(BaseBattle& battle, Fighter& hero) {
    constexpr float longRest = 100'000;  // seconds
    const int before = int(hero.idle);
    hero.idle = hero.isAttacking ? 0 : hero.idle + eng::Time::fixedDt;
    if (hero.idle >= longRest && int(hero.idle) > before && &hero == battle.fighters.Hero())
        Tell(battle, hero, {.type = ConditionType::StandTenSec, .attacker = &hero, .now = hero.idle});
}

// ---- What somebody has ----

Skill* AddSkill(BaseBattle& battle, Fighter& fighter, int id, ESkillSourceType source, bool triggersNow) {
    const SkillRow* row = id > 0 ? battle.skills.Row(id, fighter) : nullptr;
    if (!row) return nullptr;
    const bool isPassive = row->SkillActionType == int(ESkillAction::Passive);
    if (isPassive && source == ESkillSourceType::SpecialSkill) return nullptr;
    if (!isPassive && row->SkillActionType != int(ESkillAction::Initiative)) return nullptr;
    const bool isOfWeapon = source == ESkillSourceType::Equip;  // two weapons may bring the same one
    if (!isPassive && !isOfWeapon && std::ranges::any_of(fighter.skills, [&](const Skill& skill) {
            return IsOrdinary(skill) && skill.row == row && !skill.isRemoved;
        }))
        return nullptr;

    Skill& skill = fighter.skills.emplace_back();
    skill.row = row;
    skill.instance = ++battle.counts.skills;
    skill.source = isPassive ? ESkillSourceType::Passive : source;
    if (!isPassive) return &skill;
    fighter.hears |= row->hears;
    Tell(battle, fighter, {.type = ConditionType::OnAddSkillSelf, .attacker = &fighter, .now = double(id)});
    if (triggersNow && (fighter.type == EntityType::HERO || fighter.type == EntityType::WALL))
        TriggerAtOnce(battle, fighter, skill);
    return &skill;
}

static void Remove(BaseBattle& battle, Skill& skill) {
    skill.isRemoved = true;
    skill.isReady = false;
    if (skill.row->kind->type == ESkillType::AreaBuff) battle.shots.EndOf(battle, skill.instance);
}

void RemoveSkill(BaseBattle& battle, Fighter& fighter, int id) {
    for (const auto source : {ESkillSourceType::Initiative, ESkillSourceType::Passive})
        for (Skill& skill : fighter.skills)
            if (skill.source == source && !skill.isRemoved && skill.row->ID == id) return Remove(battle, skill);
}

void RemoveSkills(BaseBattle& battle, Fighter& fighter, const std::function<bool(const Skill&)>& which) {
    for (Skill& skill : fighter.skills)
        if (!skill.isRemoved && which(skill)) Remove(battle, skill);
}

Skill* FindSkill(Fighter& fighter, int instance) {
    for (Skill& skill : fighter.skills)
        if (skill.instance == instance && !skill.isRemoved) return &skill;
    return nullptr;
}

float GetAttRange(const Fighter& fighter, const SkillRow& row) {
    return row.AttRange + float(fighter.attributes.GetValueF(AttrType::SkillRangeAdd) / whole);
}

float GetMaxAttackRange(const Fighter& fighter) {
    float most = 0;
    for (const Skill& skill : fighter.skills)
        if (IsOrdinary(skill) && !skill.isRemoved) most = std::max(most, GetAttRange(fighter, *skill.row));
    return most;
}

void CountSameTarget(BaseBattle& battle, const Blow& blow, Fighter& target) {
    Fighter* caster = battle.fighters.Get(blow.by);
    if (!caster) return;
    const int who = int(target.id.life);
    const bool isSame = std::exchange(CountOf(*caster, blow.skill->ID, lastStruck), who) == who;
    int& count = CountOf(*caster, blow.skill->ID, int(ConditionType::ComboCount));
    if (!isSame) count = 0;
    if (++count == 1) return CheckRemove(battle, *caster, EBuffRemoveType::ChangeTarget);
    if (!target.IsDead())
        Tell(battle, *caster, {.type = ConditionType::ComboCount, .attacker = caster, .target = &target});
}

int* FindCount(Fighter& fighter, int skill, int key) {
    for (auto& count : fighter.counts)
        if (count.skill == skill && count.key == key) return &count.value;
    return nullptr;
}

int& CountOf(Fighter& fighter, int skill, int key) {
    if (int* found = FindCount(fighter, skill, key)) return *found;
    return fighter.counts.emplace_back(Fighter::Count{skill, key}).value;
}

void RemoveCount(Fighter& fighter, int skill, int key) {
    std::erase_if(fighter.counts, [&](const auto& count) { return count.skill == skill && count.key == key; });
}

// ---- When it begins ----

int Hastened(const Fighter& fighter, int ms) {
    return eng::clampInt(std::floor(ms * whole / std::max(slowest, whole + fighter.Value(AttrType::AtkSpeed))));
}

void ProcessSkill(BaseBattle& battle, Fighter& fighter) {
    LoseWhatIsRemoved(fighter);
    if (fighter.type == EntityType::HERO) Rest(battle, fighter);
    if (fighter.type == EntityType::WALL || !CanAttack(fighter)) return;
    for (Skill& skill : fighter.skills)
        if (IsActive(skill)) CoolDown(battle, fighter, skill);
    if (fighter.isAttacking || !battle.InBattle()) return;

    // Special ones take the whole turn; the others go in their order.
    std::vector<const Skill*> ready;
    for (const bool isSpecial : {true, false}) {
        if (!ready.empty()) break;
        for (Skill& skill : fighter.skills)
            if (IsActive(skill) && (skill.source == ESkillSourceType::SpecialSkill) == isSpecial &&
                CanRelease(battle, fighter, skill))
                ready.push_back(&skill);
    }
    if (ready.empty()) return;
    if (ready[0]->source != ESkillSourceType::SpecialSkill)
        std::ranges::stable_sort(ready, {}, [](const Skill* skill) { return skill->row->SkillOrder; });
    std::vector<int> instances;
    for (const Skill* skill : ready) instances.push_back(skill->instance);
    battle.fighters.Start(fighter, ReleaseAll(battle, fighter, std::move(instances)));
}

void NoteCast(Fighter& caster, int instance) {
    Skill* own = FindSkill(caster, instance);
    if (!own) return;
    own->wasCast = true;
    own->cooldown = CooldownOf(caster, *own);
}

// Released at once, it has cooled since it was ready; else it begins anew.
void Restart(const BaseBattle& battle, Skill& skill) {
    skill.isReady = false;
    if (battle.now - skill.since > skill.cooldown)
        skill.since = battle.now - skill.row->DelayShotTime - skill.row->ChargeTime;
}

bool MayBeginItself(const Fighter&, const SkillRow& row) { return row.AutoRelease; }

void DoShockWaveSkill(BaseBattle& battle, Fighter& hero) {
    const int id = DataManager::GlobalCfgs(GlobalConfig::ShockWaveSkillId).Int();
    const auto own =
        std::ranges::find_if(hero.skills, [id](const Skill& skill) { return !skill.isRemoved && skill.row->ID == id; });
    if (own != hero.skills.end()) battle.fighters.Start(hero, DoSkill(battle, CastOf(hero, *own)));
}

}
