#include "battle/entities/Weapon.h"
#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"
#include "meta/tables/DataManager.h"

#include <cmath>

// Skills as fighters have them, and the road of one release: cooldown, target, wind-up, shot, and what follows.
namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
constexpr int shortestCooldown = 50;             // ms
constexpr int heroGap = 100;                     // ms within which heroes begin who are ready at once
constexpr double slowest = 1;                    // a share, too: nobody is slowed down to nothing
constexpr int removeDelay = 100;                 // ms until a thing of the map goes after its cast

// Waits and cooldowns shrink with the attack speed.
int Hastened(const Fighter& fighter, int ms) {
    return eng::clampInt(std::floor(ms * whole / std::max(slowest, whole + fighter.Value(AttrType::AtkSpeed))));
}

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

void Shake(BaseBattle& battle) {
    if (Fighter* wall = battle.fighters.Wall())
        battle.effects.Show({.kind = Cue::Shake, .who = wall->id, .at = wall->at});
}

void TellOfBond(BaseBattle& battle, const Fighter& caster, const SkillRow& row) {
    for (BondsSkill& bond : battle.bonds[int(caster.camp)]) {
        if (!bond.skill || bond.skill->ID != row.ID) continue;
        bond.since = bond.released = battle.now;
        bond.elapsed = 0;
        battle.effects.Show({.kind = Cue::BondReleased, .id = row.ID, .who = caster.id, .at = caster.at});
    }
}

// A cast that no cooldown has called: it follows another one, or answers something.
void Follow(BaseBattle& battle, Fighter& caster, const Blow& after, int skill, FighterId target,
            std::optional<Vec2> place) {
    const SkillRow* row = battle.skills.Row(skill, caster);
    if (!row || !caster.isActive) return;
    Cast cast{{after.by, row, ++battle.counts.skills}};
    cast.target = target;
    cast.place = place;
    battle.fighters.Start(caster, DoSkill(battle, cast));
}

void Combine(BaseBattle& battle, Fighter& caster, const Blow& after, const SkillRow& row, FighterId target,
             std::optional<Vec2> place) {
    for (const Ints& combo : row.ComboSklls)
        if (combo.size() >= 2 && CheckCondition(battle, row, combo[0], {.attacker = &caster, .target = &caster}))
            Follow(battle, caster, after, combo[1], target, place);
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
    const SkillRow& row = *skill->row;
    Cast cast = CastOf(caster, *skill);
    cast.targets = skill->targets;
    TellOfBond(battle, caster, row);
    co_await DoSkill(battle, cast);

    if (!cast.targets.empty()) cast.target = cast.targets.front();
    skill = FindSkill(caster, instance);
    if (skill) Restart(battle, *skill);
    if (battle.InBattle()) {
        Combine(battle, caster, cast, row, cast.target, {});
        for (std::size_t i = 0; i < row.ComboSklls.size(); i++)  // each of them is an attack that has ended
            CheckRemove(battle, caster, EBuffRemoveType::AfterAttack);
        if (Chance(row.ReleaseEffType)) Shake(battle);
        CheckRemove(battle, caster, EBuffRemoveType::AfterAttack);
    }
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

eng::Task<> LeaveTheMap(BaseBattle& battle, Fighter& thing) {
    co_await eng::delay(removeDelay);
    battle.fighters.Release(thing);
}

int EffectIn(const Texts& cell) { return cell.empty() ? 0 : std::atoi(cell[0].c_str()); }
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

// ---- Releases ----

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

// Released at once, it has cooled since it was ready; else it begins anew.
void Restart(const BaseBattle& battle, Skill& skill) {
    skill.isReady = false;
    if (battle.now - skill.since > skill.cooldown)
        skill.since = battle.now - skill.row->DelayShotTime - skill.row->ChargeTime;
}

bool MayBeginItself(const Fighter&, const SkillRow& row) { return row.AutoRelease; }

Vec2 MuzzleOf(const Fighter& caster, const Blow& blow) {
    if (WeaponOf(caster, blow)) return caster.HitPoint();  // there he holds it
    const bool isSpecial = blow.skill->SkillAnim == "SpecialAttack1" && caster.body;
    const eng::Object* own = isSpecial ? caster.body->object->find("AttPos1") : nullptr;
    return own ? own->worldAt().xy() : caster.AtkPoint();
}

Vec2 EffectPlace(BaseBattle& battle, const Cast& cast) {
    if (cast.place) return *cast.place;
    const int place = cast.skill->SkillPosition;
    const Fighter* caster = battle.fighters.Get(cast.by);
    if (place == 0) return caster ? MuzzleOf(*caster, cast) : Vec2{};
    if (place <= 2) {
        const Fighter* target = battle.fighters.Get(cast.target);
        return target ? target->HitPoint() : Vec2{};
    }
    std::vector<Vec2> places;
    battle.targets.GetPositions(battle, cast, place, 1, places);
    return places.empty() ? Vec2{} : places.front();
}

Vec2 AimAt(const Fighter& target, const Fighter& caster) {
    const Vec2 at = target.HitPoint();
    return {target.type == EntityType::WALL ? caster.at.x : at.x, at.y};
}

eng::Task<> DoSkill(BaseBattle& battle, Cast cast) {
    Fighter* const caster = battle.fighters.Get(cast.by);
    if (!caster) co_return;
    const SkillRow& row = *cast.skill;
    const SkillKind& kind = *row.kind;
    const FighterId given = cast.target;
    if (!cast.target && !cast.targets.empty()) cast.target = cast.targets.front();
    if (Skill* own = FindSkill(*caster, cast.instance)) {
        own->wasCast = true;
        own->cooldown = CooldownOf(*caster, *own);
    }
    if (kind.showsEffects && !row.SkillEffect.empty()) {
        const bool isOwn = !cast.place && !row.SkillPosition;  // seen at the caster, whatever muzzle his shots have
        const Vec2 place = isOwn ? caster->AtkPoint() : EffectPlace(battle, cast);
        for (int effect : row.SkillEffect)
            if (effect > 0) battle.effects.ShowEffect(battle, effect, place, &cast);
    }

    co_await kind.body(battle, cast);

    if (row.IsDestroy == 1 && caster->type == EntityType::MapEntity)
        battle.fighters.Start(*caster, LeaveTheMap(battle, *caster));
    if (row.SkillActionType == int(ESkillAction::Initiative)) GiveBuffsAfterCast(battle, cast, given);
    if (kind.waitsForClip) co_await EndOfClip(battle, cast);
}

void DoShockWaveSkill(BaseBattle& battle, Fighter& hero) {
    const int id = DataManager::GlobalCfgs(GlobalConfig::ShockWaveSkillId).Int();
    const auto own =
        std::ranges::find_if(hero.skills, [id](const Skill& skill) { return !skill.isRemoved && skill.row->ID == id; });
    if (own != hero.skills.end()) battle.fighters.Start(hero, DoSkill(battle, CastOf(hero, *own)));
}

eng::Task<> EndOfClip(BaseBattle& battle, Cast cast) {
    Fighter* caster = battle.fighters.Get(cast.by);
    if (const Skill* own = caster ? FindSkill(*caster, cast.instance) : nullptr)
        co_await eng::delay(own->clip - cast.skill->DelayShotTime);
}

// The attack clip; scenery and summons only when nothing is charged.
static void PlayAttack(BaseBattle& battle, Fighter& caster, const Cast& cast) {
    const SkillRow& row = *cast.skill;
    const bool isOther = caster.type == EntityType::Summon || caster.type == EntityType::MapEntity;
    if (caster.type == EntityType::WALL || (isOther && row.ChargeTime)) return;
    if (caster.type == EntityType::Summon && row.kind->type == ESkillType::SelectTargets) return;
    if (caster.type == EntityType::MapEntity) {
        PlayClip(caster, "attack");
        return;
    }
    const float tempo = float(std::max(1., 1 + caster.attributes.GetValueF(AttrType::AtkSpeed) / whole));
    const std::string_view clip = row.SkillAnim.empty() ? std::string_view("Attack") : row.SkillAnim;
    // A hasty pest doesn't move faster, but goes on sooner
    const float length = row.AnimCount > 0 ? PlayClip(caster, clip, caster.IsMonster() ? 1 : tempo) : 0;
    if (const Fighter* target = battle.fighters.Get(cast.target)) caster.looksAt = target->at;
    if (Skill* own = FindSkill(caster, cast.instance)) own->clip = int(length / tempo * 1000);
}

static void Warn(BaseBattle& battle, const Cast& cast, int charge) {
    const SkillRow& row = *cast.skill;
    const Fighter& caster = *battle.fighters.Get(cast.by);
    const Fighter* target = battle.fighters.Get(cast.target);
    Warning warning{.effect = row.WarningEffect, .caster = cast.by, .target = cast.target, .from = caster.at};
    warning.at = cast.place ? *cast.place : target ? AimAt(*target, caster) : caster.AtkPoint();
    if (!row.WarningRadius.empty())
        warning.size = {row.WarningRadius[0], row.WarningRadius.size() == 2 ? row.WarningRadius[1] : 0};
    warning.since = battle.now;
    warning.until = battle.now + std::max(charge, 20);
    battle.effects.Warn(warning);
}

eng::Task<> Prepare(BaseBattle& battle, Cast cast, bool warns) {
    Fighter* const caster = battle.fighters.Get(cast.by);
    if (!caster) co_return;
    const SkillRow& row = *cast.skill;
    const bool isSelect = row.kind->type == ESkillType::SelectTargets;
    const int charge = row.ChargeTime >= 1 ? Hastened(*caster, row.ChargeTime) : 0;
    const auto hasFallen = [caster, wasAlive = !caster->IsDead()] {  // some answer their own death
        return wasAlive && caster->IsMonster() && caster->IsDead();
    };

    // A monster stands still while it charges.
    const bool isMonster = caster->IsMonster() && caster->state != StateType::Death;
    const bool isForced = isMonster && (row.ChargeTime > 0 || isSelect);
    const bool isOnHisWay = caster->state == StateType::Hit || caster->state == StateType::Idle ||
                            caster->state == StateType::Force;  // once he is free, and no longer winds up for another
    const StateType before = isOnHisWay ? StateType::Move : caster->state;
    if (isForced) SetState(battle, *caster, StateType::Force);
    if (row.WarningEffect && warns) Warn(battle, cast, charge);
    co_await eng::nextFrame();
    if (!hasFallen()) PlayAttack(battle, *caster, cast);
    co_await eng::delay(charge);
    co_await eng::until([&] { return !hasFallen(); });  // the fallen go no further: this ends with them
    if (isForced && !caster->IsDead()) SetState(battle, *caster, before);
    if (isSelect || row.SoundAttID.empty()) co_return;
    if (row.SoundAttID.starts_with("M_Ear")) {  // great bosses have gestures of their own: a blow that shakes all,
        PlayClip(*caster, "skill");
        battle.effects.Thud();
    } else if (row.SoundAttID.starts_with("M_Dr")) {  // and a call to their helpers
        PlayClip(*caster, "skill2");
        battle.effects.Show({.kind = Cue::Sound, .text = "Bosswave"});
    } else if (!row.SoundAttID.starts_with("M_")) {  // no sound has such a name
        battle.effects.Show({.kind = Cue::Sound, .who = cast.by, .at = caster->at, .text = row.SoundAttID});
    }
}

eng::Task<> PrepareAndShoot(BaseBattle& battle, Cast cast) {
    co_await Prepare(battle, cast);
    co_await battle.shots.Shoot(battle, cast);
    ShowReleaseEffects(battle, cast, true);
}

void FindLiving(BaseBattle& battle, Cast& cast) {
    constexpr int tries = 52;  // a choice by chance may meet the dead
    const auto isAlive = [&] {
        const Fighter* target = cast.targets.empty() ? nullptr : battle.fighters.Get(cast.targets.front());
        return target && target->isActive && !target->IsDead();
    };
    for (int i = 0; i < tries && !isAlive(); i++) {
        battle.targets.GetAttackTargets(battle, cast, cast.targets);
        if (cast.targets.empty()) break;
    }
    if (!isAlive()) cast.targets.clear();
    cast.target = cast.targets.empty() ? FighterId{} : cast.targets.front();
}

void BeginAttack(BaseBattle& battle, const Cast& cast) {
    constexpr int key = int(ConditionType::AttackCount);
    Fighter* caster = battle.fighters.Get(cast.by);
    int* attacks = caster ? FindCount(*caster, cast.skill->ID, key) : nullptr;
    const int count = attacks ? std::exchange(*attacks, 0) : 0;  // the answer may be an attack of the same skill
    if (count && !Tell(battle, *caster, {.type = ConditionType::AttackCount, .attacker = caster, .now = double(count)}))
        CountOf(*caster, cast.skill->ID, key) += count;
}

void ShowReleaseEffects(BaseBattle& battle, const Cast& cast, bool startToo) {
    const Fighter* caster = battle.fighters.Get(cast.by);
    if (!caster) return;
    const SkillRow& row = *cast.skill;
    if (const int effect = EffectIn(row.ReleaseEffect))
        battle.effects.Show({.kind = Cue::Effect,
                             .id = effect,
                             .who = cast.by,
                             .at = caster->HitPoint(),
                             .text = row.ReleaseEffect.size() > 1 ? std::string_view(row.ReleaseEffect[1]) : ""});
    if (const int effect = startToo && !cast.isOfWeapon ? EffectIn(row.StartEffect) : 0)
        battle.effects.ShowEffect(battle, effect, caster->AtkPoint(), &cast);
}

// ---- What follows ----

void OnDoNextSkill(BaseBattle& battle, const Blow& after, int skill, FighterId target, std::span<const Vec2> places) {
    Fighter* caster = battle.fighters.Get(after.by);
    const SkillRow* row = caster && battle.InBattle() ? battle.skills.Row(skill, *caster) : nullptr;
    if (!row) return;
    bool hasShaken = false;
    const auto follow = [&](Vec2 place, Vec2 placeOfCombos) {
        Follow(battle, *caster, after, skill, target, place);
        if (!hasShaken && Chance(row->ReleaseEffType)) {
            Shake(battle);
            hasShaken = true;
        }
        Combine(battle, *caster, after, *row, target, placeOfCombos);
    };
    for (Vec2 place : places) follow(place, place);
    if (!places.empty()) return;
    const Fighter* struck = battle.fighters.Get(target);
    follow(struck ? struck->HitPoint() : Vec2{}, {});
}

void OnShootFinished(BaseBattle& battle, const Blow& blow, std::span<const Vec2> places) {
    const Ints& next = blow.skill->NextId;
    if (next.size() < 2 || !next[0]) return;
    const auto* row = TableManager::Ins().Row<SkillConditionCfg>(next[0]);
    if (row && row->Type == int(ConditionSort::Chance) && CheckCondition(battle, *blow.skill, next[0], {}))
        OnDoNextSkill(battle, blow, next[1], {}, places);
}

}
