#pragma once

#include "battle/modes/DevilsBattle.h"
#include "engine/ui/ui.h"
#include "meta/guide/GuideMapAction.h"
#include "ui/battle/Sketch.h"

namespace DAded {

// The player's hands on the night of the imps: the beds below his fingers, the shovel, and the two buttons that sell.
// It lies below the other parts of the HUD, and in other battles it is not there.
class DevilsField : public eng::ui::Node {
public:
    explicit DevilsField(eng::ui::Component& hud);  // belongs to it from now on
    Node* hit(eng::Vec2 local) override;
    void pressed(eng::ui::Touch&) override;
    void dragged(eng::Vec2 at) override;
    void dropped() override;

private:
    void Renew();
    std::optional<eng::Vec2> PointOf(GuidePlace) const;
    void ShowPrice(const char* button, int price, int& shown) const;
    void TakeShovel(eng::ui::Touch&);
    void LayShovelDown();

    eng::ui::Component &hud_, &shovel_;
    eng::ui::Node& tool_;
    eng::Vec2 home_, pressedAt_;       // of the tool; root units
    bool isCarried_{}, wasWaiting_{};  // the shovel by a finger; it had been tapped before
    int heroPrice_{}, cardPrice_{};    // as they are shown; below 0: too dear
    bool isEmpty_{};                   // nobody stands on a bed
    std::vector<eng::Sub> places_;     // for the lessons
};

void DrawBedsOfNight(const DevilsBattle&, Sketch&);

}
