#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "engine/tween.h"
#include "framework/PathConfig.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/DataManager.h"

#include <cmath>

namespace DAded {
namespace {
constexpr double whole = 10000;       // shares are of this
constexpr float flySeconds = .2f;     // a push lasts so long, and so does each half of a throw
constexpr float unseenOfDeath = .1f;  // seconds by which a pest goes before the end of its clip "dead"

eng::Task<> BecomeTarget(Fighter& monster, int ms) {
    co_await eng::delay(ms);
    monster.canBeAttacked = true;
}

eng::Task<> LieDown(BaseBattle& battle, Fighter& dead, int ms) {
    co_await eng::delay(ms);
    battle.fighters.Release(dead);
}

eng::Task<> Fly(BaseBattle& battle, Fighter& monster, Vec2 to, StateType before) {
    const Vec2 from = monster.at;
    const double start = eng::ins<eng::Time>().now;
    for (float part = 0; part < 1;) {
        co_await eng::nextFrame();
        part = std::min(float(eng::ins<eng::Time>().now - start) / flySeconds, 1.f);
        monster.at = from + (to - from) * eng::ease(eng::Ease::QuadOut, part);
    }
    if (monster.state == StateType::Hit) SetState(battle, monster, before);
}

eng::Task<> Bounce(Fighter& monster, float height) {
    const double start = eng::ins<eng::Time>().now;
    float risen = 0;
    for (float part = 0; part < 2;) {
        co_await eng::nextFrame();
        part = std::min(float(eng::ins<eng::Time>().now - start) / flySeconds, 2.f);
        const float now =
            height * (part < 1 ? eng::ease(eng::Ease::QuartOut, part) : 1 - eng::ease(eng::Ease::QuartIn, part - 1));
        monster.at.y += now - std::exchange(risen, now);
    }
    monster.isFlung = false;
}

// Boss and crowd grow with the level and the wave; what a monster is then is the base of all bonuses.
void GrowWith(AttributeSet& attributes, const PowerUp& power) {
    if (power.factors.size() >= 2) {
        attributes.SetValue(AttrType::MaxHP, power.factors[0] * attributes.GetValueF(AttrType::MaxHP));
        attributes.SetValue(AttrType::BasicAtk,
                            std::max(power.factors[1] * attributes.GetValueF(AttrType::BasicAtk), 1.));
    }
    for (const auto& [type, flag, value] : power.attributes) {
        const bool isShare = flag == AttrParamFlag::Percent || flag == AttrParamFlag::CurPercent;
        attributes.SetValue(type, isShare ? value / whole * attributes.GetValueF(type) : value);
    }
}

eng::Task<> PayCoin(BaseBattle& battle) {
    co_await eng::delay(int(Cue::coinSeconds * 1000));
    ChangeSilverCoin(battle, 1);
}

void DropCoin(BaseBattle& battle, const Fighter& monster) {
    battle.fighters.Start(*battle.fighters.Wall(), PayCoin(battle));  // also when the field is cleared meanwhile
    battle.effects.FlyCoins(monster.at, 1);
}
}

Fighter* CreateMonster(BaseBattle& battle, int id, Vec2 at, const PowerUp& power, int bornEffect) {
    const auto* row = TableManager::Ins().Row<XMonsterCfg>(id);
    if (!row) return nullptr;
    if (row->BornPos.size() >= 3) at = {row->BornPos[0], row->BornPos[1]};
    const bool isSpecial = row->MonsterType == int(EntityType::Elite) || row->MonsterType == int(EntityType::Boss);
    const auto kind = isSpecial ? EntityType(row->MonsterType) : EntityType::Monster;
    Fighter& monster = battle.fighters.Create(kind == EntityType::Boss ? Group::Bosses : Group::Monsters,
                                              PathConfig::GetMonsterPath(row->MonsterModel), at);
    monster.type = kind;
    monster.monster = row;
    if (row->Scale > 0) monster.size = row->Scale;

    auto& attributes = monster.attributes;
    for (const auto& own : row->Attribute)
        if (own.size() >= 2) attributes.SetValue(AttrType(own[0]), own[1]);
    GrowWith(attributes, power);
    attributes.SetValue(AttrType::HP, attributes.GetValueF(AttrType::MaxHP));
    attributes.UpdateAllCur2BaseAttr();
    attributes.SetValue(AttrType::MaxHP, attributes.GetValueF(AttrType::MaxHP) * battle.MonsterHpCorrection());
    attributes.SetValue(AttrType::HP, attributes.GetValueF(AttrType::MaxHP));
    Set(battle, monster, AttrType::RecoverValue, attributes.GetValueF(AttrType::RecoverValue));

    for (int skill : row->SkillID) AddSkill(battle, monster, skill);
    for (int skill : row->SpecialSkillID) AddSkill(battle, monster, skill, ESkillSourceType::SpecialSkill);
    UpdateArriveDistance(monster);

    // So that nobody strikes what has not come into sight yet
    const double seconds = at.y * .78 / std::max(SpeedOf(monster), .001f);
    battle.fighters.Start(monster, BecomeTarget(monster, int(std::lrint(std::clamp(seconds * 1000, 1., 2000.)))));

    if (const int effect = bornEffect ? bornEffect : row->BornEffect)
        battle.effects.Show({.kind = Cue::Effect, .id = effect, .at = at});
    SetState(battle, monster, StateType::Move);
    battle.cards.Greet(battle, monster);
    const Happening spawn{ConditionType::MonsterSpawn, &monster, &monster, double(id)};
    Tell(battle, monster, spawn);
    TellHeroes(battle, {ConditionType::MonsterSpawn, {}, &monster, double(id)});
    Tell(battle, monster, {ConditionType::BeAttackerHPHig, &monster, &monster, 1, 0});
    return &monster;
}

void PushBack(BaseBattle& battle, const Fighter& attacker, Fighter& monster, int percent) {
    const double resists = monster.Value(AttrType::RepelResist) / whole;
    if (!monster.IsMonster() || monster.monster->MonsterType == int(EntityType::Boss) || monster.IsDead() ||
        resists >= 1 || monster.state == StateType::Hit || monster.isFlung)
        return;
    const double distance = (1 + attacker.Value(AttrType::Repel) / whole) * (1 - resists) * percent / 100;
    Vec2 way = monster.AnchorPosition() - attacker.AnchorPosition();
    // Thrown straight back, he would walk into a trap for ever.
    constexpr float aside = .3f;
    if (attacker.type == EntityType::MapEntity && std::abs(way.x) < aside) way.x = std::copysign(aside, way.x);
    Vec2 to = battle.map.CheckIsInMap(monster.at + way.unit() * float(distance));
    if (way.y > 0) to.y = std::max(to.y, monster.at.y);  // who is still coming in is not pulled further
    const StateType before = monster.state == StateType::Idle ? StateType::Move : monster.state;
    SetState(battle, monster, StateType::Hit);
    battle.fighters.Start(monster, Fly(battle, monster, to, before));
}

void ThrowUp(BaseBattle& battle, Fighter& monster, int percent) {
    if (!monster.IsMonster() || monster.monster->MonsterType == int(EntityType::Boss) || monster.IsDead() ||
        monster.state == StateType::Hit || std::exchange(monster.isFlung, true))
        return;
    battle.fighters.Start(monster, Bounce(monster, float(percent / whole)));
}

void Die(BaseBattle& battle, Fighter& dead, bool isBeaten) {
    if (!dead.isActive || dead.state == StateType::Death || dead.type == EntityType::WALL ||
        dead.type == EntityType::MapEntity)
        return;
    if (std::exchange(dead.march.isOn, false)) CheckRemove(battle, dead, EBuffRemoveType::MonsterExitState);
    dead.state = StateType::Death;
    const auto endsWithLife = [](const Buff& buff) { return buff.row->DeathRemove == 1; };
    if (!dead.IsMonster()) {  // heroes stay where they fell
        RemoveBuffs(battle, dead, endsWithLife);
        if (dead.type == EntityType::Summon)
            battle.fighters.Release(dead);
        else
            PlayClip(dead, "dead");
        return;
    }

    dead.canBeAttacked = false;
    if (dead.body->collider) dead.body->collider->setEnabled(false);
    PlayerEntity& player = battle.player;
    if (player.coinsOfKills < DataManager::GlobalCfgs(GlobalConfig::MonsterDeathGetCoinMax).Int() &&
        player.attributes.GetValue(AttrType::EnemyDeadGetCoin) >= eng::ins<eng::Random>().number(0, int(whole))) {
        player.coinsOfKills++;
        DropCoin(battle, dead);
    }
    if (isBeaten) {
        battle.result.kills++;
        auto& ever = PlayerManager::Ins().PlayerData.KillMonsterNum;
        ever.Note(ever + 1);  // also if the game ends before the battle does
    }
    if (battle.InBattle()) {
        battle.OnKilled(dead);
        if (dead.monster->Drop > 0) battle.trophies.AddDrop(battle, dead);
    }
    RemoveBuffs(battle, dead, [](const Buff&) { return true; });
    battle.counts.killsOfWave++;
    if (Fighter* hero = battle.fighters.Hero())
        Tell(battle, *hero, {ConditionType::KillMonsterNum, hero, hero, double(battle.counts.killsOfWave)});
    eng::ins<eng::Events>().send(EventConfig::OnMonsterDeath, MonsterDeathEvent{dead.id});
    if (const int effect = dead.monster->DieEffect) battle.effects.ShowEffect(battle, effect, dead.at + Vec2{0, .5f});
    const float seconds = std::max(PlayClip(dead, "dead") - unseenOfDeath, 0.f);
    battle.fighters.Start(dead, LieDown(battle, dead, int(std::lrint(seconds * 1000))));
}

void Dismiss(BaseBattle& battle, Fighter& monster) {
    Set(battle, monster, AttrType::HP, 0);
    Die(battle, monster, false);
}

static void MonsterHurt(BaseBattle& battle, Fighter& monster) {
    if (!std::exchange(monster.wasHit, true)) Tell(battle, monster, {ConditionType::FirstBeHit, &monster, &monster});
    const int rate = monster.Value(AttrType::DropSilverCoinRate);
    if (monster.IsDead() && monster.Value(AttrType::ShapeShift) && rate > 0 &&
        rate >= eng::ins<eng::Random>().number(1, int(whole) + 1))
        DropCoin(battle, monster);
}

void HasBeenHurt(BaseBattle& battle, Fighter& fighter) {
    constexpr int shaking = 6300;   // so many of 10,000 blows to heroes shake the field,
    constexpr double softly = .03;  // as in a duel there are many
    if (fighter.IsMonster()) MonsterHurt(battle, fighter);
    if (fighter.type == EntityType::HERO && eng::ins<eng::LookRandom>().number(0, int(whole)) < shaking)
        battle.effects.Show({.kind = Cue::Shake, .who = fighter.id, .number = softly});
    if (fighter.type == EntityType::WALL)
        Tell(battle, fighter, {ConditionType::WallBeAttackCount, &fighter, {}, double(++battle.counts.wallHits)});
}

}
