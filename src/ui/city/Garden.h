#pragma once

#include "engine/scene/scene.h"
#include "engine/tween.h"
#include "meta/hero/HeroData.h"

#include <optional>

namespace ZavUroz {

// Whoever is touched jumps for joy.
class Jumper : public eng::Behaviour {
public:
    void onTap() override;

private:
    eng::Tween jump_;
};

// The heroes of the formation, each in its place in the city's garden: the object's children, in order. What stands
// there in the file shows as long as nobody does.
class Garden : public eng::Behaviour {
public:
    void onStart() override;

private:
    void Plant();

    eng::Sub changed_;
};

// Where this hero stands in the garden, in whatever form, in root units; none: he sits on the bench.
std::optional<eng::Vec2> PlaceInGarden(HeroCid);
}
