#pragma once

#include "framework/Window.h"

namespace ZavUroz {

enum class GainElementType { Pot, Bee };

// A new flowerpot, or a bee that was freed. A touch anywhere goes on.
class GardenGainElementPresenter : public BasePersenter<> {
public:
    void OnOpened(GainElementType);
};

// Shows the new flowerpots to the player, and then they stand in the garden.
eng::Task<> WelcomeFlowerpots();

}
