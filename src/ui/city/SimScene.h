#pragma once

#include "framework/SceneManager.h"

namespace ZavUroz {

// The city: where the game begins, and where every battle leads back to.
class SimScene : public Tessel::BaseScene {
public:
    SimScene();
    eng::Task<> OnLoading() override;
    void OnLoadComplete() override;
};

}
