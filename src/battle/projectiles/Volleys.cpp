#include "battle/projectiles/Shots.h"

#include "battle/entities/Weapon.h"
#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "engine/wait.h"
#include "framework/PathConfig.h"

#include <cmath>

namespace DAded {
namespace {
constexpr int kStep = 20;  // ms of a fixed step
constexpr int kWisp = 1;   // BulletType

// Ready layouts, by VolleyCfg.Preset.
struct Layout {
    int EmitterAmount;
    float SpreadDegrees, Pitch, SpreadRadius;
    bool AutoCompRadius;
    float CenterRotation, SpreadYAxis, SpreadXAxis;
    PatternSelect patternSelect;
    float ExitPointOffset;
};
constexpr auto Stack = PatternSelect::Stack, Radial = PatternSelect::Radial;
constexpr Layout kLayouts[]{
    {1, 0, 0, 0, false, 0, 0, 0, Radial, 0},             // one
    {6, 64, 98, 3.5f, true, 0, -.55f, 1.25f, Stack, 6},  // turned outwards
    {3, 13, -31, 1, true, 0, 0, 0, Radial, 6},           // three ways
    {1, 0, 0, 0, true, 0, 0, 0, Radial, 0},              // upright
    {9, 40, 0, 3.2f, false, 0, 0, 0, Radial, 6},         // all round
    {9, 128, 0, 3.2f, false, 0, 0, 0, Radial, 6},        // three times three
    {5, 0, 0, 2.6f, true, 0, .7f, -1, Stack, 6},         // a wedge
    {3, 0, -170, 2.6f, true, 0, 1.6f, -1, Stack, 6},     // to the front and back
    {3, 0, -54, 3.2f, false, -90, 1.3f, 0, Stack, 0},    // bombs
    {15, 203, -40, 4.4f, false, 0, .3f, 0, Stack, 4},    // scattered
    {10, 140, -100, 5, false, 0, 0, 0, Radial, 4},       // five walls
    {11, 6, 1, 40, true, 0, -.5f, 0, Stack, -4},         // wide
    {10, 0, 0, 0, true, 0, 1, 0, Stack, 0},              // a broad front
};

void Arrange(VolleyCfg& cfg) {
    if (cfg.Preset < 1 || cfg.Preset > int(std::size(kLayouts))) return;
    const Layout& layout = kLayouts[cfg.Preset - 1];
    cfg.EmitterAmount = layout.EmitterAmount;
    cfg.SpreadDegrees = layout.SpreadDegrees;
    cfg.Pitch = layout.Pitch;
    cfg.SpreadRadius = layout.SpreadRadius;
    cfg.AutoCompRadius = layout.AutoCompRadius;
    cfg.CenterRotation = layout.CenterRotation;
    cfg.SpreadYAxis = layout.SpreadYAxis;
    cfg.SpreadXAxis = layout.SpreadXAxis;
    cfg.patternSelect = layout.patternSelect;
    cfg.ExitPointOffset = layout.ExitPointOffset;
    cfg.UniDirectionPitch = false;
    cfg.autoCenter = true;
}

// How many steps an emitter of a column is away from the middle. An even number has two in the middle.
int StepOf(int emitter, int count) {
    const int half = count / 2;
    if (count % 2) return emitter - half;
    return emitter < half ? emitter - half + 1 : emitter - half;
}

// Half of his figure's longer side, as it is at size 1; none: he has no figure
std::optional<float> RadiusOf(const Fighter& fighter) {
    const auto* clips = fighter.body ? fighter.body->clips.get() : nullptr;
    const auto* sprite = clips ? clips->object->get<eng::Sprite>() : nullptr;
    if (!sprite) return {};
    return std::max(sprite->size.x, sprite->size.y) / 2;
}

// The way of the whole volley: to its target, or straight ahead when there is none.
Vec2 WayOf(const BaseBattle& battle, const Volley& volley, const Fighter& caster, Vec2 from) {
    const VolleyCfg& cfg = *volley.cfg;
    const Fighter* target = volley.targets.empty() ? nullptr : battle.fighters.Get(volley.targets.front());
    if (const Ints& turns = cfg.RotationList; !turns.empty() && (volley.aim || target)) {
        const Vec2 goal = volley.aim ? *volley.aim : target->HitPoint();
        return eng::heading(float(turns[goal.x < from.x && turns.size() > 1]));
    }
    if (volley.aim) return *volley.aim - from;
    if (volley.way != Vec2{}) return volley.way;
    const Vec2 ahead{0, caster.camp == ECamp::Opponent || caster.IsMonster() ? -1.f : 1.f};
    if (!target || target->IsDead()) return ahead;
    Vec2 way = target->HitPoint() - from;
    if (cfg.FollowTargetDirection) {
        const float walks = float(target->Value(AttrType::Speed)) / 10000;
        if (cfg.IsSetAdvance && cfg.ShotSpeed > 0 && walks > 0 && CanWalk(*target))
            way = target->at - Vec2{0, std::abs(walks * way.x / cfg.ShotSpeed * way.unit().x)} - from;
        return way;
    }
    if (cfg.ParallelTargetDirection) return {0, way.y};
    return cfg.SetTargetDirection && from != caster.AtkPoint() ? from - caster.AtkPoint() : ahead;
}
}

bool Ticks::Run(float limit, float ticks) {
    isDue = count >= limit;
    count = isDue ? 0 : count + ticks;
    return isDue;
}

Emitter PlaceOf(const VolleyCfg& cfg, int emitter, int count, std::optional<float> rim) {
    const float i = float(emitter), n = float(count), radius = rim.value_or(cfg.SpreadRadius);
    Emitter place;
    float pattern = cfg.CenterRotation;
    if (cfg.patternSelect == PatternSelect::Stack) {
        const int step = StepOf(emitter, count);
        place = {{cfg.SpreadXAxis * float(std::abs(step)), cfg.SpreadYAxis * i}, cfg.SpreadDegrees * float(step)};
        if (cfg.autoCenter) place.at.y -= cfg.SpreadYAxis * (n - 1) / 2;
    } else {
        place = {{cfg.SpreadXAxis, cfg.SpreadYAxis}, cfg.SpreadDegrees * (i + 1)};
        if (cfg.autoCenter) pattern = -cfg.SpreadDegrees * (n + 1) / 2;
    }
    const bool isSecondHalf = emitter >= count / 2 && count > 1 && !cfg.UniDirectionPitch;
    const bool isMiddle = count % 2 && emitter == count / 2;
    place.at = place.at + eng::heading(place.turn) * radius;
    place.turn += !isSecondHalf ? cfg.Pitch : isMiddle ? 0 : -cfg.Pitch;
    place.at = eng::rotated(place.at, pattern) - Vec2{cfg.AutoCompRadius ? radius : 0, 0};
    place.turn += pattern;
    return place;
}

const VolleyCfg* ShootManager::VolleyFile(const std::string& name) {
    auto [known, isNew] = volleyFiles_.try_emplace(name);
    if (!isNew) return known->second.get();
    const auto text = eng::load<std::string>(PathConfig::GetBuiltGroupPath(name) + ".json");
    auto cfg = std::make_unique<VolleyCfg>();
    if (!text) return nullptr;
    if (!eng::fromJson(*text, *cfg)) return eng::log(eng::Level::Error, "this is no JSON: " + name), nullptr;
    if (!ShotFile(cfg->Shot)) return nullptr;
    Arrange(*cfg);
    return (known->second = std::move(cfg)).get();
}

void ShootManager::Begin(const VolleyCfg& cfg, const Volley& order) {
    const auto begin = [&](const VolleyCfg& each) {
        Volley& volley = volleys_.emplace_back(order);
        volley.number = ++lastVolley_;
        volley.cfg = &each;
        volley.shot = ShotFile(each.Shot);
        volley.crit = each.CritType;
        volley.blow.isIrrlicht = each.BulletType == kWisp;
        if (!each.Automators.empty() && !LayoutOf(volley))
            layouts_.push_back({volley.blow.by, volley.blow.skill, &each, each,
                                std::vector<MovingLayout::Drive>(each.Automators.size())});
    };
    begin(cfg);
    for (const std::string& name : cfg.Together)
        if (const VolleyCfg* other = VolleyFile(name)) begin(*other);
}

eng::Task<> ShootManager::Shoot(BaseBattle& battle, Cast cast, std::optional<Vec2> at) {
    const auto& names = cast.skill->BulletConfig;
    Fighter* caster = battle.fighters.Get(cast.by);
    if (!caster || names.empty()) co_return;
    const Skill* skill = FindSkill(*caster, cast.instance);
    const std::string& name = names[std::size_t(skill ? skill->nextVolley : 0) % names.size()];
    const VolleyCfg* cfg = name.starts_with("N_") ? VolleyFile(name) : nullptr;
    if (!cfg) co_return;
    if (cast.targets.empty() && cast.target) cast.targets.push_back(cast.target);

    FighterId host;
    if (!at && cast.skill->SkillPosition == 1) {
        const Fighter* target = cast.targets.empty() ? nullptr : battle.fighters.Get(cast.targets.front());
        if (!target) co_return;
        at = target->HitPoint();
        host = target->id;
    } else if (!at && cast.skill->SkillPosition == 2) {
        at = cast.place;
    } else if (!at && cast.skill->SkillPosition > 2) {
        std::vector<Vec2> places;
        battle.targets.GetPositions(battle, cast, cast.skill->SkillPosition, 1, places);
        if (!places.empty()) at = places.front();
    }
    const bool needsTarget = cast.skill->SkillType == 1 || cast.skill->SkillType == 2;
    for (int time = 0; time < (cfg->FiresTwice ? 2 : 1); time++) {
        if (!needsTarget || !cast.targets.empty()) {
            const float speed = 1 + float(caster->Value(AttrType::AtkSpeed)) / 10000;
            if (speed > 0) co_await eng::delay(int(float(cast.skill->DelayShotTime) / speed));
            Begin(*cfg, {.blow = cast, .targets = cast.targets, .at = at, .aim = cast.aim, .host = host});
        }
        if (Skill* fired = FindSkill(*caster, cast.instance)) fired->nextVolley++;
    }
}

int ShootManager::Fire(BaseBattle&, const std::string& group, const Blow& blow, Vec2 at, Vec2 way,
                       const eng::PicturePtr& picture) {
    const VolleyCfg* cfg = VolleyFile(group);
    if (!cfg) return 0;
    Begin(*cfg, {.blow = blow, .at = at, .picture = picture, .way = way});
    return lastVolley_;
}

void ShootManager::FixedStep(BaseBattle& battle, float dt) {
    const float slowed = dt * eng::ins<ShotPace>().rate;
    MoveLayouts(battle, slowed);
    for (std::size_t i = 0, count = volleys_.size(); i < count; i++)
        if (!volleys_[i].isOver) Step(battle, volleys_[i], volleys_[i].cfg->IgnoreGlobalRateScale ? dt : slowed);
    std::erase_if(volleys_, [](const Volley& volley) { return volley.isOver; });
}

const MovingLayout* ShootManager::LayoutOf(const Volley& volley) const {
    const auto found = std::ranges::find_if(layouts_, [&](const MovingLayout& each) {
        return each.by == volley.blow.by && each.skill == volley.blow.skill && each.cfg == volley.cfg;
    });
    return found == layouts_.end() ? nullptr : &*found;
}

void ShootManager::MoveLayouts(const BaseBattle& battle, float dt) {
    std::erase_if(layouts_, [&](const MovingLayout& each) { return !battle.fighters.Get(each.by); });
    for (MovingLayout& layout : layouts_)
        for (std::size_t i = 0; i < layout.drives.size(); i++) {
            const Automator& row = layout.cfg->Automators[i];
            auto& [run, hasStepped] = layout.drives[i];
            const bool isAtWork = !run.IsOver();  // else it leaves the number to others
            hasStepped = run.Run(row, dt);
            if (run.HasBegun() && isAtWork) NumberOf(layout.now, row.Destination) = run.Value();
        }
}

// A step that pulls the trigger lets all emitters send at once, for a while.
static void Pull(Volley& volley, const MovingLayout& layout, float dt) {
    constexpr float usualBurst = 45;  // ticks
    volley.burst -= dt * 60;
    for (std::size_t i = 0; i < layout.drives.size(); i++) {
        const Automator& row = layout.cfg->Automators[i];
        if (!row.AutoSyncTrigger) continue;
        if (layout.drives[i].hasStepped) {
            volley.burst = row.AutoSyncDuration != 0 ? std::abs(row.AutoSyncDuration) : usualBurst;
            for (auto& sender : volley.senders) sender.rate.count = volley.cfg->ShotRate + 1;
        }
        if (layout.drives[i].run.IsOver() && row.KeepFiringOnExit) volley.burst = INFINITY;
    }
}

// Each emitter gets its target and its moment. A crit may bring a second volley, which waits until this one is over.
void ShootManager::Begin(const Fighter& caster, Volley& volley) {
    const VolleyCfg& cfg = *volley.cfg;
    volley.hasBegun = true;
    volley.sending =
        cfg.LinkAttribute ? std::min(caster.Value(AttrType(cfg.LinkAttribute)), cfg.EmitterAmount) : cfg.EmitterAmount;
    if (cfg.CritShare) {
        const Weapon* weapon = WeaponOf(caster, volley.blow);
        const int rate = caster.Value(AttrType::CritRate) + (weapon ? weapon->CritRate() : 0);
        const bool isCrit = eng::ins<eng::Random>().real(0, 10000) < float(rate);
        volley.crit = isCrit ? ESkillCrit::Crit : ESkillCrit::NoCrit;
        const int wait = cfg.ShootDuation + 2 * kStep + cfg.NextBulletInterval * cfg.EmitterAmount + cfg.ResetInterval;
        if (isCrit && cfg.CritResetCD && !volley.isSecond)
            Begin(cfg, {.blow = volley.blow,
                        .targets = volley.targets,
                        .at = volley.at,
                        .aim = volley.aim,
                        .host = volley.host,
                        .picture = volley.picture,
                        .way = volley.way,
                        .age = -wait,
                        .isSecond = true});
    }
    int begins = 0;
    std::size_t target = 0;
    for (int i = 0; i < cfg.EmitterAmount; i++) {
        auto& sender = volley.senders.emplace_back();
        sender.since = -1;
        const int chance = cfg.FireSuccessProbability;
        if (chance < 10000 && (!chance || chance < eng::ins<eng::Random>().number(0, 10000))) continue;
        if (!volley.targets.empty()) sender.target = volley.targets[std::min(target++, volley.targets.size() - 1)];
        begins += cfg.NextBulletInterval;
        if (i >= volley.sending) continue;  // a silent one has its turn, too
        sender.since = begins;
        sender.rate.count = cfg.ShotRate + 1;  // the first one leaves at once
    }
    volley.endsAt = begins + cfg.ShootDuation + kStep;
}

// A caster has the emitters of a volley only once, however soon he casts again. A shot that sends others has emitters
// of its own.
static bool ShareEmitters(const Volley& one, const Volley& other) {
    return &one != &other && other.hasBegun && one.cfg == other.cfg && one.blow.by == other.blow.by &&
           one.blow.instance == other.blow.instance && one.way == Vec2{} && other.way == Vec2{};
}

// An emitter belongs to the last volley that has begun with it.
static void TakeEmitter(std::deque<Volley>& volleys, const Volley& volley, int emitter) {
    for (Volley& older : volleys)
        if (ShareEmitters(volley, older) && older.number < volley.number && emitter < int(older.senders.size()))
            older.senders[std::size_t(emitter)].since = -1;
}

// The first volley to be over stops all emitters that it shares. Those that have yet to begin do so all the same.
static void StopEmitters(std::deque<Volley>& volleys, const Volley& volley) {
    for (Volley& other : volleys) {
        if (!ShareEmitters(volley, other)) continue;
        if (other.age >= other.endsAt - other.cfg->ShootDuation - kStep) other.endsAt = 0;
        for (auto& sender : other.senders)
            if (sender.since < other.age) sender.since = -1;
    }
}

// Between two bursts an emitter is silent.
static bool Pauses(const VolleyCfg& cfg, Volley::Sender& sender, float ticks) {
    if (cfg.PauseRate == 100) return false;
    const float most = cfg.PauseRate + cfg.ShotRate;
    const bool isBurstOver = sender.firing.Run(most, ticks);
    if (sender.pause.isDue) {
        sender.rate = sender.firing = sender.pause = {};
        return true;
    }
    if (!isBurstOver) return false;
    sender.pause.Run(cfg.PauseLength, ticks);
    sender.firing.count = most + 1;
    return true;
}

void ShootManager::Step(BaseBattle& battle, Volley& volley, float dt) {
    const Fighter* caster = battle.fighters.Get(volley.blow.by);
    if (!caster || !caster->isActive) return End(battle, volley);

    const int ms = std::max(1, int(std::lround(dt * 1000)));
    if (volley.age < 0) {  // a second one still waits
        volley.age += ms;
        return;
    }
    if (volley.host) {
        const Fighter* host = battle.fighters.Get(volley.host);
        if (!host || !host->isActive) return End(battle, volley);
        volley.at = host->HitPoint();
    }
    if (!volley.hasBegun) Begin(*caster, volley);
    if (volley.age >= volley.endsAt) {
        StopEmitters(volleys_, volley);
        return End(battle, volley);
    }
    if (const MovingLayout* layout = LayoutOf(volley)) Pull(volley, *layout, dt);
    const VolleyCfg& cfg = *volley.cfg;
    const float ticks = dt * 60;
    for (int i = 0; i < int(volley.senders.size()); i++) {
        auto& sender = volley.senders[std::size_t(i)];
        if (sender.since < 0 || volley.age < sender.since) continue;
        if (volley.age < sender.since + ms) TakeEmitter(volleys_, volley, i);
        const bool isDue =
            cfg.DefaultEmitter == PrefabType::Expanding ? !HasOut(volley, i) : sender.rate.Run(cfg.ShotRate, ticks);
        if (!Pauses(cfg, sender, ticks) && isDue && volley.burst > 0) Send(battle, volley, i);
    }
    volley.age += ms;
}

void ShootManager::End(BaseBattle& battle, Volley& volley) {
    volley.isOver = true;
    if (!volley.shot->EndsWithVolley) return;
    for (std::size_t i = 0; i < flying_; i++)
        if (shots_[i].volley == volley.number) End(battle, shots_[i]);
    for (std::size_t i = 0, count = launched_; i < count; i++)
        if (new_[i].volley == volley.number) End(battle, new_[i]);
}

bool ShootManager::HasOut(const Volley& volley, int emitter) const {
    const auto isIts = [&](const Shot& shot) {
        return !shot.isOver && shot.emitter == emitter && shot.cfg == volley.shot && shot.blow.by == volley.blow.by &&
               shot.blow.instance == volley.blow.instance;
    };
    return std::any_of(shots_.begin(), shots_.begin() + std::ptrdiff_t(flying_), isIts) ||
           std::any_of(new_.begin(), new_.begin() + std::ptrdiff_t(launched_), isIts);
}

Emitter ShootManager::PlaceNow(const BaseBattle& battle, const Volley& volley, int emitter) const {
    const MovingLayout* layout = LayoutOf(volley);
    const VolleyCfg& cfg = layout ? layout->now : *volley.cfg;
    const Fighter& caster = *battle.fighters.Get(volley.blow.by);
    const Fighter* host = volley.at ? battle.fighters.Get(volley.host) : &caster;
    const Vec2 middle = volley.at ? *volley.at : MuzzleOf(caster, volley.blow);
    const float turn = eng::angleOf(WayOf(battle, volley, caster, middle)) + cfg.ParentRotation;
    Emitter place =
        PlaceOf(cfg, emitter, volley.sending, cfg.AutoRadiusToSprite && host ? RadiusOf(*host) : std::nullopt);
    place.at = place.at + eng::heading(place.turn) * (cfg.ExitPointOffset * cfg.PointScale);
    return {middle + eng::rotated(place.at, turn) * (host ? host->size : 1), turn + place.turn};
}

std::optional<Emitter> ShootManager::EmitterOf(const BaseBattle& battle, const Shot& shot) const {
    const auto volley = std::ranges::find(volleys_, shot.volley, &Volley::number);
    if (volley == volleys_.end() || !battle.fighters.Get(volley->blow.by)) return {};
    return PlaceNow(battle, *volley, shot.emitter);
}

void ShootManager::Send(BaseBattle& battle, const Volley& volley, int emitter) {
    const VolleyCfg& cfg = *volley.cfg;
    const Fighter& caster = *battle.fighters.Get(volley.blow.by);
    const Emitter place = PlaceNow(battle, volley, emitter);
    Shot& shot = Add(battle, *volley.shot, volley.blow, place.at, eng::heading(place.turn), cfg.ShotSpeed,
                     volley.senders[std::size_t(emitter)].target);
    shot.volley = volley.number;
    shot.emitter = emitter;
    shot.crit = volley.crit;
    shot.parent = cfg.ParentToEmitter;
    shot.isBelow = cfg.ShotOverlap < 0;
    shot.picture = volley.picture ? volley.picture : cfg.SpriteOverride;
    shot.colour = cfg.SpriteColor;
    if (const Fighter* host = volley.at ? battle.fighters.Get(volley.host) : &caster) {
        shot.host = host->id;
        shot.hostAt = host->at;
    }
    shot.mostHits = cfg.PenetrasionCount + caster.Value(AttrType::BulletPenetrasionCount);
    if (shot.cfg->kind->launch) shot.cfg->kind->launch(battle, shot);
    if (!cfg.Sound.empty()) battle.effects.Show({.kind = Cue::Sound, .at = place.at, .text = cfg.Sound});
}
}
