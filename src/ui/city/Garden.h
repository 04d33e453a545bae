#pragma once

#include "engine/scene/scene.h"

namespace ZavUroz {

// The heroes of the formation, each in its place in the city's garden: the object's children, in order. What stands
// there in the file shows as long as nobody does.
class Garden : public eng::Behaviour {
public:
    void onStart() override;

private:
    void Plant();

    eng::Sub changed_;
};
BEHAVIOUR(Garden)

}
