#pragma once

#include "ui/battle/Effects.h"
#include "ui/battle/Figures.h"
#include "ui/battle/Numbers.h"

namespace DAded {

// Shows the battle that is fought: figures, shots, effects, warnings on the ground and numbers. It knows no window, and
// a battle without it is the same battle.
class FieldPainter : public eng::Module {
public:
    void lateUpdate(float dt) override;
    void draw(eng::Canvas&) override;

private:
    void Take(const BaseBattle&, const Cue&);
    void Touch(BaseBattle&);
    void DrawPumpkinLight(const BaseBattle&);
    void DrawBeds(const BaseBattle&);
    void DrawReach(const BaseBattle&);
    void DrawBars(const BaseBattle&);
    void DrawDrops(const BaseBattle&);
    void DrawShot(const Shot&);
    void DrawBeam(const Shot&, const eng::Colour&);

    std::vector<eng::PicturePtr> beds_;  // one for each place, by chance of those that the map has
    eng::PicturePtr hollow_{eng::load<eng::Picture>("hollow")}, soil_{eng::load<eng::Picture>("soil")},
        furrow_{eng::load<eng::Picture>("furrow")}, pumpkin_{eng::load<eng::Picture>("pumpkin")};
    Sketch sketch_;
    Figures figures_;
    Effects effects_;
    Numbers numbers_;
    const eng::PicturePtr trail_ = eng::load<eng::Picture>("trail"), core_ = eng::load<eng::Picture>("bolt"),
                          halo_ = eng::load<eng::Picture>("halo");
    const BaseBattle* battle_{};
    FighterId reaching_{};  // the hero under the finger
    bool isStruck_{};       // somebody, in this frame
    bool isDown_{};         // the wall
    EBattleState state_{};
    float sinceState_{};  // seconds
};

// In the scene file of a battlefield: it is painted for as long as this is there.
class Field : public eng::Behaviour {
public:
    void onCreate() override { eng::make<FieldPainter>(); }
    void onDestroy() override { eng::drop<FieldPainter>(); }
};
}
