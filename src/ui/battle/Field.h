#pragma once

#include "engine/scene/scene.h"

namespace DAded {

// Stands in a battle's scene file and shows the battle that is fought there: figures, shots, effects, warnings on the
// ground and numbers. It knows no window, and a battle without it is the same battle.
class Field : public eng::Behaviour {
public:
    void onCreate() override;
    void onDestroy() override;
};
BEHAVIOUR(Field)

}
