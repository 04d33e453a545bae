#pragma once

#include "framework/BaseManager.h"

namespace MainGame {

// The managers of the city game, from the loaded save to the end of the process. Their order is written here and
// nowhere else.
class GameManager : public ManagerHost {
public:
    GameManager();
};

}
