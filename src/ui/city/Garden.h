#pragma once

#include "engine/scene/scene.h"
#include "engine/tween.h"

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
}
