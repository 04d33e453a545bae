#include "ui/battle/Field.h"

#include "meta/settings/SoundManager.h"
#include "ui/battle/Warnings.h"

#include <cmath>

namespace DAded {
using eng::Sort;

namespace {
constexpr float kLongestTrail = 1.8f, kGrown = .25f;  // units, seconds
}

void FieldPainter::lateUpdate(float dt) {
    BaseBattle* battle = BattleManager::Ins().Battle();
    if (battle != battle_) {
        battle_ = battle;
        effects_.Clear();
        numbers_.Clear();
        figures_.Clear();
    }
    sketch_.Clear();
    if (!battle) return;
    numbers_.Begin();
    isStruck_ = false;
    for (const Cue& cue : battle->effects.OfThisFrame()) Take(*battle, cue);
    if (isStruck_) MainGame::SoundManager::Ins().PlaySkill("HeroHit");
    figures_.Move(*battle, dt);
    effects_.Move(*battle, dt);
    numbers_.Move(dt);

    DrawWarnings(*battle, sketch_);
    figures_.Draw(*battle, sketch_);
    for (const Shot& shot : battle->shots.All()) DrawShot(shot);
    numbers_.Draw(sketch_);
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
        if (cue.number < 0) {
            figures_.Hit(cue.who);
            isStruck_ = true;
        }
        return numbers_.Add(battle, cue);
    case Cue::Word: return numbers_.Add(battle, cue);
    case Cue::Flash: return figures_.Hit(cue.who);
    case Cue::Effect: return effects_.Add(battle, cue);
    case Cue::Shake:
        if (auto* camera = eng::ins<eng::Scene>().camera())
            camera->shake(cue.number > 0 ? float(cue.number) : .14f, .3f);
        return;
    case Cue::Sound: return MainGame::SoundManager::Ins().PlaySkill(std::string(cue.text));
    default: return;  // for those who know the windows
    }
}

void FieldPainter::DrawShot(const Shot& shot) {
    const ShotCfg& cfg = *shot.cfg;
    if (!cfg.Picture) return;
    float alpha = 1;
    if (cfg.FadeTime > 0) alpha = std::clamp(1 - (shot.age - cfg.FadeAfter) / cfg.FadeTime, 0.f, 1.f);
    const eng::Colour colour{1, 1, 1, alpha};
    if (cfg.Look == ShotLook::Beam) return DrawBeam(shot, alpha);
    Vec2 size = cfg.Size * (1 + cfg.Pulse * std::sin(shot.age * 12));
    if (cfg.Look == ShotLook::Ground) {
        const float grown = std::min(1.f, shot.age / kGrown);
        return sketch_.Add(Sketch::Ground, cfg.Picture, shot.at, size * grown, colour, shot.age * cfg.Spin * 360);
    }
    const float way = std::min(kLongestTrail, (shot.at - shot.from).length());
    if (way > .1f && cfg.Trail.a > 0)
        sketch_.Stroke(Sketch::Shots, trail_, shot.at - shot.way * way, shot.at, size.y * .6f, cfg.Trail);
    const float turn = cfg.Turn + (cfg.InheritStartRotation ? shot.turn : 0) + shot.age * cfg.Spin * 360;
    sketch_.Add(Sketch::Shots, cfg.Picture, shot.at, size, colour, turn);
}

// A soft rim, the beam itself, a bright core, and light where it ends
void FieldPainter::DrawBeam(const Shot& shot, float alpha) {
    if (shot.isAsleep) return;
    const ShotCfg& cfg = *shot.cfg;
    const float width = cfg.Size.y * (1 + .12f * std::sin(shot.age * 40));
    const auto light = [alpha](const eng::Colour& c, float part) { return eng::Colour{c.r, c.g, c.b, part * alpha}; };
    const eng::Colour white;
    sketch_.Stroke(Sketch::Shots, core_, shot.tail, shot.at, width * 2, light(cfg.Trail, .3f));
    sketch_.Stroke(Sketch::Shots, cfg.Picture, shot.tail, shot.at, width, light(white, 1));
    sketch_.Stroke(Sketch::Shots, core_, shot.tail, shot.at, width * .35f, light(white, .8f));
    sketch_.Add(Sketch::Shots, halo_, shot.at, Vec2{5, 5} * width, light(white, .9f));
}

}
