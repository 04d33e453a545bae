#include "battle/entities/Weapon.h"
#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"

// The road of one cast: wind-up, shot, and what follows.
namespace DAded {
namespace {
constexpr double whole = GameConfig::PERCENT_W;  // rates are of ten thousand
constexpr int removeDelay = 100;                 // ms until a thing of the map goes after its cast

void Shake(BaseBattle& battle) {
    if (Fighter* wall = battle.fighters.Wall())
        battle.effects.Show({.kind = Cue::Shake, .who = wall->id, .at = wall->at});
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

eng::Task<> LeaveTheMap(BaseBattle& battle, Fighter& thing) {
    co_await eng::delay(removeDelay);
    battle.fighters.Release(thing);
}

int EffectIn(const Texts& cell) { return cell.empty() ? 0 : std::atoi(cell[0].c_str()); }
}

eng::Task<> DoSkill(BaseBattle& battle, Cast cast) {
    Fighter* const caster = battle.fighters.Get(cast.by);
    if (!caster) co_return;
    const SkillRow& row = *cast.skill;
    const SkillKind& kind = *row.kind;
    const FighterId given = cast.target;
    if (!cast.target && !cast.targets.empty()) cast.target = cast.targets.front();
    NoteCast(*caster, cast.instance);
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

void EndAttack(BaseBattle& battle, Fighter& caster, const Cast& cast) {
    const SkillRow& row = *cast.skill;
    Combine(battle, caster, cast, row, cast.target, {});
    for (std::size_t i = 0; i < row.ComboSklls.size(); i++)  // each of them is an attack that has ended
        CheckRemove(battle, caster, EBuffRemoveType::AfterAttack);
    if (Chance(row.ReleaseEffType)) Shake(battle);
    CheckRemove(battle, caster, EBuffRemoveType::AfterAttack);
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
