#include "ui/battle/Field.h"

#include "battle/scene/BattleCommands.h"
#include "engine/device/input.h"
#include "engine/ui/root.h"
#include "engine/ui/ui.h"
#include "framework/GameFacade.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/DevilsField.h"
#include "ui/battle/Prize.h"
#include "ui/battle/Warnings.h"

#include <cmath>
#include <fmt/format.h>

namespace DAded {
BEHAVIOUR(Field)

using eng::Sort;

namespace {
constexpr float kLongestTrail = 1.8f, kGrown = .3f;  // units, seconds
constexpr float kWidth = 10.8f;                      // of the field

// The wall is wide: its wounds are shown where somebody gnaws at it.
Vec2 WoundOf(const BaseBattle& battle, FighterId id) {
    const Fighter* who = battle.fighters.Get(id);
    if (!who || who->type != EntityType::WALL) return who ? who->HitPoint() : Vec2{};
    int gnawing = 0;
    auto& chance = eng::ins<eng::LookRandom>();
    Vec2 place{chance.real(-4, 4), who->HitPoint().y};
    for (const Group group : {Group::Monsters, Group::Bosses})
        for (const Fighter* pest : battle.fighters.All(group))
            if (pest->isActive && pest->isAttacking && chance.number(0, ++gnawing) == 0) place.x = pest->at.x;
    return place;
}

// For testers, in their language
void DrawMeter(const BaseBattle& battle, Sketch& sketch) {
    const auto& meter = eng::ins<DamageMeter>();
    const double seconds = double(battle.now - meter.since) / 1000;
    if (!meter.isShown || seconds <= 0 || !battle.InBattle()) return;
    constexpr float height = .36f;
    const eng::Colour white, black{0, 0, 0};
    sketch.Keep(fmt::format("非溢出DPS：{:.2f}", meter.dealt / seconds), {0, 5.4f}, height, white, black);
    sketch.Keep(fmt::format("总DPS：{:.2f}", meter.withOverkill / seconds), {0, 4.9f}, height, white, black);
}

void DrawPace(const BaseBattle& battle, Sketch& sketch) {
    const auto& pace = eng::ins<ShotPace>();
    if (!pace.isShown) return;
    constexpr float height = .3f, line = .4f;
    const float frame = eng::ins<eng::Time>().realDt;
    float top = 4.4f;
    for (auto& text :
         {fmt::format("Shot SpeedScale: {}", pace.speed), fmt::format("Shot RateScale: {}", pace.rate),
          fmt::format("Active Bullets: {}", battle.shots.All().size()),
          fmt::format("Target FPS: {}", Tessel::GameFacade::Ins().Settings.TargetFPS),
          fmt::format("Actual FPS: {:.0f}", frame > 0 ? 1 / frame : 0),
          pace.perShot > 0 ? fmt::format("GlobalSpeed(Throttle): {:.0f}%", eng::ins<eng::Time>().scale * 100)
                           : "GlobalSpeed(Throttle): Disabled"})
        sketch.Keep(text, {0, top -= line}, height, {1, 1, 1}, {0, 0, 0});
}

const eng::PicturePtr& FrameOf(const Shot& shot, const std::vector<eng::PicturePtr>& frames, std::size_t ahead = 0) {
    const ShotCfg& cfg = *shot.cfg;
    const float first = cfg.RandomStartFrame ? shot.chance * float(frames.size() - 1) : 0;
    const float passed = shot.age * 60 / float(std::max(cfg.FrameSkip, 0) + 1);
    return frames[(std::size_t(first + passed) + ahead) % frames.size()];
}

const eng::PicturePtr& PictureOf(const Shot& shot, std::size_t ahead = 0) {
    const ShotCfg& cfg = *shot.cfg;
    if (cfg.Frames.empty()) return shot.picture ? shot.picture : cfg.Picture;
    return FrameOf(shot, cfg.Frames, ahead);
}

// From its own size to the first one, and on to the other and back
float Swelling(float from, float to, int steps) {
    const auto tenths = [](float way) { return int(std::lround(std::abs(way) * 10)); };
    const auto go = [](float way, int many) { return std::copysign(.1f * float(many), way); };
    const int first = tenths(from - 1), range = tenths(to - from);
    if (steps < first) return 1 + go(from - 1, steps);
    const int part = range ? (steps - first) % (2 * range) : 0;
    return from + go(to - from, std::min(part, 2 * range - part));
}

// What drives it shoots out for two rounds of its pictures.
void DrawBlast(const Shot& shot, Vec2 size, eng::Colour colour, Sketch& sketch) {
    const ShotCfg& cfg = *shot.cfg;
    if (cfg.Blast.empty()) return;
    const float each = float(cfg.blastSkip + 1) / 60, round = each * float(cfg.Blast.size());
    const Vec2 place = shot.way * (shot.sincePush < 2 * round ? cfg.blastOffset : cfg.blastNeutral);
    const auto& picture = cfg.Blast[std::size_t(shot.age / each) % cfg.Blast.size()];
    sketch.Add(Sketch::Shots, picture, shot.at + place, size, colour, shot.turn);
}

eng::Colour ColourOf(const Shot& shot) {
    const ShotCfg& cfg = *shot.cfg;
    eng::Colour colour = shot.colour;
    if (const auto& colours = cfg.ColorShift; colours.size() > 1) {
        const float last = float(colours.size() - 1), first = cfg.randomStartColor ? std::floor(shot.chance * last) : 0;
        float way = std::fmod(first + shot.age * float(cfg.colorShiftSpeed) / 8, 2 * last);
        if (cfg.steppedShift) way = std::floor(way);
        const float at = way <= last ? way : 2 * last - way;
        const std::size_t from = std::min(std::size_t(at), colours.size() - 2);
        colour = eng::mixed(colours[from], colours[from + 1], at - float(from));
    }
    colour.a *= cfg.Opacity;
    if (cfg.FadeTime > 0) colour.a *= std::clamp(1 - (shot.age - cfg.FadeAfter) / cfg.FadeTime, 0.f, 1.f);
    return colour;
}
}

void FieldPainter::lateUpdate(float dt) {
    BaseBattle* battle = BattleManager::Ins().Battle();
    if (battle != battle_) {
        battle_ = battle;
        beds_.clear();
        effects_.Clear();
        numbers_.Clear();
        figures_.Clear();
    }
    sketch_.Clear();
    if (!battle) return;
    const Fighter* wall = battle->fighters.Wall();
    const bool wasDown = std::exchange(isDown_, wall && wall->IsDead());
    if (wasDown && !isDown_) numbers_.Clear();  // rebuilt: what it has lost is over
    numbers_.Begin();
    sinceState_ = std::exchange(state_, battle->BattleState) == battle->BattleState ? sinceState_ + dt : 0;
    isStruck_ = false;
    for (const Cue& cue : battle->effects.OfThisFrame()) Take(*battle, cue);
    if (isStruck_) SoundManager::Ins().PlaySkill("HeroHit");
    Touch(*battle);
    figures_.Move(*battle, dt);
    if (battle->BattleState == EBattleState::CombineHero && !battle->fighters.Hero())
        effects_.Clear();  // the player packs
    else
        effects_.Move(*battle, dt);
    numbers_.Move(dt);

    DrawPumpkinLight(*battle);
    if (const auto* night = dynamic_cast<const DevilsBattle*>(battle))
        DrawBedsOfNight(*night, sketch_);
    else
        DrawBeds(*battle);
    DrawReach(*battle);
    DrawBars(*battle);
    DrawWarnings(*battle, sketch_);
    DrawDrops(*battle);
    DrawPrize(*battle, sinceState_, sketch_);
    numbers_.Draw(sketch_);  // below the names of bosses
    figures_.Draw(*battle, sketch_);
    for (const Shot& shot : battle->shots.All()) DrawShot(shot);
    DrawMeter(*battle, sketch_);
    DrawPace(*battle, sketch_);
}

void FieldPainter::draw(eng::Canvas& canvas) {
    const Sort sorts[Sketch::Count]{{eng::sortLayer("Default"), 20},
                                    {eng::sortLayer("Combat"), 3},
                                    {eng::sortLayer("PlayerBullet"), 0},
                                    {eng::sortLayer("Player"), 0}};
    for (int plane = 0; plane < Sketch::Count; plane++) canvas.pictures(sorts[plane], sketch_.blits[plane]);
    canvas.texts({eng::sortLayer("Enemy"), 0}, sketch_.prints);
}

void FieldPainter::Take(const BaseBattle& battle, const Cue& cue) {
    switch (cue.kind) {
    case Cue::Number:
    case Cue::Word:
    case Cue::Flash: {
        const Vec2 at = WoundOf(battle, cue.who);
        const Fighter* who = battle.fighters.Get(cue.who);
        const bool isShielded = cue.kind != Cue::Flash && who && who->Value(AttrType::ShieldHP) > 0;
        const bool isWound = cue.kind == Cue::Flash || cue.number < 0;
        const bool isFelt = cue.kind == Cue::Number && who && who->IsMonster();  // also in vain: he ducks
        if (isWound || isFelt) figures_.Hit(cue.who, at, isWound && !isShielded);
        if (cue.kind == Cue::Flash) return;
        isStruck_ |= cue.number < 0;
        return numbers_.Add(battle, cue);
    }
    case Cue::Effect: return effects_.Add(battle, cue);
    case Cue::Dissolve: return figures_.Dissolve(cue.who);
    case Cue::Shake:
        if (auto* camera = eng::ins<eng::Scene>().camera())
            camera->shake(cue.number > 0 ? float(cue.number) : .14f, .3f);
        return;
    case Cue::Sound:
        if (cue.who) isStruck_ = false;  // this blow has a sound of its own
        return SoundManager::Ins().PlaySkill(std::string(cue.text), cue.size);
    default: return;  // for those who know the windows
    }
}

// Who is touched is aimed at first, and a hero shows how far he reaches. In a duel all reach each other, and aim by
// chance.
void FieldPainter::Touch(BaseBattle& battle) {
    const auto& input = eng::ins<eng::Input>();
    auto& windows = eng::ins<eng::ui::Ui>().root();
    const eng::ui::Node* window = input.pressed ? windows.touched(input.at) : nullptr;
    const eng::Camera* camera = eng::ins<eng::Scene>().camera();
    if (input.released) reaching_ = {};
    if (!input.pressed || !camera || battle.targets.IsDuel || (window && window != &windows)) return;
    const Fighter* pest = nullptr;
    for (const eng::Hit& hit : eng::ins<eng::Physics>().atPoint(camera->toWorld(input.at).xy())) {
        const Fighter* who = battle.fighters.Owner(*hit.collider);
        if (!who || who->IsDead()) continue;
        if (who->type == EntityType::HERO) {
            reaching_ = who->id;
            break;
        }
        if (who->IsMonster() && (!pest || who->at.y < pest->at.y)) pest = who;
    }
    if (pest && pest->Value(AttrType::Conceal) == 0) battle.targets.ManualOperationTarget = pest->id;
}

// In a dark night the pumpkin over the hedge throws its grin on the lawn.
void FieldPainter::DrawPumpkinLight(const BaseBattle& battle) {
    if (!battle.isPumpkinNight || battle.BattleState < EBattleState::Battle || battle.targets.IsDuel) return;
    sketch_.Add(Sketch::Ground, pumpkin_, {0, 3.6f}, {kWidth, kWidth}, {1, 1, 1, .2f});
}

void FieldPainter::DrawBeds(const BaseBattle& battle) {
    static const Texts none;
    const Texts& pool = battle.map.row ? battle.map.row->FloorRandomPool : none;
    const auto draw = [&](std::span<const Vec2> beds) {
        for (std::size_t i = 0; i < beds.size() && !pool.empty(); i++) {
            if (i == beds_.size())
                beds_.push_back(eng::load<eng::Picture>(
                    pool[std::size_t(eng::ins<eng::LookRandom>().number(0, int(pool.size())))]));
            const Vec2 at = beds[i] + Vec2{0, -.52f};
            sketch_.Add(Sketch::Ground, beds_[i], at, {1.5f, .62f});
            sketch_.Add(Sketch::Ground, hollow_, at + Vec2{0, .03f}, {1.08f, .36f});
        }
    };
    if (battle.map.isShared) {                     // the friend's soil is violet
        constexpr float high = 20, shadow = .45f;  // of the wall
        const float top = battle.map.WallPoint().y - shadow;
        sketch_.Add(Sketch::Ground, core_, {kWidth, top - high / 2}, {2 * kWidth, high}, {.42f, .3f, .62f, .4f});
        draw(battle.map.Floors(ECamp::Player, true));
    }
    draw(battle.map.Floors());
    if (battle.fighters.All(Group::OpponentHeroes).empty()) return;
    constexpr float high = 20;  // another garden behind its hedge, up to the end of any screen
    sketch_.Add(Sketch::Ground, soil_, battle.map.WallPoint(ECamp::Opponent) + Vec2{0, high / 2}, {4 * kWidth, high},
                {.62f, .62f, 1});
    constexpr float first = 2, row = 1.1f;  // above his wall, as behind the player's own
    for (int i = 0; i < 8; i++)
        sketch_.Add(Sketch::Ground, furrow_, battle.map.WallPoint(ECamp::Opponent) + Vec2{0, first + float(i) * row},
                    {4 * kWidth, .7f});
    draw(battle.map.Floors(ECamp::Opponent));
}

// As far above the wall as the longest of his skills. In the night of the imps a finger only carries him.
void FieldPainter::DrawReach(const BaseBattle& battle) {
    const Fighter *hero = battle.fighters.Get(reaching_), *wall = battle.fighters.Wall();
    if (!hero || !wall || !battle.InBattle() || battle.BattleData.BattleType == CombatType::Devils) return;
    const float range = GetMaxAttackRange(*hero);
    constexpr float dash = .36f;
    sketch_.Add(Sketch::Ground, core_, wall->at + Vec2{0, range / 2}, {kWidth, range}, {1, 1, .7f, .22f});
    for (float x = -kWidth / 2 + dash / 2; x < kWidth / 2; x += dash * 1.6f)
        sketch_.Add(Sketch::Ground, core_, {x, wall->at.y + range}, {dash, .08f}, {1, 1, .8f, .9f});
}

// Light at the edges, as long as a bond makes shots rebound there
void FieldPainter::DrawBars(const BaseBattle& battle) {
    constexpr float inside = .08f, side = kWidth / 2 - inside, top = 9.6f;
    const float beat = .06f * std::sin(float(battle.now) / 120);
    const auto draw = [&](Vec2 from, Vec2 to) {
        sketch_.Stroke(Sketch::Shots, core_, from, to, .6f + beat, {.75f, 1, .35f, .4f});
        sketch_.Stroke(Sketch::Shots, core_, from, to, .16f + beat / 2, {1, 1, .8f, .9f});
    };
    const auto drawSides = [&](float from, float to) {
        for (const float x : {-side, side}) draw({x, from}, {x, to});
    };
    const MapSystem& map = battle.map;
    if (map.hasBars[int(ECamp::Player)] || map.hasBarBelow)
        drawSides(map.hasBarBelow ? inside - top : map.WallPoint().y, top);
    if (map.hasBars[int(ECamp::Opponent)]) drawSides(-top, map.WallPoint(ECamp::Opponent).y);
    if (map.hasBarBelow) draw({-side, inside - top}, {side, inside - top});
}

// What the beaten have left, and beside the hero what he has just picked up.
void FieldPainter::DrawDrops(const BaseBattle& battle) {
    const auto draw = [this](const DropItem& item, Vec2 at, Sketch::Plane plane) {
        const bool isBox = item.cfg && item.cfg->Type == int(EDropType::XRandomBox);
        const Vec2 size = isBox ? Vec2{1.2f, .84f} : Vec2{.7f, .7f};
        const std::string icon = item.cfg ? item.cfg->Icon : RewardTools::GetRewardShowById(item.id).Icon;
        if (isBox) sketch_.Add(plane, halo_, at, size * 2, {}, 0, item.at.y + .01f);
        sketch_.Add(plane, eng::load<eng::Picture>(icon), at, size, {}, 0, item.at.y);
    };
    for (const DropItem& item : battle.drops.All()) draw(item, item.at + Vec2{0, .35f}, Sketch::Bodies);
    float aside = .9f;  // above him lies the bar of the wall
    for (const DropItem& item : battle.drops.PickedUp()) {
        draw(item, item.at + Vec2{aside, 0}, Sketch::Signs);
        aside += .75f;
    }
}

void FieldPainter::DrawShot(const Shot& shot) {
    const ShotCfg& cfg = *shot.cfg;
    const eng::PicturePtr& picture = PictureOf(shot);
    if (!picture || shot.isUnseen || (cfg.UnShowInPVPModel && battle_->targets.IsDuel)) return;
    const eng::Colour colour = ColourOf(shot);
    if (cfg.Look == ShotLook::Beam) return DrawBeam(shot, colour);
    Vec2 size = cfg.Size * cfg.Growth.at(shot.age);
    if (cfg.EnableScaling) {
        const int steps = int(shot.age * 60) / (16 - std::clamp(cfg.ScaleSpeed, 1, 15));
        size = {size.x * Swelling(cfg.XFrom, cfg.XTo, steps), size.y * Swelling(cfg.YFrom, cfg.YTo, steps)};
    }
    if (cfg.IsStartAnim) size = size * std::min(1.f, shot.age / kGrown);
    const float spun = ((cfg.RandomStartRotation ? shot.chance : 0) + shot.age * shot.spin) * 360;
    if (cfg.Look == ShotLook::Ground) {
        const float grown = std::min(1.f, shot.age / kGrown);
        return sketch_.Add(Sketch::Ground, picture, (shot.tail + shot.at) * .5f, size * grown, colour, spun);
    }
    const float way = std::min(kLongestTrail, (shot.at - shot.from).length());
    if (way > .1f && cfg.Trail.a > 0)
        sketch_.Stroke(Sketch::Shots, trail_, shot.at - shot.way * way, shot.at, size.y * .6f, cfg.Trail);
    DrawBlast(shot, size, colour, sketch_);
    const float turn = cfg.Turn + (cfg.InheritStartRotation ? shot.turn : 0) + spun;
    sketch_.Add(Sketch::Shots, picture, shot.at, size, colour, turn, shot.isBelow ? -shot.age : 0);
}

// A soft rim, the beam itself, in pieces if these have a length, a bright core, and light where it ends
void FieldPainter::DrawBeam(const Shot& shot, const eng::Colour& colour) {
    if (shot.isAsleep) return;
    const ShotCfg& cfg = *shot.cfg;
    const float width = cfg.Size.y * (1 + .12f * std::sin(shot.age * 40));
    const auto light = [&](const eng::Colour& c, float part) { return eng::Colour{c.r, c.g, c.b, part * colour.a}; };
    const eng::Colour white;
    sketch_.Stroke(Sketch::Shots, core_, shot.tail, shot.at, width * 2, light(cfg.Trail, .3f));
    const Vec2 way = shot.at - shot.tail;
    const float length = way.length(), piece = cfg.Size.x > 0 ? cfg.Size.x : length;
    const auto joint = [&](std::size_t i) { return shot.tail + way.unit() * std::min(float(i) * piece, length); };
    for (std::size_t i = 0; float(i) * piece < length; i++)
        sketch_.Stroke(Sketch::Shots, PictureOf(shot, cfg.StaggerAnimations ? i : 0), joint(i), joint(i + 1), width,
                       colour);
    sketch_.Stroke(Sketch::Shots, core_, shot.tail, shot.at, width * .35f, light(white, .8f));
    sketch_.Add(Sketch::Shots, halo_, shot.at, Vec2{5, 5} * width, light(white, .9f));
    const auto& tip = shot.inside.empty() || cfg.BlastImg.empty() ? cfg.TipImg : cfg.BlastImg;
    for (const auto& [frames, at] : {std::pair{&cfg.OriginImg, shot.tail}, {&tip, shot.at}})
        if (!frames->empty())
            sketch_.Add(Sketch::Shots, FrameOf(shot, *frames), at, Vec2{3, 3} * width, colour, eng::angleOf(way));
}

}
