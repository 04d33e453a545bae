#include "battle/projectiles/Shots.h"

#include "battle/projectiles/CollisionBody.h"
#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"

#include <cmath>

namespace DAded {
using eng::log;

namespace {
constexpr Vec2 kOutOfSight{8, 12.2f};   // half the field, and a rim in which shots still count
constexpr float kArrived = .5f;         // so near to the next one of its chain it flies on straight
constexpr float kEdge = .2f;            // the band in which edges turn a shot back
constexpr float kForever = 2147483648;  // a FlyTime from here on: neither time nor place ends it

// Whom the shots of a fighter meet.
std::uint32_t MeetsOf(const ShotCfg& cfg, const Fighter* caster, const SkillRow* skill) {
    const char* layer = "PlayerBullet";
    if (!cfg.Layer.empty())
        layer = cfg.Layer.c_str();
    else if (caster && caster->camp == ECamp::Opponent)
        layer = "SpeEnemyBullet";
    else if (caster && caster->IsMonster())
        layer = skill && !skill->FilterCondition.empty() && skill->FilterCondition[0] == 3 ? "SpeEnemyBullet"
                                                                                           : "EnemyBullet";
    return eng::meets(eng::layerNamed(layer));
}

float SpinOf(const ShotCfg& cfg, Vec2 way) {
    auto& chance = eng::ins<eng::LookRandom>();
    const float spin = cfg.Spin + chance.real(-cfg.rotationSpeedRange, cfg.rotationSpeedRange);
    switch (cfg.RotationDirection) {
    case RotationDir::counter: return spin;
    case RotationDir::clockwise: return -spin;
    case RotationDir::random: return chance.number(0, 2) ? spin : -spin;
    case RotationDir::directional: return std::copysign(spin, -way.x);
    }
    return spin;
}

// Where a shot has ended or passed through somebody, its skill may go on.
void GoOn(BaseBattle& battle, const Shot& shot, bool hasMissed) {
    if (!shot.blow.skill || shot.blow.skill->NextId.size() < 2) return;
    const int condition = shot.blow.skill->NextId[0];
    const auto* row = TableManager::Ins().Find<SkillConditionCfg>(condition);
    if (!row) return;
    const Vec2 place = shot.cfg->Look == ShotLook::Ground ? (shot.tail + shot.at) * .5f : shot.at;
    if ((hasMissed && row->Type == 3 && row->Condition == int(ConditionType::BulletMiss)) ||
        (row->Type == 1 && CheckCondition(battle, *shot.blow.skill, condition, {})))
        OnDoNextSkill(battle, shot.blow, shot.blow.skill->NextId[1], {}, {&place, 1});
}

void GoAlong(const BaseBattle& battle, Shot& shot) {
    const Fighter* host = battle.fighters.Get(shot.host);
    if (!host || (shot.parent != ParentType::always && !battle.shots.IsUnderWay(shot.volley))) return;
    const Vec2 step = host->at - std::exchange(shot.hostAt, host->at);
    shot.from = shot.from + step;
    shot.at = shot.at + step;
}

bool IsSpent(const BaseBattle& battle, const Shot& shot) {
    const ShotCfg& cfg = *shot.cfg;
    if (shot.blow.skill && shot.blow.skill->kind->type == ESkillType::AreaBuff) {  // traps go with who has laid them
        const Fighter* owner = battle.fighters.Get(shot.blow.by);
        if (!owner || !owner->isActive) return true;
    }
    if (cfg.FadeTime > 0 && shot.age >= cfg.FadeAfter + cfg.FadeTime) return true;
    if (cfg.FlyTime >= kForever) return false;
    const Vec2 place = cfg.Look == ShotLook::Beam ? shot.tail : shot.at;  // a beam is where it begins
    if (shot.age >= cfg.FlyTime || (place - shot.from).length() > cfg.Range) return true;
    if (!cfg.IsCheckOffScreen || cfg.kind->comesBack ||
        (std::abs(place.x) <= kOutOfSight.x && std::abs(place.y) <= kOutOfSight.y))
        return false;
    const Fighter* caster = battle.fighters.Get(shot.blow.by);
    return !caster || caster->type != EntityType::Summon;
}

void Burst(BaseBattle& battle, const Shot& shot, Vec2 at, FighterId who = {}) {
    if (const int effect = shot.cfg->Explosion)
        battle.effects.Show({.kind = Cue::Effect,
                             .id = effect,
                             .who = who,
                             .at = at,
                             .turn = shot.cfg->ExplosionRotation ? shot.turn : 0});
}

void Bounce(BaseBattle& battle, Shot& shot) {
    const ShotCfg& cfg = *shot.cfg;
    bool isLucky = false;
    if (!cfg.IsCatapult) {
        isLucky = cfg.ProbabilityCatapult > 0 && cfg.ProbabilityCatapult >= eng::ins<eng::Random>().number(0, 10001);
        if (!isLucky) return battle.shots.End(battle, shot);
        shot.bounces = 0;  // it goes on for as long as it is lucky
    }
    if ((!isLucky && shot.bounces >= shot.mostBounces) || !battle.shots.TurnToNext(battle, shot))
        return battle.shots.End(battle, shot);
    shot.bounces++;
}
}

bool IsOutOfReach(const SkillRow& skill, const Fighter& target) {
    const int pattern = target.Value(AttrType::MovementPattern);
    return std::ranges::any_of(skill.SkyType, [&](int sky) { return sky >= 1 && sky <= 3 && pattern == sky - 2; });
}

void Head(Shot& shot, Vec2 way) {
    if (way == Vec2{}) return;
    shot.way = way.unit();
    shot.turn = eng::angleOf(shot.way);
}

bool Rebound(Shot& shot, Vec2 normal) {
    const float into = shot.way.x * normal.x + shot.way.y * normal.y;
    if (into >= 0) return false;
    Head(shot, shot.way - normal * (2 * into));
    return true;
}

void Fly(BaseBattle& battle, Shot& shot, float dt) {
    const ShotCfg& cfg = *shot.cfg;
    if (shot.age < cfg.DelayedFiringTime) return;
    if (shot.bounces && shot.target) {
        const Fighter* next = battle.fighters.Get(shot.target);
        const Vec2 left = next ? next->HitPoint() - shot.at : Vec2{};
        if (left.length() >= kArrived) {
            Head(shot, left);
        } else {
            shot.target = {};
            // Nobody strikes a friend: he only passes the shot on.
            const Fighter* caster = battle.fighters.Get(shot.blow.by);
            if (next && caster && !IsFoe(*caster, *next) && !battle.shots.TurnToNext(battle, shot, true))
                return battle.shots.End(battle, shot);
        }
    }
    const float step = shot.speed * dt;
    std::optional<Vec2> back;
    if (cfg.CatapultOnTheScreenCount > 0) {
        if (shot.rebounds < cfg.CatapultOnTheScreenCount) back = battle.map.IsOnScreen(shot.at, kEdge);
    } else if (cfg.IsCatapultOnTheLaser) {
        const Fighter* caster = battle.fighters.Get(shot.blow.by);
        const float band = 2 * step;  // nobody jumps over them between two frames
        if (caster) back = battle.map.IsOnLaser(shot.at, band, caster->camp);
    }
    if (back && Rebound(shot, *back)) shot.rebounds++;
    shot.at = shot.at + shot.way * step;
}

void OnHit(BaseBattle& battle, Shot& shot, Fighter& target) {
    const Fighter* caster = battle.fighters.Get(shot.blow.by);
    if (!caster || !shot.blow.skill || !IsFoe(*caster, target) || target.Value(AttrType::Conceal) >= 1) return;
    if (IsOutOfReach(*shot.blow.skill, target))
        return battle.effects.Show({.kind = Cue::Word, .who = target.id, .text = "Miss"});

    const auto strike = [&](float addition) {
        const auto touch = std::ranges::find(shot.inside, target.id, &Shot::Touch::who);
        Burst(battle, shot, touch == shot.inside.end() ? target.HitPoint() : touch->point, target.id);
        CountSameTarget(battle, shot.blow, target);
        Strike(battle, shot.blow, target, addition, shot.crit);
    };
    shot.hits++;
    switch (shot.blow.skill->HurtType) {
    case 0: return strike(0);  // all, and flies on
    case 1:
        if (shot.hits > 1) return;
        strike(0);
        return battle.shots.End(battle, shot);
    case 2:  // pierces so many
        if (shot.hits <= shot.mostHits)
            strike(float(shot.hits - 1) * float(caster->Value(AttrType::PenetrasionDmgInc)) / 10000 + shot.addition);
        if (shot.hits >= shot.mostHits) return battle.shots.End(battle, shot);
        return GoOn(battle, shot, false);
    case 4:  // hops from one to the next
        strike(float(shot.bounces) * float(caster->Value(AttrType::CatapultDmgInc)) / 10000 + shot.addition);
        if (!target.IsDead() && std::ranges::find(shot.struck, target.id) == shot.struck.end())
            shot.struck.push_back(target.id);
        return Bounce(battle, shot);
    }
}

bool ShootManager::TurnToNext(BaseBattle& battle, Shot& shot, bool isFromFriend) {
    const Fighter* caster = battle.fighters.Get(shot.blow.by);
    if (!caster) return false;
    std::erase_if(shot.struck, [&](FighterId id) {
        const Fighter* one = battle.fighters.Get(id);
        return !one || one->IsDead();
    });
    found_.clear();
    battle.targets.SelectTargets(battle, shot.blow, {.at = shot.at, .isFromWall = false, .except = shot.struck},
                                 found_);
    FighterId next = found_.empty() ? FighterId{} : found_.front();
    if (!next && shot.struck.size() >= 2) next = shot.struck.front();  // back to the first one
    if (!next && shot.cfg->IsCatapultPlayer && shot.mostBounces - shot.bounces >= 2) {
        if (isFromFriend) {
            if (!shot.struck.empty()) next = shot.struck.front();
        } else {
            float nearest = INFINITY;
            battle.fighters.Each([&](Fighter& one) {
                const float distance = (one.at - shot.at).length();
                if (one.type != EntityType::HERO || IsFoe(*caster, one) || distance >= nearest) return;
                nearest = distance;
                next = one.id;
            });
        }
    }
    const Fighter* target = battle.fighters.Get(next);
    if (!target) return false;
    shot.target = next;
    Head(shot, target->HitPoint() - shot.at);
    return true;
}

const ShotKind* FindShotKind(std::string_view name) {
    const Listed<ShotKind>* kind = Listed<ShotKind>::first;
    while (kind && kind->name != name) kind = kind->next;
    return kind;
}

const ShotCfg* ShootManager::ShotFile(const std::string& name) {
    auto [known, isNew] = shotFiles_.try_emplace(name);
    if (!isNew) return known->second.get();
    const auto text = eng::load<std::string>(PathConfig::GetBulltPath(name) + ".json");
    auto cfg = std::make_unique<ShotCfg>();
    if (!text) return nullptr;
    if (!eng::fromJson(*text, *cfg)) return log(eng::Level::Error, "this is no JSON: " + name), nullptr;
    cfg->kind = FindShotKind(cfg->Kind);
    if (!cfg->kind) return log(eng::Level::Error, "no such kind of shot: " + cfg->Kind + " of " + name), nullptr;
    if (cfg->kind->read) cfg->own = cfg->kind->read(*text);
    return (known->second = std::move(cfg)).get();
}

Shot& ShootManager::Add(BaseBattle& battle, const ShotCfg& cfg, const Blow& blow, Vec2 at, Vec2 way, float speed,
                        FighterId target) {
    const Blow own = blow;  // it may belong to a shot that moves in memory now
    if (launched_ == new_.size()) new_.emplace_back();
    Shot& shot = new_[launched_++];
    auto inside = std::move(shot.inside);  // their memory serves again
    auto struck = std::move(shot.struck);
    inside.clear();
    struck.clear();
    const Fighter* caster = battle.fighters.Get(own.by);
    shot = {.at = at,
            .tail = at,
            .speed = speed,
            .radius = cfg.Radius,
            .cfg = &cfg,
            .blow = own,
            .target = target,
            .from = at,
            .goal = at,
            .meets = MeetsOf(cfg, caster, own.skill),
            .inside = std::move(inside),
            .struck = std::move(struck)};
    shot.spin = SpinOf(cfg, way);
    shot.chance = eng::ins<eng::LookRandom>().real(0, 1);
    shot.mostBounces = cfg.CatapultCount + (caster ? caster->Value(AttrType::BulletCatapultCount) : 0);
    Head(shot, way);

    const Fighter* aimedAt = battle.fighters.Get(target);
    if (aimedAt) shot.goal = aimedAt->HitPoint();
    if (aimedAt && aimedAt->isActive && (cfg.IsTowardsTargetsAlways || cfg.IsSetAdvance)) {
        Head(shot, shot.goal - at);
        const float walks = float(aimedAt->Value(AttrType::Speed)) / 10000;
        if (speed > 0 && walks > 0 && CanWalk(*aimedAt)) {
            const float seconds = std::abs(shot.way.x * (shot.goal.x - at.x) / speed);
            shot.way = (shot.goal - Vec2{0, walks * seconds} - at).unit();  // it still looks at him
        }
    }
    return shot;
}

Shot* ShootManager::Launch(BaseBattle& battle, const std::string& file, const Blow& blow, Vec2 at, Vec2 way,
                           float speed, FighterId target) {
    const ShotCfg* cfg = ShotFile(file);
    if (!cfg) return nullptr;
    Shot& shot = Add(battle, *cfg, blow, at, way, speed, target);
    if (cfg->kind->launch) cfg->kind->launch(battle, shot);
    return &shot;
}

void ShootManager::End(BaseBattle& battle, Shot& shot) {
    if (shot.isOver) return;
    shot.isOver = true;
    Leave(battle, shot, true);
    GoOn(battle, shot, !shot.hits);
    if (shot.cfg->kind->end) shot.cfg->kind->end(battle, shot);
}

void ShootManager::EndOf(BaseBattle& battle, int skillInstance) {
    const auto end = [&](Shot& shot) {
        if (shot.blow.instance == skillInstance && shot.cfg->kind->endsWithSkill) End(battle, shot);
    };
    for (std::size_t i = 0; i < flying_; i++) end(shots_[i]);
    for (std::size_t i = 0, count = launched_; i < count; i++) end(new_[i]);
}

void ShootManager::Clear() {
    flying_ = launched_ = 0;
    volleys_.clear();
    layouts_.clear();
}

void ShootManager::Frame(BaseBattle& battle, float dt) {
    if (dt <= 0) return;
    const auto& pace = eng::ins<ShotPace>();
    if (pace.perShot > 0) {
        const float beyond = float(std::max(0, int(flying_) - pace.free));
        eng::ins<eng::Time>().scale = 1 - std::min(pace.perShot * beyond, pace.most);
    }
    for (std::size_t i = 0; i < launched_; i++) {
        if (flying_ == shots_.size()) shots_.emplace_back();
        std::swap(shots_[flying_++], new_[i]);
    }
    launched_ = 0;
    frame_++;
    probes_.clear();
    asked_.clear();
    for (std::size_t i = 0; i < flying_; i++) {
        Shot& shot = shots_[i];
        if (shot.isOver) continue;
        const float step = shot.cfg->IgnoreGlobalSpeedScale ? dt : dt * pace.speed;
        shot.age += step;
        if (!shot.inside.empty())
            shot.sinceHurt += step;
        else
            shot.sinceHurt = shot.isPulsing && !shot.hits ? shot.cfg->HurtInterval : 0;  // its first blow falls at once
        shot.tail = shot.at;
        if (shot.parent != ParentType::never) GoAlong(battle, shot);
        shot.cfg->kind->move(battle, shot, step);
        if (!shot.isOver && IsSpent(battle, shot)) End(battle, shot);
        if (shot.isOver || shot.isAsleep) continue;
        probes_.push_back({shot.tail, shot.at, shot.radius * shot.cfg->Growth.at(shot.age), shot.meets});
        asked_.push_back(std::uint32_t(i));
    }
    if (battle.InBattle()) {
        eng::ins<eng::Physics>().hits(probes_, hits_);
        for (const eng::Hit& hit : hits_) Touch(battle, shots_[asked_[hit.probe]], hit);
    }
    for (std::size_t i = 0; i < flying_; i++)
        if (!shots_[i].inside.empty()) Leave(battle, shots_[i], false);
    Sweep();
}

// By a wall, as often as its file says. No: it has had that, or is on its way out.
static bool ThrowBack(Shot& shot, Vec2 normal) {
    if (shot.wallRebounds >= shot.cfg->CatapultOnTheWallCount || !Rebound(shot, normal)) return false;
    shot.wallRebounds++;
    return true;
}

void ShootManager::Touch(BaseBattle& battle, Shot& shot, const eng::Hit& hit) {
    if (shot.isOver) return;
    Fighter* who = battle.fighters.Owner(*hit.collider);
    if (who && (!who->isActive || who->IsDead())) return;
    const Fighter* caster = battle.fighters.Get(shot.blow.by);
    const bool isFoe = who && caster && IsFoe(*caster, *who), isWall = who && who->type == EntityType::WALL;
    if (isWall && !isFoe && shot.cfg->Look == ShotLook::Beam) return;  // it passes the wall before its caster
    const FighterId id = who ? who->id : FighterId{};
    const std::uint32_t thing = who ? 0 : hit.collider->id;
    auto known = std::ranges::find_if(shot.inside,
                                      [&](const Shot::Touch& each) { return each.who == id && each.thing == thing; });
    const bool isNew = known == shot.inside.end();
    if (isNew) known = shot.inside.insert(known, Shot::Touch{.who = id, .thing = thing});
    known->point = hit.point;
    known->frame = frame_;
    const bool isDue = shot.cfg->HurtInterval > 0 && shot.sinceHurt >= shot.cfg->HurtInterval;
    if (!who) {  // an obstacle, or a piece of the wall
        static constexpr std::string_view obstacle = "Obstacle", wall = "Wall";
        const int layer = hit.collider->object->layer;
        const bool isBeam = shot.cfg->Look == ShotLook::Beam;
        if (auto* body = hit.collider->object->get<CollisionBody>(); body && (isNew || (isBeam && isDue)))
            body->Struck(battle, hit.point, shot.cfg->DamagePerHit, isBeam);
        const bool passes =
            shot.cfg->IsIgnoreObstacle || shot.cfg->kind->passesObstacles || shot.cfg->Look == ShotLook::Ground;
        if (layer == eng::layerNamed(obstacle) && !passes) {
            if (isNew) Burst(battle, shot, hit.point);
            if (shot.cfg->kind->bounces)
                Rebound(shot, hit.normal);
            else
                End(battle, shot);
        }
        if (layer == eng::layerNamed(wall)) ThrowBack(shot, hit.normal);
        return;
    }
    if (isNew && isWall && isFoe && ThrowBack(shot, hit.normal)) return;
    const bool waits = shot.cfg->HurtInterval > 0 && shot.isPulsing;
    if ((isNew && !waits) || isDue) shot.cfg->kind->touch(battle, shot, *who);
}

// Whoever was not met in this frame is out of reach.
void ShootManager::Leave(BaseBattle& battle, Shot& shot, bool all) {
    for (std::size_t i = 0; i < shot.inside.size();) {
        if (!all && shot.inside[i].frame == frame_) {
            i++;
            continue;
        }
        const FighterId who = shot.inside[i].who;
        shot.inside.erase(shot.inside.begin() + std::ptrdiff_t(i));
        Fighter* gone = shot.cfg->kind->leave ? battle.fighters.Get(who) : nullptr;
        if (gone) shot.cfg->kind->leave(battle, shot, *gone);
    }
    if (shot.cfg->HurtInterval > 0 && shot.sinceHurt >= shot.cfg->HurtInterval)
        shot.sinceHurt -= shot.cfg->HurtInterval;
}

void ShootManager::Sweep() {
    std::size_t stay = 0;
    for (std::size_t i = 0; i < flying_; i++)
        if (!shots_[i].isOver) {
            if (i != stay) std::swap(shots_[i], shots_[stay]);
            stay++;
        }
    flying_ = stay;
}

static const Listed linear{ShotKind{.name = "ShotLinearNonPhysics"}};
}
